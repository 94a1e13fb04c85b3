using Everglow.Engine.Animation;
using Everglow.Entities;

namespace Everglow.Figures;

/// <summary>The animations of monsters and NPCs.</summary>
public sealed class MonsterAnimationControl : EntityAnimationControl
{
    public override void SetEntity(Entity it)
    {
        idleAnimation = combatIdle = new LowPriorityAnimation("Idle");
        (deathAnim, hitAnimation) = (new DeathAnimation("Die1"), new HitAnimation("Hit"));
        (walkAnimation, stunAnimation) = (new LowPriorityAnimation("Walk"), new LowPriorityAnimation("Stun"));
        base.SetEntity(it);
    }

    protected override void BindAnimator()
    {
        if (character?.eGO is { } own && own.GetBelow<PROP_NoOverrideAnimations>(true) == null) animator = own.GetBelow<Animator>(true);
    }
}
