using Everglow.Entities;

namespace Everglow.Figures;

// What an entity shows while no action plays: standing, walking, being hit, stunned or dead.
public abstract partial class EntityAnimationControl
{
    /// <summary>The speed at which the clip of a run fits the ground, in units a second at the figure's own size.</summary>
    const float RunPace = 14.5f, TurnAfter = 0.3f;
    const string ArchersRest = "Aim";

    protected AnimationObject idleAnimation = null!, combatIdle = null!, deathAnim = null!;
    protected AnimationObject hitAnimation = null!, walkAnimation = null!, stunAnimation = null!;
    protected AnimationObject? jumpAnimation;

    readonly HitFlash flash;
    float calm = 1, walkedAt;

    protected EntityAnimationControl() => flash = new(this);

    public bool IsWalking => emu.IsAlive() ? emu.isWalking : walk is { isWalking: true };
    /// <summary>A friend's blow begins as he arrives: his last step does not end it.</summary>
    bool WalksOn => emu.IsAlive() ? emu.IsUnderway : IsWalking;
    public bool IsJumping => emu is { isJumping: true };
    AnimationObject Rest => character is { currentState: Entity.State.Combat } ? combatIdle : idleAnimation;

    /// <summary>Whether the state is one in which the entity idles.</summary>
    public bool IsRestState(string state) => !HasFallen && (state == idleAnimation.animationState || state == combatIdle.animationState);

    /// <summary>The idle state that a playing state stands for; null if it is none. Archers wait for their enemy in a pose of their own.
    /// </summary>
    public string? RestOf(string state) =>
        state == ArchersRest && _currentAnimation == null && IsArcher ? Rest.animationState : IsRestState(state) ? state : null;

    /// <summary>Changes how the figure stands or walks from now on.</summary>
    public void SetBase(string tag, string state)
    {
        if (!hasAnimation(state)) return;
        var it = new LowPriorityAnimation(state);
        switch (tag)
        {
            case "combatIdle": combatIdle = it; break;
            case "walkAnimation": walkAnimation = it; break;
            case "idleAnimation": idleAnimation = it; break;
        }
    }

    /// <summary>Shows an entity that already lies dead on the ground. One that cannot lie there, such as a broken crate, is hidden.
    /// </summary>
    public void PlayDead()
    {
        if (!hasAnimation(deathAnim.animationState))
        {
            character?.setActive(false);
            return;
        }
        _currentAnimation = deathAnim;
        animator!.Play(deathAnim.animationState, 1);
    }

    /// <summary>Plays the animation of being dead, stunned, walking or standing.</summary>
    /// <returns>Whether it is stunned, and was before.</returns>
    bool ShowCondition()
    {
        if (HasFallen)
        {
            if (_currentAnimation == deathAnim) return false;
            flushPendingState();
            Hold(deathAnim);
        }
        else if (character!.isStunned && character.damageTickets == 0
            && (canInterruptAnimation() || _currentAnimation is LoopingCombatAnimation))
        {
            if (_currentAnimation == stunAnimation) return true;
            Hold(stunAnimation);
        }
        else if (_currentAnimation == deathAnim || _currentAnimation == stunAnimation) Clear();
        else if (_currentAnimation == null) ShowWalk();
        else if (WalksOn && (_currentAnimation.isCancellableByMovement || canInterruptAnimation()))
        {
            CancelAction();
            ShowWalk();
        }
        return false;
    }

    void Hold(AnimationObject it)
    {
        if (_currentAnimation != null) Finish("cancel");
        _currentAnimation = it;
        RawAnimatorPlay(it.animationState, 1, null);
    }

    void ShowWalk()
    {
        if (IsJumping && jumpAnimation != null) RawAnimatorPlay(jumpAnimation.animationState, 1, null);
        else if (IsWalking) RawAnimatorPlay(walkAnimation.animationState, StepSpeed(), null);
        else
        {
            RawAnimatorPlay(IsArcher ? ArchersRest : Rest.animationState, Rest == idleAnimation ? calm : 1, null);
            // In a fight the figure faces its target; right after a step it still faces where it walked.
            if (Clock.Now - walkedAt > TurnAfter && character!.Foe != null) emu.OrNull()?.TurnToTarget();
            return;
        }
        walkedAt = Clock.Now;
    }

    /// <summary>A bow is held at the shoulder between two shots.</summary>
    bool IsArcher => Rest.animationState == "2H_Fight" && character?.Weapon is { ItemType: iType.Bow } && hasAnimation(ArchersRest);

    /// <summary>Matches the steps to the speed, so that the feet do not slide.</summary>
    float StepSpeed()
    {
        float speed = emu.IsAlive() ? emu.moveSpeed : GroundSpeed;
        return speed > 0 ? Math.Clamp(speed / (RunPace * MathF.Max(animator!.Transform.WorldScale.Y, 0.01f)), 0.5f, 2) : 1;
    }

    /// <summary>The speed of monsters and NPCs, in world units; 0 where the clip's own speed is used.</summary>
    protected virtual float GroundSpeed => 0;

    public virtual void Respawn()
    {
        Clear();
        if (animator.IsAlive()) animator.Play(idleAnimation.animationState, Random.Shared.NextSingle());
    }

    /// <summary>Shows a hit: the flash, and a flinch if the figure is idle. Players keep their animation.</summary>
    public void Hit()
    {
        if (character is Monster { DisableHitFlash: true }) return;
        flash.Begin();
        if (HasFallen || IsWalking || queuedAnimations.Count > 0) return;
        if (_currentAnimation == null) Play(hitAnimation);
        else if (character is Monster && _currentAnimation != stunAnimation && canInterruptAnimation())
        {
            CancelAction();
            Play(hitAnimation);
        }
    }

    /// <summary>Ends a flash at once.</summary>
    public void cleanupFlash() => flash.End();

    /// <summary>The avatar has changed.</summary>
    internal void InvalidateFlashCache() => flash.ForgetParts();

    protected override void OnDisabled() => cleanupFlash();
}
