using Everglow.Engine.Animation;
using Everglow.Entities.Avatars;

namespace Everglow.Entities;

/// <summary>Plays what an entity does on its figure.</summary>
public class EntityAnimationControl : Component
{
    Animator? animator;

    [CodeOnly] public Entity? entity { get; private set; }

    public virtual void SetEntity(Entity it)
    {
        entity = it;
        RebindRig();
    }

    /// <summary>Takes the figure that the avatar has built now.</summary>
    public virtual void RebindRig() => animator = entity?.avt?.getAnimator();

    public bool Play(string state)
    {
        if (!animator.IsAlive() || !animator.Has(state)) return false;
        animator.Play(state);
        return true;
    }

    protected override void OnUpdate()
    {
        if (entity?.moveUpdater is not { } mover || !animator.IsAlive()) return;
        string now = animator.Current.Name;
        if (mover.isWalking == (now == "Run") || now is not ("Run" or "Idle" or "")) return;
        animator.Play(mover.isWalking ? "Run" : "Idle");
        (entity.avt as HumanoidAvatar)?.CC?.SetCape(mover.isWalking ? "cape_walk" : "cape");
    }
}

/// <summary>The one of people.</summary>
public sealed class PlayerAnimationControl : EntityAnimationControl;
