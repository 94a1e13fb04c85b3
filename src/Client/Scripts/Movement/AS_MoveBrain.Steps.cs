/*
 * Turns a wanted direction into one frame's movement. Go lets Step move the piece through
 * MoveBrainUtil.TryMove and hands the result to UpdateStuckState, which starts an escape after
 * StuckThreshold seconds without movement. Step also sets the facing and the animation. The scale
 * helpers rely on MeasureScale having run first.
 */
using System.Numerics;
using Everglow.Entities;

namespace Everglow.Scripts;

// How it takes its steps: how fast and how large it is, which way it looks, and how it gets past others.
public sealed partial class AS_MoveBrain
{
    void Go(Vector2 next, Vector2 wanted) => UpdateStuckState(Step(next, wanted), wanted);

    /// <summary>Lets it turn round for a moment when it has been stuck too long.</summary>
    void UpdateStuckState(bool hasMoved, Vector2 wanted)
    {
        if (escapeTimer > 0) return;
        stuckTimer = hasMoved ? 0 : stuckTimer + Clock.Delta;
        // The timer counts seconds in a row without movement. At 1 the piece turns against its
        // wish for 0.4 seconds, which StepToward counts down.
        if (stuckTimer < StuckThreshold) return;
        (stuckTimer, escapeTimer, escapeDir) = (0, EscapeDuration, -wanted);
    }

    bool Step(Vector2 next, Vector2 wanted)
    {
        var before = Here;
        MoveBrainUtil.TryMove(Self, new(next, Self.WorldPosition.Z), ref slideSideHint, collisionRadius, Skin);
        // TryMove returns false for a slide along a wall too, so the distance really covered
        // decides whether the piece is stuck.
        var moved = Here - before;
        bool hasMoved = moved.Length() > Unmoved;
        FaceDirection(hasMoved ? moved.X : wanted.X);
        SetMoving(hasMoved);
        return hasMoved;
    }

    void ForgetTrouble() => stuckTimer = escapeTimer = 0;

    Vector2 BlendWithSeparation(Vector2 direction) => Blend(direction, GetSeparationDirection() * separationStrength);

    /// <summary>Keeps pieces apart.</summary>
    Vector2 GetSeparationDirection()
    {
        if (separationRadius <= 0) return Vector2.Zero;
        var push = Vector2.Zero;
        var here = Here;
        foreach (var other in ActiveBrains)
        {
            if (other == this) continue;
            var away = here - other.Here;
            float square = away.LengthSquared();
            // Whoever stands on the same spot gives no direction, and would lead to a division by
            // zero.
            if (square <= 1e-8f || square >= separationRadius * separationRadius) continue;
            float distance = MathF.Sqrt(square);
            // At half the radius a neighbour weighs 0.5, at its edge 0. The sum is normalized
            // later, so this sets the direction and not the strength.
            push += away / distance * (1 - distance / separationRadius);
        }
        return push.LengthSquared() > 1e-4f ? Vector2.Normalize(push) : Vector2.Zero;
    }

    /// <summary>
    /// If both cancel out, as (1, 0) and (-1, 0) do, the direction stays as it was.
    /// </summary>
    static Vector2 Blend(Vector2 direction, Vector2 push) =>
        push != Vector2.Zero && (direction + push).LengthSquared() > 1e-4f ? Vector2.Normalize(direction + push) : direction;

    /// <summary>
    /// A piece whose home has scale 2 gets 0.5 in a cell of scale 1, for its size and its speed.
    /// </summary>
    float CellScaleRatio => matchCellScale && homeEntityScale > 0 && CurrentCell is { } cell ? cell.entityScale / homeEntityScale : 1;

    /// <summary>A faster player meets faster pieces.</summary>
    float PlayerFactor => mode != MoveBrainMode.Wander && useMainPlayerAsTarget && EntityMovementUpdater.cellSpeed > 0
        && Entity.mainPlayer?.moveUpdater is { } legs
        ? (float)legs.moveDefaultSpeed / EntityMovementUpdater.cellSpeed : 1;

    float EffectiveSpeed => speed * PlayerFactor * CellScaleRatio * speedVariationMultiplier;

    void MeasureScale() => (authoredScale, homeEntityScale) = (MathF.Abs(Self.Scale.Y), CurrentCell?.entityScale ?? 1);

    void ApplyCellScale()
    {
        if (!matchCellScale) return;
        float size = authoredScale * CellScaleRatio;
        // X keeps its sign, because that holds the side it faces.
        Self.Scale = new(Self.Scale.X < 0 ? -size : size, size, Self.Scale.Z);
    }

    void FaceDirection(float dx)
    {
        if (!flipToFace || MathF.Abs(dx) < 0.01f) return;
        bool looksRight = dx > 0 != invertFacing;
        if (looksRight != Self.Scale.X >= 0) Self.Scale = Self.Scale with { X = -Self.Scale.X };
    }

    void SetMoving(bool on)
    {
        if (isMoving == on) return;
        isMoving = on;
        MoveBrainUtil.PlayIfExists(animator, on ? movingAnimationState : idleAnimationState);
    }
}
