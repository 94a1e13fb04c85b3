using Everglow.Engine.Animation;
using Everglow.Entities.Avatars;
using Everglow.Entities.Movement;

namespace Everglow.Entities.Animations;

/// <summary>Decides what an entity's figure plays: what was asked for last and weighs most, and without a wish what the entity is doing.</summary>
public abstract partial class EntityAnimationControl : Component
{
    /// <summary>How fast the ground runs by in the clip of a run, in units a second of the figure's own size.</summary>
    const float RunPace = 14.5f;

    static float lastShare;

    /// <summary>What waits until the present animation may end.</summary>
    public readonly Queue<AnimationObject> queuedAnimations = new();

    [CodeOnly] public Entity? character { get; private set; }
    [CodeOnly] public Walk? walk { get; private set; }
    [CodeOnly] public EntityMovementUpdater? emu { get; private set; }

    /// <summary>Tells the state that has been played, unless it is one that everybody is in all the time.</summary>
    public Signal<string> OnAnimationPlayed { get; } = new();

    protected AnimationObject idleAnimation = null!, combatIdle = null!, deathAnim = null!, hitAnimation = null!, walkAnimation = null!, stunAnimation = null!;
    protected AnimationObject? jumpAnimation;
    static readonly HashSet<string> ignoredAnimations = ["Idle", "Walk", "Run", "Em_Jump", "Fall", "Die", "Die1", "Stun", "2H_Fight", "Hit"];

    protected Animator? animator { get; set; }
    AnimationEvents? animationEvents;
    AnimationObject? _currentAnimation;
    int currentAnimationFrame = -1;
    bool interruptable, suppressDone;
    float calm = 1;

    public AnimationObject? currentAnimation => _currentAnimation;
    bool IsMain => character is { isMainPlayer: true };
    bool HasFallen => character is { currentState: Entity.State.Dead };

    public bool IsWalking => emu.IsAlive() ? emu.isWalking : walk is { isWalking: true };
    public bool IsJumping => emu is { isJumping: true };

    public virtual void SetEntity(Entity it)
    {
        character = it;
        RebindRig();
    }

    /// <summary>Takes the figure that the avatar has built now.</summary>
    public void RebindRig()
    {
        if (character?.eGO.OrNull() is not { } own) return;
        var former = animator;
        DetachRig();
        animator = FindAnimator();
        (walk, emu) = (own.GetBelow<Walk>(true), own.GetBelow<EntityMovementUpdater>(true));
        Drop();
        flashParts = null;
        if (animator != null && animator != former) calm = BreakStep(animator);
        if (animator != null && !IsMain) animator.RestUnseen = true;
        animationEvents = character.avt?.getAnimationEvents();
        if (animationEvents != null) animationEvents.boundEntityAnim = this;
    }

    /// <summary>Lets go of a figure that is about to be replaced.</summary>
    public void DetachRig()
    {
        if (animationEvents.IsAlive()) animationEvents.boundEntityAnim = null;
        (animationEvents, animator) = (null, null);
    }

    protected virtual Animator? FindAnimator() => character?.avt?.getAnimator() ?? character?.eGO?.GetBelow<Animator>(true);

    /// <summary>Lets a figure begin elsewhere in its idle state than those before it, and at its own pace, which it returns: who arrives together shall not breathe together.</summary>
    public static float BreakStep(Animator figure)
    {
        lastShare = (lastShare + 0.618f) % 1;
        if (figure.Current.Name is "Idle" or "") figure.Play("Idle", lastShare);
        return figure.Speed *= 0.92f + 0.16f * lastShare;
    }

    public bool IsAnimationPlaying(string state) => animator.IsAlive() && animator.Current.Name == state;
    public bool hasAnimation(string name) => animator.IsAlive() && animator.Has(name);

    /// <summary>Plays a wish, if what plays now gives way to it. A refused wish is disposed.</summary>
    /// <returns>Whether it plays.</returns>
    public bool Play(AnimationObject? wish, float normalizedStartTime = 0)
    {
        if (wish == null || wish.animationState == "") return false;
        // What the figure cannot do would never end.
        if (animator.IsAlive() && !hasAnimation(wish.animationState) || !GivesWay(wish))
        {
            wish.Dispose();
            return false;
        }
        var former = _currentAnimation;
        suppressDone = former?.animationState == wish.animationState;
        if (former != wish) former?.Dispose();
        interruptable = false;
        if (suppressDone && animator.IsAlive())
        {
            // So that the same state begins anew.
            RawAnimatorPlay(Rest.animationState, wish.animationSpeed, 0);
            animator.Advance(0);
        }
        RawAnimatorPlay(wish.animationState, wish.animationSpeed, normalizedStartTime);
        suppressDone = false;
        (_currentAnimation, currentAnimationFrame) = (wish, Clock.Frame);
        return true;
    }

    bool GivesWay(AnimationObject wish)
    {
        if (_currentAnimation is not { } now) return true;
        // A figure without the state that was asked for goes on with something else, and is free again.
        if (!IsMain && Clock.Frame != currentAnimationFrame && animator.IsAlive() && animator.Current.Name != now.animationState)
        {
            Drop();
            return true;
        }
        return wish.priority >= now.priority || IsMain && interruptable && now != deathAnim && wish.priority >= AnimationObject.animationPriority.Medium;
    }

    public bool PlayEmote(string animName, float animSpeed = 1, float normalizedStartTime = 0) => Play(new LowPriorityAnimation(animName, true, animSpeed), normalizedStartTime);

    /// <summary>Shows somebody who already lies there.</summary>
    public void PlayDead()
    {
        if (!animator.IsAlive()) return;
        _currentAnimation = deathAnim;
        animator.Play(deathAnim.animationState, 1);
    }

    void RawAnimatorPlay(string state, float speed, float? startTime)
    {
        if (!animator.IsAlive() || !animator.IsRunning) return;
        if (!ignoredAnimations.Contains(state)) OnAnimationPlayed.Raise(state);
        animator.Speed = speed;
        animator.Play(state, startTime);
    }

    AnimationObject Rest => character is { currentState: Entity.State.Combat } ? combatIdle : idleAnimation;

    /// <summary>Whether a blow, a step or something that happens by itself may end what plays now.</summary>
    public bool canInterruptAnimation() =>
        interruptable || _currentAnimation == null || character is { isPlayer: true, isMainPlayer: false } || _currentAnimation.priority <= AnimationObject.animationPriority.Medium;

    /// <summary>Who steps away ends what he showed for fun.</summary>
    public void CancelEmote()
    {
        if (_currentAnimation is LowPriorityAnimation { isCancellableByMovement: true }) CancelAction();
    }

    /// <summary>Ends what plays now.</summary>
    public void CancelAction()
    {
        Drop();
        HandleAfterAnim();
    }

    void Drop()
    {
        _currentAnimation?.Dispose();
        _currentAnimation = null;
    }

    void HandleAfterAnim()
    {
        if (!suppressDone && IsMain) interruptable = true;
    }

    /// <summary>The figure has left a state, by itself or for another one.</summary>
    internal void animationDone(string state)
    {
        if (suppressDone || _currentAnimation?.animationState != state || _currentAnimation is PoseAnimation) return;
        if (character is { isPlayer: false } && (_currentAnimation == deathAnim || _currentAnimation == stunAnimation)) return;
        CancelAction();
    }

    internal void animationInterruptable(string state)
    {
        if (_currentAnimation?.animationState == state) HandleAfterAnim();
    }

    protected override void OnUpdate()
    {
        if (character is not { avt: { isLoading: false } figure }) return;
        if (queuedAnimations.Count > 0 && animationEvents.IsAlive())
        {
            if (HasFallen && character is Monster) queuedAnimations.Clear();
            else if (canInterruptAnimation())
            {
                Play(queuedAnimations.Dequeue());
                return;
            }
        }
        EndFinished();
        if (ShowCondition()) return;
        (figure as HumanoidAvatar)?.CC?.SetCape(IsWalking && _currentAnimation == null ? "cape_walk" : "cape");
    }

    /// <summary>Who is far away may miss the moment at which a state ends.</summary>
    void EndFinished()
    {
        if (character!.isPlayer || HasFallen || _currentAnimation is not LowPriorityAnimation now || now == deathAnim || now == stunAnimation || !animator.IsAlive() || Clock.Frame == currentAnimationFrame) return;
        var state = animator.Current;
        if (state.Name != now.animationState || !state.Loop && state.Share >= 1) Drop();
    }

    /// <summary>Shows whether the entity is dead, stunned, walks or stands.</summary>
    /// <returns>Whether it is stunned, and was before.</returns>
    bool ShowCondition()
    {
        if (HasFallen)
        {
            if (_currentAnimation == deathAnim) return false;
            queuedAnimations.Clear();
            Hold(deathAnim);
        }
        else if (character!.isStunned && canInterruptAnimation())
        {
            if (_currentAnimation == stunAnimation) return true;
            Hold(stunAnimation);
        }
        else if (_currentAnimation == deathAnim || _currentAnimation == stunAnimation) Drop();
        else if (_currentAnimation == null) ShowWalk();
        else if (IsWalking && (_currentAnimation.isCancellableByMovement || canInterruptAnimation()))
        {
            CancelAction();
            ShowWalk();
        }
        return false;
    }

    void Hold(AnimationObject it)
    {
        Drop();
        _currentAnimation = it;
        RawAnimatorPlay(it.animationState, 1, null);
    }

    void ShowWalk()
    {
        if (IsJumping && jumpAnimation != null) RawAnimatorPlay(jumpAnimation.animationState, 1, null);
        else if (IsWalking) RawAnimatorPlay(walkAnimation.animationState, StepSpeed(), null);
        else RawAnimatorPlay(Rest.animationState, Rest == idleAnimation ? calm : 1, null);
    }

    /// <summary>The feet hold their place on the ground at any speed.</summary>
    float StepSpeed()
    {
        if (!emu.IsAlive()) return 1;
        return Math.Clamp(emu.moveSpeed / (RunPace * MathF.Max(animator!.Transform.WorldScale.Y, 0.01f)), 0.5f, 2);
    }

    /// <summary>Stands up again.</summary>
    public virtual void Respawn()
    {
        Drop();
        if (animator.IsAlive()) animator.Play(idleAnimation.animationState, Random.Shared.NextSingle());
    }

    protected override void OnDisabled() => cleanupFlash();
}

/// <summary>The one of people.</summary>
public sealed class PlayerAnimationControl : EntityAnimationControl
{
    public override void SetEntity(Entity it)
    {
        idleAnimation = new LowPriorityAnimation("Idle");
        combatIdle = new LowPriorityAnimation("2H_Fight");
        (deathAnim, hitAnimation) = (new DeathAnimation("Die"), new HitAnimation("Hit"));
        (walkAnimation, jumpAnimation, stunAnimation) = (new LowPriorityAnimation("Run"), new LowPriorityAnimation("Em_Jump"), new LowPriorityAnimation("Fall"));
        base.SetEntity(it);
    }
}

/// <summary>The one of monsters and animals.</summary>
public sealed class MonsterAnimationControl : EntityAnimationControl
{
    public override void SetEntity(Entity it)
    {
        idleAnimation = combatIdle = new LowPriorityAnimation("Idle");
        (deathAnim, hitAnimation) = (new DeathAnimation("Die1"), new HitAnimation("Hit"));
        (walkAnimation, stunAnimation) = (new LowPriorityAnimation("Walk"), new LowPriorityAnimation("Stun"));
        base.SetEntity(it);
    }

    protected override Animator? FindAnimator() => character?.eGO?.GetBelow<PROP_NoOverrideAnimations>(true) != null ? animator : character?.eGO?.GetBelow<Animator>(true);
}
