using Everglow.Engine.Animation;
using Everglow.Entities.Avatars;

namespace Everglow.Entities;

/// <summary>Plays what an entity does on its figure.</summary>
public class EntityAnimationControl : Component
{
    /// <summary>How fast the ground runs by in the clip of a run, in units a second of the figure's own size.</summary>
    const float RunPace = 14.5f;

    static float lastShare;

    Animator? animator;
    float calm = 1;

    [CodeOnly] public Entity? entity { get; private set; }

    public virtual void SetEntity(Entity it)
    {
        entity = it;
        RebindRig();
    }

    /// <summary>Takes the figure that the avatar has built now.</summary>
    public virtual void RebindRig()
    {
        if (entity?.avt?.getAnimator() is var found && found == animator) return;
        animator = found;
        if (animator != null) calm = BreakStep(animator);
    }

    /// <summary>Lets a figure begin elsewhere in its idle state than those before it, and at its own pace, which it returns: who arrives together shall not breathe together.</summary>
    public static float BreakStep(Animator figure)
    {
        lastShare = (lastShare + 0.618f) % 1;
        if (figure.Current.Name is "Idle" or "") figure.Play("Idle", lastShare);
        return figure.Speed *= 0.92f + 0.16f * lastShare;
    }

    public bool Play(string state)
    {
        if (!animator.IsAlive() || !animator.Has(state)) return false;
        animator.Play(state);
        animator.Speed = state == "Idle" ? calm : 1;
        return true;
    }

    protected override void OnUpdate()
    {
        if (entity?.moveUpdater is not { } mover || !animator.IsAlive()) return;
        string now = animator.Current.Name;
        if (mover.isWalking == (now == "Run")) return;
        // Nobody slides along as they sit or wave; a blow is struck to its end.
        if (now is not ("Run" or "Idle" or "") && !(mover.isWalking && now.StartsWith("Em_", StringComparison.Ordinal))) return;
        animator.Play(mover.isWalking ? "Run" : "Idle");
        // The feet hold their place on the ground at any speed.
        animator.Speed = mover.isWalking ? Math.Clamp(mover.moveSpeed / (RunPace * MathF.Max(animator.Transform.WorldScale.Y, 0.01f)), 0.5f, 2) : calm;
        (entity.avt as HumanoidAvatar)?.CC?.SetCape(mover.isWalking ? "cape_walk" : "cape");
    }
}

/// <summary>The one of people.</summary>
public sealed class PlayerAnimationControl : EntityAnimationControl;
