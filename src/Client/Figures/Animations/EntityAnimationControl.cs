using Everglow.Entities;
using Everglow.Skills;

namespace Everglow.Figures;

/// <summary>Decides what an entity's animator plays: the request with the highest priority, else the state of the entity.</summary>
public abstract partial class EntityAnimationControl : Component
{
    /// <summary>Animations that wait until the present one may end.</summary>
    public readonly Queue<AnimationObject> queuedAnimations = new();

    [CodeOnly] public Entity? character { get; private set; }
    [CodeOnly] public Walk? walk { get; private set; }
    [CodeOnly] public EntityMovementUpdater? emu { get; private set; }

    /// <summary>Raised with the state that has been played, except for states such as idling, walking and being hit.</summary>
    public Signal<string> OnAnimationPlayed { get; } = new();
    /// <summary>Raised before the present animation is replaced.</summary>
    public Signal Changing { get; } = new();
    /// <summary>Raised when an animation leaves the queue to be played.</summary>
    public Signal<AnimationObject> Dequeued { get; } = new();
    public Signal<AnimationObject> Began { get; } = new();
    /// <summary>Raised when an animation was replaced before its hitbox could be tested.</summary>
    public Signal<HitboxRegisterAnimation> GaveUp { get; } = new();
    /// <summary>Raised when all pending damage has been shown and no animation will follow.</summary>
    public static Signal<EntityAnimationControl> Flushed { get; } = new();
    /// <summary>Raised when the player's animation may be interrupted.</summary>
    public static Signal PlayerIsFree { get; } = new();

    static readonly HashSet<string> ignoredAnimations =
        ["Idle", "Walk", "Run", "Em_Jump", "Fall", "Die", "Die1", "Stun", "2H_Fight", "Hit", "Aim"];

    AnimationObject? _currentAnimation;
    int currentAnimationFrame = -1;
    bool interruptable, suppressDone, enteredState;

    public AnimationObject? currentAnimation => _currentAnimation;
    public int CurrentAnimationStartFrame => currentAnimationFrame;
    bool IsMain => character is { isMainPlayer: true };
    bool HasFallen => character is { currentState: Entity.State.Dead };

    /// <summary>Plays a requested animation, if the present one gives way to it. Otherwise it is disposed.</summary>
    /// <returns>Whether it plays.</returns>
    public bool Play(AnimationObject? request, float normalizedStartTime = 0)
    {
        if (request == null || request.animationState == "") return false;
        DropStaleHitboxRegisterAnimation();
        if (!GivesWay(request))
        {
            request.Dispose();
            return false;
        }
        var former = _currentAnimation;
        suppressDone = former?.animationState == request.animationState;
        if (former != request)
        {
            Changing.Raise();
            End(former, request);
        }
        interruptable = false;
        if (suppressDone && animator.IsAlive())
        {
            // Restarts the state if it is playing already.
            RawAnimatorPlay(Rest.animationState, request.animationSpeed, 0);
            animator.Advance(0);
        }
        (_currentAnimation, currentAnimationFrame, enteredState) = (request, Clock.Frame, false);
        RawAnimatorPlay(request.animationState, request.animationSpeed, normalizedStartTime);
        suppressDone = false;
        Began.Raise(request);
        return true;
    }

    /// <summary>
    /// Plays a requested animation of somebody else once he has arrived, so that he does not slide while he strikes, and after a
    /// pose that is still striking.
    /// </summary>
    public void PlayOnArrival(AnimationObject request)
    {
        if (IsArriving || IsStriking) queuedAnimations.Enqueue(request);
        else Play(request);
    }

    bool IsArriving => emu.IsAlive() && emu.IsArriving;

    /// <summary>Whether somebody else strikes with a hitbox. What follows waits for its end, as it does for the one who strikes.</summary>
    bool IsStriking => !IsMain && _currentAnimation is HitboxRegisterAnimation now && animator is { Current: { Share: < 1 } played }
        && played.Name == now.animationState;

    bool GivesWay(AnimationObject request)
    {
        if (_currentAnimation is not { } now) return true;
        if (now is HitboxRegisterAnimation { inputSent: false } && request != now) return false;
        // An animator without the requested state plays something else, and is free again.
        if (!IsMain && IsElsewhere(now))
        {
            Clear();
            return true;
        }
        return request.priority >= now.priority || now is LoopingCombatAnimation || IsMain && interruptable && now != deathAnim
            && request.priority >= AnimationObject.animationPriority.Medium;
    }

    /// <summary>Whether the animator plays another state than the requested one.</summary>
    bool IsElsewhere(AnimationObject now) =>
        Clock.Frame > currentAnimationFrame && animator.IsAlive() && animator.Current.Name != now.animationState;

    public bool PlayEmote(string animName, float animSpeed = 1, float normalizedStartTime = 0) =>
        Play(new LowPriorityAnimation(animName, true, animSpeed), normalizedStartTime);

    void RawAnimatorPlay(string state, float speed, float? startTime)
    {
        if (!animator.IsAlive() || !animator.IsRunning) return;
        if (!ignoredAnimations.Contains(state)) OnAnimationPlayed.Raise(state);
        animator.Speed = speed;
        animator.Play(state, startTime);
    }

    /// <summary>Whether a hit, a step or an idle animation may end the present animation.</summary>
    public bool canInterruptAnimation()
    {
        DropStaleHitboxRegisterAnimation();
        if (_currentAnimation is HitboxRegisterAnimation { inputSent: false }) return false;
        if (interruptable || _currentAnimation is not { } now) return true;
        bool isLight = now.priority <= AnimationObject.animationPriority.Medium;
        if (IsMain) return isLight;
        if (IsStriking || now.bringsDamage && IsAnimationPlaying(now.animationState)) return false;
        return isLight || character is { isPlayer: true } or Monster { allowHitInterrupt: true, noHitInterrupt: false };
    }

    /// <summary>Whether another skill may replace the present animation.</summary>
    public bool CanInterruptForSkill(Skill.ActionType action)
    {
        DropStaleHitboxRegisterAnimation();
        if (_currentAnimation is HitboxRegisterAnimation { inputSent: false }) return false;
        return interruptable || action != Skill.ActionType.Auto && isAutoSwing
            || _currentAnimation is not { priority: >= AnimationObject.animationPriority.High };
    }

    /// <summary>Whether the player's automatic attack plays, which any skill may interrupt.</summary>
    public bool isAutoSwing =>
        IsMain && _currentAnimation is { isAuto: true } now && !(now.bringsDamage && hasQueuedInstance(now.instanceID));

    public void CutAutoSwing()
    {
        if (!isAutoSwing) return;
        _currentAnimation?.showAll();
        interruptable = true;
    }

    internal void AllowInterrupt() => interruptable = true;

    /// <summary>Movement ends an emote.</summary>
    public void CancelEmote()
    {
        if (_currentAnimation is LowPriorityAnimation { isCancellableByMovement: true }) CancelAction();
    }

    /// <summary>Ends the present animation. Its remaining damage is shown.</summary>
    public void CancelAction()
    {
        Finish("cancel");
        HandleAfterAnim();
    }

    /// <summary>Ends the present animation, and shows all its damage at once.</summary>
    public void ForceCancelCurrentAnimation()
    {
        _currentAnimation?.showAll();
        Clear();
        HandleAfterAnim();
    }

    void Finish(string phase)
    {
        _currentAnimation?.flushIfHitEventMissed(phase, true);
        Clear();
    }

    void Clear()
    {
        Changing.Raise();
        var former = _currentAnimation;
        _currentAnimation = null;
        End(former);
    }

    /// <summary>The next animation of the same skill instance shows the damage that is left.</summary>
    void End(AnimationObject? former, AnimationObject? next = null)
    {
        if (former == null) return;
        bool goesOn = next is { bringsDamage: true } && next.instanceID == former.instanceID || hasQueuedInstance(former.instanceID);
        if (goesOn) former.LetGo();
        else former.Dispose();
    }

    void HandleAfterAnim()
    {
        if (suppressDone || !IsMain) return;
        interruptable = true;
        PlayerIsFree.Raise();
    }

    /// <summary>The animator has left a state, by itself or for another one.</summary>
    internal void animationDone(string state)
    {
        if (suppressDone || _currentAnimation?.animationState != state || !enteredState
            || _currentAnimation is PoseAnimation or LoopingCombatAnimation or HitboxRegisterAnimation { inputSent: false }) return;
        if (character is { isPlayer: false } && (_currentAnimation == deathAnim || _currentAnimation == stunAnimation)) return;
        Finish("complete");
        HandleAfterAnim();
    }

    internal void animationEntered(string state) => enteredState |= _currentAnimation?.animationState == state;

    internal void animationInterruptable(string state)
    {
        if (_currentAnimation?.animationState != state) return;
        _currentAnimation.flushIfHitEventMissed("interrupt", false);
        HandleAfterAnim();
    }

    /// <summary>The weapon lands.</summary>
    internal void DoHitEvent() => _currentAnimation?.OnHit();

    /// <summary>The spell leaves the hand.</summary>
    internal void DoShowSpellGraphic() => _currentAnimation?.OnCast();

    internal void DoDeathFade()
    {
        if (_currentAnimation == deathAnim) character?.deathFade();
    }

    /// <summary>Drops an attack whose animation was replaced before its hitbox could be tested.</summary>
    bool DropStaleHitboxRegisterAnimation()
    {
        if (_currentAnimation is not HitboxRegisterAnimation { inputSent: false } now || !IsElsewhere(now)) return false;
        Log.Info($"[COMBAT] Dropping stale HitboxRegisterAnimation '{now.animationState}' on {character?.TargetString}: "
            + "the figure moved on without an answer");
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
        if (IsArriving) return false;
        if (character is Monster && (HasFallen || character.hasDied))
        {
            ShowQueued();
            return false;
        }
        // A clip that repeats makes room after one round.
        bool isRepeating = _currentAnimation is not HitboxRegisterAnimation { inputSent: false }
            && animator is { Current: { Loop: true, Share: >= 1 } };
        if (!canInterruptAnimation() && !isRepeating && _currentAnimation is not LoopingCombatAnimation
            && !(isAutoSwing && !queuedAnimations.Peek().isAuto)) return false;
        var next = queuedAnimations.Dequeue();
        if (!next.isAuto) CutAutoSwing();
        Dequeued.Raise(next);
        if (next.bringsDamage && character is Monster monster) monster.allowHitInterrupt = false;
        next.Activate();
        Play(next);
        return true;
    }

    /// <summary>Shows the damage of the queued animations, without playing them.</summary>
    void ShowQueued()
    {
        while (queuedAnimations.TryDequeue(out var it))
        {
            it.Activate();
            it.showAll();
            it.Dispose();
        }
    }

    /// <summary>Shows all pending damage at once, and drops every cue.</summary>
    public void flushPendingState()
    {
        ShowQueued();
        _currentAnimation?.showAll();
        Clear();
        Flushed.Raise(this);
    }

    /// <summary>Drops the present and all queued animations, without showing their damage.</summary>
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

    /// <summary>The animator of a distant entity may miss the end of a state, and another may lack the requested state.</summary>
    void EndFinished()
    {
        if (HasFallen || _currentAnimation is not { } now || now == deathAnim || now == stunAnimation || !animator.IsAlive()
            || Clock.Frame <= currentAnimationFrame + 1) return;
        bool holdsSkills = (IsMain || now is HitboxRegisterAnimation) && now.priority >= AnimationObject.animationPriority.High
            && now is not (LoopingCombatAnimation or HitboxRegisterAnimation { inputSent: false });
        bool isOver = animator.Current.Name != now.animationState || character is { isPlayer: false }
            && now is not (PoseAnimation or LoopingCombatAnimation) && animator.Current is { Loop: false, Share: >= 1 }
            // A clip that repeats, played as an attack, is over after one round; or its hits would never be shown, and no other
            // skill could follow.
            || animator.Current.Share >= 1 && (now.owesDamage || holdsSkills);
        if (!isOver || DropStaleHitboxRegisterAnimation()) return;
        Finish("complete");
        HandleAfterAnim();
    }
}
