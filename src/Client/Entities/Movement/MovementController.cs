using System.Numerics;

namespace Everglow.Entities;

/// <summary>The direction in which a player wants to go.</summary>
public abstract class MovementController : Component
{
    /// <summary>The direction, one unit long; zero while the player stands.</summary>
    [CodeOnly]
    public Vector2 Direction
    {
        get;
        set
        {
            field = value;
            if (value != default) PrevDirection = value;
        }
    }

    /// <summary>The last direction that was not zero. Dashes of a standing player use it.</summary>
    [CodeOnly] public Vector2 PrevDirection;

    public bool IsMoving => Direction != default;
    /// <summary>Whether this client's player walks.</summary>
    public static bool IsPlayerMoving => Entity.mainPlayer?.eGO.OrNull()?.Get<MovementController>() is { IsMoving: true };
    /// <summary>Whether another player still has to run to where the server has him.</summary>
    public virtual bool IsArriving => false;

    public virtual void Stop() => Direction = default;
    /// <summary>Ends a walk, but not the correction of a position.</summary>
    public virtual void Halt() => Stop();
}
