using Everglow.Figures;

namespace Everglow.Fight;

// While an animation plays, it may keep the caster from moving, turning or using skills.
public sealed partial class CueSheet
{
    RestrictionReleaseMode? activeRestrictionMode;
    public string? activeRestrictionAnimation { get; private set; }

    /// <summary>Lets the caster move, turn and use skills again.</summary>
    public void ReleaseBlocks() =>
        (Caster.isDirectionBlocked, Caster.isMovementBlocked, Caster.isSkillBlocked, Caster.slotException) = (false, false, false, null);

    /// <summary>Ends a block that belonged to another animation than the one that begins. Without a name it also drops all that wait.</summary>
    public void ClearSkillLock(string? anim)
    {
        if (string.IsNullOrEmpty(anim))
        {
            queuedInitRestriction.Clear();
            queuedRestriction.Clear();
            ClearRestrictionTracking();
            return;
        }
        if (queuedInitRestriction.ContainsKey(anim) || activeRestrictionAnimation is not { } active || !control.HasRig) return;
        if (anim != active && control.IsAnimationPlaying(active)) return;
        EndRestriction(active);
    }

    void EndRestriction(string active)
    {
        ReleaseBlocks();
        queuedInitRestriction.Remove(active);
        queuedRestriction.Remove(active);
        ClearRestrictionTracking();
    }

    public void ClearRestrictionTracking() => (activeRestrictionMode, activeRestrictionAnimation) = (null, null);

    /// <summary>Ends the block of a held skill together with it, unless a node of the skill ends it.</summary>
    public void ReleaseLoopLock()
    {
        if (control.currentAnimation is not LoopingCombatAnimation loop || activeRestrictionMode is null or RestrictionReleaseMode.Manual
            || activeRestrictionAnimation != loop.animationState) return;
        ReleaseBlocks();
        ClearRestrictionTracking();
    }

    /// <summary>Whether a held skill keeps its block although its time is over.</summary>
    public bool LoopHoldsLock(string key) =>
        control.currentAnimation is LoopingCombatAnimation loop && loop.animationState == key
        && activeRestrictionMode != RestrictionReleaseMode.Manual && CombatPlayer.Instance?.IsTriggered(loop.slot) == true;

    /// <summary>Ends the block of an animation, unless another one has replaced it.</summary>
    public void Release(RestrictionReleaseTime block)
    {
        if (activeRestrictionAnimation != block.animationKey) return;
        ReleaseBlocks();
        ClearRestrictionTracking();
    }

    public void EndLoopLock(int slot)
    {
        if (control.currentAnimation is LoopingCombatAnimation loop && loop.slot == slot) ReleaseLoopLock();
    }

    /// <summary>Ends a held skill that was refused, together with its block.</summary>
    public void CancelLoop()
    {
        if (activeRestrictionAnimation is { } active && active == control.currentAnimation?.animationState) EndRestriction(active);
        control.CancelAction();
    }
}
