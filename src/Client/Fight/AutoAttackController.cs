using Everglow.Entities;
using Everglow.Figures;
using Everglow.Input;
using Everglow.Skills;

namespace Everglow.Fight;

/// <summary>Repeats the automatic attack while the player fights: tries it regularly, and at once when something may have freed the
/// player.</summary>
public sealed class AutoAttackController(Combat combat)
{
    const float Step = 0.05f, RefusedPause = 0.5f, Patience = 1;

    enum Verdict { Fire, NotNow, Stop }

    Routine? timer;
    float pausedUntil;
    /// <summary>Since when the player stands idle, because the target is out of range.</summary>
    float? idleSince;

    /// <summary>The range of the attack; 0 while that is unknown.</summary>
    public float HorizontalRange { get; set; }
    public float VerticalRange { get; set; }
    public bool IsRunning => timer != null;

    static SkillSlotButton? Button => UISkillSlots.Instance?.GetSlot(0);
    static bool HasAuto => Button?.sk is { Action: Skill.ActionType.Auto };

    public void Start()
    {
        if (IsRunning || !HasAuto) return;
        timer = combat.Run(Poll());
        TryFire(false);
    }

    IEnumerator<Wait> Poll()
    {
        while (HasAuto)
        {
            yield return Wait.Seconds(Step);
            TryFire(false);
            if (!IsRunning) yield break;
        }
        Stop();
    }

    /// <param name="ignoreRadial">The cooldown is over, whatever the button shows.</param>
    /// <returns>Whether the attack was sent.</returns>
    public bool TryFire(bool ignoreRadial)
    {
        if (!IsRunning || Button is not { sk: { } skill } button) return false;
        switch (CanFireAutoAttack(button, skill, ignoreRadial))
        {
            case Verdict.Fire:
                combat.getActionResult(skill);
                return combat.ExecutionState.IsSlotProcessing(skill.Slot);
            case Verdict.Stop: Stop(); break;
        }
        return false;
    }

    public void Stop()
    {
        var running = timer;
        timer = null;
        HorizontalRange = VerticalRange = 0;
        idleSince = null;
        running?.Stop();
    }

    /// <summary>The server has refused the attack, and would refuse it again at once.</summary>
    public void Pause() => pausedUntil = Host.Current.Clock.Now + RefusedPause;

    Verdict CanFireAutoAttack(SkillSlotButton button, Skill skill, bool ignoreRadial)
    {
        if (Entity.mainPlayer is not { IsDefeated: false } player) return Verdict.Stop;
        if (!player.isClassBundleReady || player.isCharging || player.isStunned || button.pendingCooldown) return Verdict.NotNow;
        if (HasOtherSkill()) return Verdict.NotNow;
        if (!ignoreRadial && IsWaiting(button, skill)) return Verdict.NotNow;
        if (player.animation.OrNull() is { } control && (!control.canInterruptAnimation() || control.queuedAnimations.Count > 0))
            return Verdict.NotNow;
        if (player.target is not { IsDefeated: false } target) return Verdict.Stop;
        if (!target.isHostile || target is Monster { isLeashing: true }) return Verdict.NotNow;
        bool knowsRange = HorizontalRange > 0 && VerticalRange > 0;
        bool reaches = !knowsRange || Combat.isTargetInRange(player, target, HorizontalRange, VerticalRange);
        if (reaches || player.moveUpdater is { isWalking: true }) idleSince = null;
        else if (IsFoe(target)) TellWhyIdle();
        return reaches ? Verdict.Fire : Verdict.NotNow;
    }

    /// <summary>Controllers aim at whoever is nearest, also in the next room. That is no fight before the first blow.</summary>
    static bool IsFoe(Entity target) => !LastUsedInputDevice.IsGamepad || target.HP < target.MaxHP;

    /// <summary>Says once that the target is out of range, if it does not come back.</summary>
    void TellWhyIdle()
    {
        float now = Host.Current.Clock.Now;
        idleSince ??= now;
        if (now - idleSince < Patience) return;
        idleSince = float.PositiveInfinity;
        combat.DisplayCombatMessage(Combat.OutOfRange);
    }

    /// <summary>Whether the server has not answered another skill yet, or a queued one is ready, which goes first.</summary>
    bool HasOtherSkill()
    {
        var skills = combat.ExecutionState;
        if (skills.HasSlotsProcessing || skills.HasSlotsAwaitingInput) return true;
        return skills.QueuedSlot is { } queued && Combat.getSkillBySlot(queued) is { } next && !combat.IsCoolingDown(next);
    }

    bool IsWaiting(SkillSlotButton button, Skill skill) =>
        Host.Current.Clock.Now < pausedUntil || combat.IsCoolingDown(skill) || button.cooldown?.cooldownActive() == true;
}
