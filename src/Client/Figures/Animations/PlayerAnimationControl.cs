using Everglow.Entities;

namespace Everglow.Figures;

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
