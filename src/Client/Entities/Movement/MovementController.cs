using System.Numerics;

namespace Everglow.Entities;

/// <summary>Where a player wants to go.</summary>
public abstract class MovementController : Component
{
    /// <summary>The way to go, one unit long, and the one that was left last.</summary>
    [CodeOnly] public Vector2 Direction, PrevDirection;

    public bool IsMoving => Direction != default;

    public virtual void Stop() => (PrevDirection, Direction) = (Direction, default);
}
