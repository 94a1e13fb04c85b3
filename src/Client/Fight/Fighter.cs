using Everglow.Entities;
using Everglow.Figures;
using Everglow.Skills;

namespace Everglow.Fight;

/// <summary>Combat of entities, and how combat reacts to their signals.</summary>
public static class Fighter
{
    extension(Entity it)
    {
        public bool isInCombat => it.currentState == Entity.State.Combat || it.animation.OrNull()?.hasQueuedDamage() == true;

        /// <summary>The class has other skills now: ends everything that the old ones began.</summary>
        public void FullSkillReset()
        {
            if (it.isMainPlayer && Combat.Instance is { } driver)
            {
                driver.ExecutionState.ClearQueuedSkill();
                driver.EndHeldSkills();
            }
            if (it.animation.OrNull() is { } control) CueSheet.DropQueuedNodeState(control);
            it.SoftResetCombatStates();
            if (it.isMainPlayer) UISkillSlots.RenewSkills(true);
        }

        /// <summary>Charges at its target, so that a skill reaches it.</summary>
        /// <returns>Whether it charges.</returns>
        public bool Charge(int? slot = null, float hRange = 0, float vRange = 0, bool holdAtRange = false)
        {
            if (it.isMainPlayer && !MayCharge(it, slot)) return false;
            Log.Debug($"[COMBAT] {it.TargetString} charging {it.target?.TargetString ?? "none"} w/ {slot ?? -1}");
            if (it.animation.OrNull() is not { } control) return true;
            if (control.walk.IsAlive())
            {
                if (it.target != null) control.walk.chargeTarget(it.target);
            }
            else control.emu.OrNull()?.chargeTarget(hRange, vRange, holdAtRange, !it.isInCombat);
            return true;
        }
    }

    static bool MayCharge(Entity player, int? slot)
    {
        if (player.isMovementBlocked || player.isSkillBlocked || player.isRooted || Combat.Instance is not { } driver) return false;
        if (player.target is not { currentState: not Entity.State.Dead } target || target is Monster { isHostile: false }
            || !driver.isTargetInCamera(null)) return false;
        if (slot is not { } number) return true;
        var skills = driver.ExecutionState;
        if (skills.ChargingSlot is { } running)
        {
            if (running != number) return false;
            if (skills.ChargePacket.Count > 0) player.moveUpdater?.FinalizeRangePacket(number, false);
        }
        skills.StartCharge(number);
        Tellum.Instance?.sendRequest(new RequestStartCharge(number, target.TargetString));
        return true;
    }

    /// <summary>Attacks the player's target with the first skill; holding the button down holds the skill too.</summary>
    internal static void Attack(bool holds)
    {
        if (Entity.mainPlayer is not { target.isHostile: true } player || Entity.myPlayerData.ClassData.getSkill(0) is not { } skill)
            return;
        if (holds && skill.Action == Skill.ActionType.Flex) Input.InputManager.SetKeyDownMap(skill.Slot, true);
        if (!holds || skill.Action == Skill.ActionType.Auto)
            player.Charge(skill.Slot, skill.AutoHRange, skill.AutoVRange, skill.AutoHoldAtRange);
        else player.Charge(skill.Slot);
    }

    /// <summary>The player enters or leaves combat.</summary>
    internal static void SwitchFight(Entity.State before)
    {
        var state = Entity.mainPlayer!.currentState;
        if (state == Entity.State.Combat) Combat.Instance?.startAutoTimer();
        else if (state != before)
        {
            Combat.Instance?.stopAutoTimer();
            Entity.mainPlayer.SoftResetCombatStates();
        }
    }

    internal static void ChooseTarget(Entity? target)
    {
        if (target is { isHostile: true } && Entity.mainPlayer is { isInCombat: true }) Combat.Instance?.startAutoTimer();
    }

    /// <summary>Ends the charge at a target that has died.</summary>
    internal static void LoseTarget(Entity? dead)
    {
        if (dead == null || Combat.Instance is not { ExecutionState: var skills } driver) return;
        if (skills is not { ChargingSlot: not null, ChargePacket: { Count: >= 2 } packet } || packet[^1] != dead.TargetString) return;
        Entity.mainPlayer?.moveUpdater?.CancelCharge(false);
        if (skills.QueuedTargetString == dead.TargetString) skills.ClearQueuedSkill();
        else driver.TryExecuteQueuedSkill();
    }

    internal static void Release(Entity it, bool wholly)
    {
        CueSheet.Find(it.animation.OrNull())?.ClearSkillLock(null);
        if (!it.isMainPlayer || Combat.Instance is not { } driver) return;
        driver.ExecutionState.ClearAll();
        driver.ClearPendingCastHold(-1);
        if (!wholly) return;
        driver.slotsAwaitingPing.Clear();
        driver.ClearIndexResetRingClears();
    }

    internal static void Fall(Entity it)
    {
        it.animation.OrNull()?.cleanupFlash();
        CueSheet.Find(it.animation.OrNull())?.Rest.ClearPersistentIdleParticles();
        if (it.isMainPlayer) Combat.Instance?.EndHeldSkills();
    }

    /// <summary>The player leaves the cell: everything there that is still pending is dropped.</summary>
    internal static void LeaveFrame(Entity it)
    {
        CombatMovement.Forget(it);
        if (!it.isMainPlayer)
        {
            it.Figure.Shape.RemoveMonTransform(true, false);
            return;
        }
        if (it.animation.OrNull() is { } control)
        {
            control.flushPendingState();
            CueSheet.Find(control)?.Rest.ClearPersistentIdleParticles();
        }
        else it.clearDamageQueues();
        Combat.Instance?.EndHeldSkills();
    }

    /// <summary>The figure is removed: damage that will not be shown any more is applied at once.</summary>
    internal static void Vanish(Entity it)
    {
        if (it.animation.OrNull() is { } control) CueSheet.DropQueuedNodeState(control);
        it.clearDamageQueues();
        NodeAuraVFX.ClearForEntity(it);
    }

    /// <summary>Drops the damage of a monster's last life.</summary>
    internal static void Revive(Entity it)
    {
        if (it is Monster && it.animation.OrNull() is { } control) CueSheet.clearDamageQueue(control);
    }

    /// <summary>Shows all hits on a monster before it runs back to its post.</summary>
    internal static void ShowHits(Monster leashed)
    {
        if (Entity.mainPlayer is not { } player) return;
        foreach (int run in player.GetDamageQueueInstanceIDs())
            if (player.damageQueueHasTarget(run, leashed.TargetString)) NodeDamage.ForceDispense(player, run);
    }
}
