using Everglow.Engine.Animation;
using Everglow.Entities;
using Everglow.Skills;

namespace Everglow.Figures;

/// <summary>Decides what an entity's figure plays: what was asked for last and weighs most, else what the entity is doing.</summary>
public abstract class EntityAnimationControl : Component
{
    /// <summary>How fast the ground runs by in the clip of a run, in units a second of the figure's own size.</summary>
    const float RunPace = 14.5f, TurnAfter = 0.3f;

    static float lastShare;

    /// <summary>What waits until the present animation may end.</summary>
    public readonly Queue<AnimationObject> queuedAnimations = new();

    [CodeOnly] public Entity? character { get; private set; }
    [CodeOnly] public Walk? walk { get; private set; }
    [CodeOnly] public EntityMovementUpdater? emu { get; private set; }

    /// <summary>Tells the state that has been played, unless it is one that everybody is in all the time.</summary>
    public Signal<string> OnAnimationPlayed { get; } = new();
    /// <summary>Raised before what plays now goes.</summary>
    public Signal Changing { get; } = new();
    /// <summary>Raised when one is the next to play.</summary>
    public Signal<AnimationObject> Dequeued { get; } = new();
    public Signal<AnimationObject> Began { get; } = new();
    /// <summary>Raised when the figure does something else before anybody knows whom it touched.</summary>
    public Signal<HitboxRegisterAnimation> GaveUp { get; } = new();
    /// <summary>Raised when all that is owed has been shown and nothing more is to come.</summary>
    public static Signal<EntityAnimationControl> Flushed { get; } = new();
    /// <summary>Raised when the player's figure is free for something else.</summary>
    public static Signal PlayerIsFree { get; } = new();

    protected AnimationObject idleAnimation = null!, combatIdle = null!, deathAnim = null!;
    protected AnimationObject hitAnimation = null!, walkAnimation = null!, stunAnimation = null!;
    protected AnimationObject? jumpAnimation;
    static readonly HashSet<string> ignoredAnimations =
        ["Idle", "Walk", "Run", "Em_Jump", "Fall", "Die", "Die1", "Stun", "2H_Fight", "Hit", "Aim"];

    protected Animator? animator { get; set; }
    readonly HitFlash flash;
    Figure? figure;
    AnimationEvents? animationEvents;
    AnimationObject? _currentAnimation;
    int currentAnimationFrame = -1;
    bool interruptable, suppressDone, hasEntered;
    float calm = 1, walkedAt;

    protected EntityAnimationControl() => flash = new(this);

    public AnimationObject? currentAnimation => _currentAnimation;
    public int CurrentAnimationStartFrame => currentAnimationFrame;
    bool IsMain => character is { isMainPlayer: true };
    bool HasFallen => character is { currentState: Entity.State.Dead };

    public bool IsWalking => emu.IsAlive() ? emu.isWalking : walk is { isWalking: true };
    public bool IsJumping => emu is { isJumping: true };

    public virtual void SetEntity(Entity it)
    {
        (character, figure) = (it, it.Figure);
        RebindRig();
    }

    /// <summary>Takes the figure that the avatar has built now.</summary>
    public void RebindRig()
    {
        if (character?.eGO.OrNull() is not { } own) return;
        var former = animator;
        DetachRig();
        animator = FindAnimator();
        character.walk = walk = own.GetBelow<Walk>(true);
        emu = own.GetBelow<EntityMovementUpdater>(true);
        Clear();
        flash.ForgetParts();
        if (animator != null && animator != former) calm = BreakStep(animator);
        if (animator != null && !IsMain) animator.RestUnseen = true;
        animationEvents = figure?.avt?.getAnimationEvents() ?? animator?.Object.Get<AnimationEvents>()
            ?? animator?.Object.Add<AnimationEvents>();
        if (animationEvents != null) animationEvents.boundEntityAnim = this;
        // Nobody falls a second time in other clothes.
        if (!HasFallen) return;
        flushPendingState();
        PlayDead();
    }

    /// <summary>Lets go of a figure that is about to be replaced.</summary>
    public void DetachRig()
    {
        if (animationEvents.IsAlive()) animationEvents.boundEntityAnim = null;
        (animationEvents, animator) = (null, null);
    }

    protected virtual Animator? FindAnimator() => figure?.avt?.getAnimator() ?? character?.eGO?.GetBelow<Animator>(true);

    /// <summary>Lets a figure begin elsewhere in its idle state than those before it, and at its own pace, which it returns: who
    /// arrives together shall not breathe together.</summary>
    public static float BreakStep(Animator figure)
    {
        lastShare = (lastShare + 0.618f) % 1;
        if (figure.Current.Name is "Idle" or "") figure.Play("Idle", lastShare);
        return figure.Speed *= 0.92f + 0.16f * lastShare;
    }

    /// <summary>Whether there is a figure to play on.</summary>
    public bool HasRig => animator.IsAlive();
    public bool IsAnimationPlaying(string state) => animator.IsAlive() && animator.Current.Name == state;
    public bool hasAnimation(string name) => animator.IsAlive() && animator.Has(name);

    /// <summary>Plays a wish, if what plays now gives way to it. A refused wish is disposed.</summary>
    /// <returns>Whether it plays.</returns>
    public bool Play(AnimationObject? wish, float normalizedStartTime = 0)
    {
        if (wish == null || wish.animationState == "") return false;
        DropStaleHitboxRegisterAnimation();
        if (!GivesWay(wish))
        {
            wish.Dispose();
            return false;
        }
        var former = _currentAnimation;
        suppressDone = former?.animationState == wish.animationState;
        if (former != wish)
        {
            Changing.Raise();
            former?.Dispose();
        }
        interruptable = false;
        if (suppressDone && animator.IsAlive())
        {
            // So that the same state begins anew.
            RawAnimatorPlay(Rest.animationState, wish.animationSpeed, 0);
            animator.Advance(0);
        }
        (_currentAnimation, currentAnimationFrame, hasEntered) = (wish, Clock.Frame, false);
        RawAnimatorPlay(wish.animationState, wish.animationSpeed, normalizedStartTime);
        suppressDone = false;
        Began.Raise(wish);
        return true;
    }

    bool GivesWay(AnimationObject wish)
    {
        if (_currentAnimation is not { } now) return true;
        if (now is HitboxRegisterAnimation { inputSent: false } && wish != now) return false;
        // A figure without the state that was asked for goes on with something else, and is free again.
        if (!IsMain && IsElsewhere(now))
        {
            Clear();
            return true;
        }
        return wish.priority >= now.priority || now is LoopingCombatAnimation || IsMain && interruptable && now != deathAnim
            && wish.priority >= AnimationObject.animationPriority.Medium;
    }

    /// <summary>Whether the figure shows something else than it was asked to.</summary>
    bool IsElsewhere(AnimationObject now) =>
        Clock.Frame > currentAnimationFrame && animator.IsAlive() && animator.Current.Name != now.animationState;

    public bool PlayEmote(string animName, float animSpeed = 1, float normalizedStartTime = 0) =>
        Play(new LowPriorityAnimation(animName, true, animSpeed), normalizedStartTime);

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
    public bool canInterruptAnimation()
    {
        DropStaleHitboxRegisterAnimation();
        if (_currentAnimation is HitboxRegisterAnimation { inputSent: false }) return false;
        if (interruptable || _currentAnimation is not { } now) return true;
        bool isLight = now.priority <= AnimationObject.animationPriority.Medium;
        if (IsMain) return isLight;
        if (now.bringsDamage && IsAnimationPlaying(now.animationState)) return false;
        return isLight || character is { isPlayer: true } or Monster { allowHitInterrupt: true, noHitInterrupt: false };
    }

    /// <summary>Whether another skill may take the place of what plays now.</summary>
    public bool CanInterruptForSkill(Skill.ActionType action)
    {
        DropStaleHitboxRegisterAnimation();
        if (_currentAnimation is HitboxRegisterAnimation { inputSent: false }) return false;
        return interruptable || action != Skill.ActionType.Auto && isAutoSwing
            || _currentAnimation is not { priority: >= AnimationObject.animationPriority.High };
    }

    /// <summary>Whether the player swings by himself, which any skill may cut short.</summary>
    public bool isAutoSwing =>
        IsMain && _currentAnimation is { isAuto: true } now && !(now.bringsDamage && hasQueuedInstance(now.instanceID));

    public void CutAutoSwing()
    {
        if (!isAutoSwing) return;
        _currentAnimation?.showAll();
        interruptable = true;
    }

    internal void AllowInterrupt() => interruptable = true;

    /// <summary>Who steps away ends what he showed for fun.</summary>
    public void CancelEmote()
    {
        if (_currentAnimation is LowPriorityAnimation { isCancellableByMovement: true }) CancelAction();
    }

    /// <summary>Ends what plays now. What it still had to show is shown.</summary>
    public void CancelAction()
    {
        Finish("cancel");
        HandleAfterAnim();
    }

    /// <summary>Ends what plays now, with all its damage at once.</summary>
    public void ForceCancelCurrentAnimation()
    {
        _currentAnimation?.showAll();
        Clear();
        HandleAfterAnim();
    }

    void Finish(string phase)
    {
        _currentAnimation?.ShowMissed(phase, true);
        Clear();
    }

    void Clear()
    {
        Changing.Raise();
        var former = _currentAnimation;
        _currentAnimation = null;
        if (former != null && hasQueuedInstance(former.instanceID)) former.LetGo();
        else former?.Dispose();
    }

    void HandleAfterAnim()
    {
        if (suppressDone || !IsMain) return;
        interruptable = true;
        PlayerIsFree.Raise();
    }

    /// <summary>The figure has left a state, by itself or for another one.</summary>
    internal void animationDone(string state)
    {
        if (suppressDone || _currentAnimation?.animationState != state || !hasEntered
            || _currentAnimation is PoseAnimation or LoopingCombatAnimation or HitboxRegisterAnimation { inputSent: false }) return;
        if (character is { isPlayer: false } && (_currentAnimation == deathAnim || _currentAnimation == stunAnimation)) return;
        Finish("complete");
        HandleAfterAnim();
    }

    internal void animationEntered(string state) => hasEntered |= _currentAnimation?.animationState == state;

    internal void animationInterruptable(string state)
    {
        if (_currentAnimation?.animationState != state) return;
        _currentAnimation.ShowMissed("interrupt", false);
        HandleAfterAnim();
    }

    /// <summary>The weapon lands.</summary>
    internal void HitEvent() => _currentAnimation?.OnHit();

    /// <summary>The spell leaves the hand.</summary>
    internal void CastEvent() => _currentAnimation?.OnCast();

    internal void DeathFade()
    {
        if (_currentAnimation == deathAnim) character?.deathFade();
    }

    /// <summary>Gives up a blow whose figure does something else before anybody knows whom it touched.</summary>
    bool DropStaleHitboxRegisterAnimation()
    {
        if (_currentAnimation is not HitboxRegisterAnimation { inputSent: false } now || !IsElsewhere(now)) return false;
        Log.Info($"[COMBAT] Dropping stale HitboxRegisterAnimation '{now.animationState}' on {character?.TargetString}: the figure moved on without an answer");
        Clear();
        interruptable = true;
        GaveUp.Raise(now);
        if (IsMain) PlayerIsFree.Raise();
        return true;
    }

    protected override void OnUpdate()
    {
        if (figure is not { avt: { isLoading: false } avatar }) return;
        if (queuedAnimations.Count > 0 && animationEvents.IsAlive() && PlayQueued()) return;
        EndFinished();
        if (ShowCondition()) return;
        (avatar as HumanoidAvatar)?.CC?.SetCape(IsWalking && _currentAnimation == null ? "cape_walk" : "cape");
    }

    /// <returns>Whether the next one has begun.</returns>
    bool PlayQueued()
    {
        if (character is Monster && (HasFallen || character.hasDied))
        {
            ShowQueued();
            return false;
        }
        if (!canInterruptAnimation() && _currentAnimation is not LoopingCombatAnimation
            && !(isAutoSwing && !queuedAnimations.Peek().isAuto)) return false;
        var next = queuedAnimations.Dequeue();
        if (!next.isAuto) CutAutoSwing();
        Dequeued.Raise(next);
        if (next.bringsDamage && character is Monster monster) monster.allowHitInterrupt = false;
        next.Activate();
        Play(next);
        return true;
    }

    /// <summary>Shows what the waiting ones would have shown, without them.</summary>
    void ShowQueued()
    {
        while (queuedAnimations.TryDequeue(out var it))
        {
            it.Activate();
            it.showAll();
            it.Dispose();
        }
    }

    /// <summary>Shows all damage that is owed at once, and forgets every cue.</summary>
    public void flushPendingState()
    {
        ShowQueued();
        _currentAnimation?.showAll();
        Clear();
        Flushed.Raise(this);
    }

    /// <summary>Ends what plays and what waits, unseen.</summary>
    public void DropAll()
    {
        while (queuedAnimations.TryDequeue(out var it)) it.Dispose();
        Clear();
    }

    public bool hasQueuedInstance(int id)
    {
        foreach (var it in queuedAnimations)
            if (it.bringsDamage && it.instanceID == id) return true;
        return false;
    }

    public bool isInstanceActive(int id) =>
        hasQueuedInstance(id) || _currentAnimation is { bringsDamage: true } now && now.instanceID == id;

    /// <summary>Whether the entity is in that state whenever it does nothing.</summary>
    public bool IsRestState(string state) => !HasFallen && (state == idleAnimation.animationState || state == combatIdle.animationState);

    /// <summary>Who is far away may miss the moment at which a state ends, and a figure may lack the state that it was asked for.</summary>
    void EndFinished()
    {
        if (HasFallen || _currentAnimation is not { } now || now == deathAnim || now == stunAnimation || !animator.IsAlive()
            || Clock.Frame <= currentAnimationFrame + 1) return;
        bool isOver = animator.Current.Name != now.animationState || character is { isPlayer: false }
            && now is not (PoseAnimation or LoopingCombatAnimation) && animator.Current is { Loop: false, Share: >= 1 };
        if (!isOver || DropStaleHitboxRegisterAnimation()) return;
        Finish("complete");
        HandleAfterAnim();
    }

    /// <summary>Shows whether the entity is dead, stunned, walks or stands.</summary>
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
        else if (IsWalking && (_currentAnimation.isCancellableByMovement || canInterruptAnimation()))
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
            RawAnimatorPlay(IsArcher ? "Aim" : Rest.animationState, Rest == idleAnimation ? calm : 1, null);
            // Whoever fights keeps an eye on his enemy; right after a step he looks where he went.
            if (Clock.Now - walkedAt > TurnAfter && character is { currentState: Entity.State.Combat, target: { isHostile: true, currentState: not Entity.State.Dead } }) emu.OrNull()?.TurnToTarget();
            return;
        }
        walkedAt = Clock.Now;
    }

    /// <summary>A bow is held at the shoulder between two shots.</summary>
    bool IsArcher => Rest.animationState == "2H_Fight" && character?.Weapon is { ItemType: iType.Bow } && hasAnimation("Aim");

    /// <summary>The feet hold their place on the ground at any speed.</summary>
    float StepSpeed()
    {
        float speed = emu.IsAlive() ? emu.moveSpeed : GroundSpeed;
        return speed > 0 ? Math.Clamp(speed / (RunPace * MathF.Max(animator!.Transform.WorldScale.Y, 0.01f)), 0.5f, 2) : 1;
    }

    /// <summary>How fast one walks who has no legs of a player, in the world's units; 0 where the clip has a pace of its own.</summary>
    protected virtual float GroundSpeed => 0;

    /// <summary>Stands up again.</summary>
    public virtual void Respawn()
    {
        Clear();
        if (animator.IsAlive()) animator.Play(idleAnimation.animationState, Random.Shared.NextSingle());
    }

    /// <summary>Shows a hit: the flash, and a start of whoever stands idle. Players go on with what they do.</summary>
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

    /// <summary>The entity looks different now.</summary>
    internal void ForgetFlashParts() => flash.ForgetParts();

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
        (walkAnimation, jumpAnimation) = (new LowPriorityAnimation("Run"), new LowPriorityAnimation("Em_Jump"));
        stunAnimation = new LowPriorityAnimation("Fall");
        base.SetEntity(it);
    }

    protected override float GroundSpeed => walk.OrNull()?.pace * MathF.Abs(walk!.Transform.Parent?.WorldScale.Y ?? 1) ?? 0;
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

    protected override Animator? FindAnimator() =>
        character?.eGO?.GetBelow<PROP_NoOverrideAnimations>(true) != null ? animator : character?.eGO?.GetBelow<Animator>(true);
}
