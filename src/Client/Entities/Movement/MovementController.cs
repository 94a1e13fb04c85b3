using System.Numerics;

namespace Everglow.Entities;

/// <summary>The direction in which a player wants to go.</summary>
public abstract class MovementController : Component
{
    /// <summary>The direction, one unit long, and the one before it.</summary>
    [CodeOnly] public Vector2 Direction, PrevDirection;

    public bool IsMoving => Direction != default;

    public virtual void Stop() => (PrevDirection, Direction) = (Direction, default);
}
