using System.Runtime.CompilerServices;
using Everglow.Entities;
using Everglow.Figures;
using Everglow.Input;
using Everglow.Skills;
using Everglow.World;

namespace Everglow.Fight;

/// <summary>Hears and answers lower areas, where no component of the scene could.</summary>
static class Joints
{
    [ModuleInitializer]
    internal static void Join()
    {
        Entity.MakeFighter = static it => new Fighter(it);
        EntityMovementUpdater.MakeCharge = static it => new ChargeRun((Player)it);
        Entity.DeathStarted.Add(static it => CombatMovement.Forget(it));
        Entity.PlayerTargetSet.Add(static target =>
        {
            if (target is { isHostile: true } && Entity.mainPlayer is { isInCombat: true }) Combat.Instance?.startAutoTimer();
        });

        AnimationEvents.MakeListener = static relay => new OnAnimationExit(relay);
        EntityAnimationControl.Flushed.Add(static control => CueSheet.Flush(control));
        BorrowedShape.ShowEffect = static (it, effect) =>
            NodeParticle.SpawnParticle(it, new("", 0) { particleFX = effect }, false, it);

        InputManager.Updating.Add(static () => SkillKeys.Update());
        ResponseActions.Received.Add(static skills => UISkillSlots.Take(skills));
        Player.Restored.Add(static () => UISkillSlots.Instance?.checkSkillMana());

        TouchWalkController.IsCharging = static () => Combat.Instance is { ExecutionState.ChargingSlot: not null };
        ClientMovementController.SkillMoves = static () => Combat.Instance is { } driver
            && (driver.ExecutionState.ChargingSlot != null || driver.HasMoveBreakCast);
        Area.PlayerMayLeave = static () => Combat.CanChangeCells;
        MapChangeArea.Refused.Add(static why =>
        {
            Combat.Instance?.DisplayCombatMessage(why, true);
            // The automatic attack would keep the fight alive for which he has to wait.
            Combat.Instance?.stopAutoTimer();
        });
    }
}
