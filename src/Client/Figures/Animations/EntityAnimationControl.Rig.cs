using Everglow.Engine.Animation;
using Everglow.Engine.Graphics;
using Everglow.Entities;

namespace Everglow.Figures;

// The animator that it plays on, which changes with the avatar.
public abstract partial class EntityAnimationControl
{
    static float lastShare;

    protected Animator? animator { get; set; }
    Figure? figure;
    AnimationEvents? animationEvents;

    public virtual void SetEntity(Entity it)
    {
        (character, figure) = (it, it.Figure);
        RebindRig();
    }

    /// <summary>Uses the animator of the avatar that has just been built.</summary>
    public void RebindRig()
    {
        if (character?.eGO.OrNull() is not { } own) return;
        var former = animator;
        DetachRig();
        BindAnimator();
        character.walk = walk = own.GetBelow<Walk>(true);
        emu = own.GetBelow<EntityMovementUpdater>(true);
        var emote = _currentAnimation as LowPriorityAnimation;
        Finish("rebind");                       // the new figure does not go on with the blow
        flash.ForgetParts();
        if (animator != null && animator != former) calm = BreakStep(animator);
        if (animator != null && !IsMain) (animator.RestUnseen, animator.Group) = (true, own.Get<SortingGroup>());
        animationEvents = figure?.avt?.getAnimationEvents() ?? animator?.Object.Get<AnimationEvents>()
            ?? animator?.Object.Add<AnimationEvents>();
        if (animationEvents != null) animationEvents.boundEntityAnim = this;
        // Who dances goes on in his new clothes.
        if (emote is { isCancellableByMovement: true }) PlayEmote(emote.animationState);
        // A dead entity does not play its death again after a change of clothes.
        if (!HasFallen) return;
        flushPendingState();
        PlayDead();
    }

    /// <summary>Releases an animator that is about to be replaced.</summary>
    public void DetachRig()
    {
        if (animationEvents.IsAlive()) animationEvents.boundEntityAnim = null;
        (animationEvents, animator) = (null, null);
    }

    protected virtual void BindAnimator() => animator = figure?.avt?.getAnimator() ?? character?.eGO?.GetBelow<Animator>(true);

    /// <summary>Gives an animator another start time in its idle state, and a speed of its own, which it returns:
    /// otherwise entities that arrive together would breathe in step.</summary>
    public static float BreakStep(Animator figure)
    {
        lastShare = (lastShare + 0.618f) % 1;
        if (figure.Current.Name is "Idle" or "") figure.Play("Idle", lastShare);
        return figure.Speed *= 0.92f + 0.16f * lastShare;
    }

    /// <summary>Whether there is an animator to play on.</summary>
    public bool HasRig => animator.IsAlive();
    /// <summary>The state that the figure is in.</summary>
    public string? Playing => animator.IsAlive() ? animator.Current.Name : null;
    public bool IsAnimationPlaying(string state) => Playing == state;
    public bool hasAnimation(string name) => animator.IsAlive() && animator.Has(name);
}
