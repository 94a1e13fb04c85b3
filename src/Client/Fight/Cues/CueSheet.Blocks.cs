using Everglow.Figures;

namespace Everglow.Fight;

// While an animation plays, it may keep the caster from moving, turning or using skills.
public sealed partial class CueSheet
{
    RestrictionReleaseMode? activeRestrictionMode;
    public string? activeRestrictionAnimation { get; private set; }

    void BeginBlock(string state, RestrictTime block)
    {
        Caster.isDirectionBlocked = block.direction;
        Caster.isMovementBlocked = block.movement;
        Caster.isSkillBlocked = block.skills;
        Caster.slotException = block.slotException;
        if (block.movement) Caster.StopWalking();
        activeRestrictionMode = block.releaseMode;
        activeRestrictionAnimation = state;
    }

    /// <summary>Lets the caster move, turn and use skills again.</summary>
    public void ReleaseRestrictions()
    {
        Caster.isDirectionBlocked = false;
        Caster.isMovementBlocked = false;
        Caster.isSkillBlocked = false;
        Caster.slotException = null;
        ClearRestrictionTracking();
    }

    void ClearRestrictionTracking()
    {
        activeRestrictionMode = null;
        activeRestrictionAnimation = null;
    }

    /// <summary>Ends a block that belonged to another animation than the one that begins.</summary>
    /// <param name="anim">Without a name, all blocks that wait are dropped too.</param>
    public void ClearSkillLock(string? anim)
    {
        if (string.IsNullOrEmpty(anim))
        {
            foreach (var cues in states.Values) cues.DropBlock();
            ClearRestrictionTracking();
            return;
        }
        if (activeRestrictionAnimation is not { } active || !control.HasRig) return;
        bool bringsOwnBlock = states.GetValueOrDefault(anim)?.queuedInitRestriction != null;
        bool isStillPlaying = anim != active && control.IsAnimationPlaying(active);
        if (!bringsOwnBlock && !isStillPlaying) EndRestriction(active);
    }

    void EndRestriction(string active)
    {
        ReleaseRestrictions();
        states.GetValueOrDefault(active)?.DropBlock();
    }

    /// <summary>An animation that was cut before the time of its release takes its block along.</summary>
    void EndCutBlock()
    {
        if (activeRestrictionAnimation is not { } active || activeRestrictionMode == RestrictionReleaseMode.Manual) return;
        if (control.currentAnimation?.animationState != active && !control.IsAnimationPlaying(active)) EndRestriction(active);
    }

    /// <summary>Ends the block of a held skill together with it, unless a node of the skill ends it.</summary>
    public void ReleaseLoopLock()
    {
        if (control.currentAnimation is not LoopingCombatAnimation loop || activeRestrictionAnimation != loop.animationState) return;
        if (activeRestrictionMode != RestrictionReleaseMode.Manual) ReleaseRestrictions();
    }

    /// <summary>Whether a held skill keeps its block although its time is over.</summary>
    public bool LoopHoldsLock(string key) =>
        control.currentAnimation is LoopingCombatAnimation loop && loop.animationState == key
        && activeRestrictionMode != RestrictionReleaseMode.Manual && CombatPlayer.Instance?.IsTriggered(loop.slot) == true;

    /// <summary>Ends the block of an animation, unless another one has replaced it.</summary>
    public void Release(RestrictionReleaseTime block)
    {
        if (activeRestrictionAnimation == block.animationKey) ReleaseRestrictions();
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
