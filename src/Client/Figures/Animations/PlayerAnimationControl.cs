using System.Numerics;
using Everglow.Entities;

namespace Everglow.Figures;

public sealed class PlayerAnimationControl : EntityAnimationControl
{
    /// <summary>
    /// The height of a standing figure's head, and how far it sinks before the name begins to follow it, and until it does so wholly.
    /// </summary>
    const float StandingHead = 5.7f, Nod = 1.6f, Bow = 2.4f;
    bool isLow;

    public override void SetEntity(Entity it)
    {
        idleAnimation = new LowPriorityAnimation("Idle");
        combatIdle = new LowPriorityAnimation("2H_Fight");
        (deathAnim, hitAnimation) = (new DeathAnimation("Die"), new HitAnimation("Hit"));
        (walkAnimation, jumpAnimation) = (new LowPriorityAnimation("Run"), new LowPriorityAnimation("Em_Jump"));
        stunAnimation = new LowPriorityAnimation("Fall");
        base.SetEntity(it);
    }

    /// <summary>The name of somebody who sits or lies is where his head is, and so is what he says.</summary>
    protected override void OnLateUpdate()
    {
        if (currentAnimation == null && !isLow || character is not Player { eGO: { } own } player) return;
        if (animator.OrNull()?.Object.Find("Bones/HeadBone") is not { IsActiveInScene: true } head || !own.IsAlive()) return;
        var at = own.Transform.ToLocal(new(head.Transform.WorldPosition.X, head.Transform.WorldPosition.Y));
        float share = Math.Clamp((StandingHead - at.Y - Nod) / (Bow - Nod), 0, 1);
        if (share == 0 && !isLow) return;
        isLow = share > 0;
        player.ShiftOverHead(share * new Vector2(at.X, at.Y - StandingHead));
    }

    protected override float GroundSpeed => walk.OrNull()?.pace * MathF.Abs(walk!.Transform.Parent?.WorldScale.Y ?? 1) ?? 0;
}
