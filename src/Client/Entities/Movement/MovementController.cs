using System.Numerics;

namespace Everglow.Entities.Movement;

/// <summary>Where a player wants to go.</summary>
public class MovementController : Component
{
    [CodeOnly] public Vector2 Direction, PrevDirection;

    public virtual void Stop() => (PrevDirection, Direction) = (Direction, default);
}
