namespace Everglow.Engine.Physics;

/// <summary>A component that is told when other colliders touch those of its object.</summary>
/// <remarks>One of the two must be a trigger, and one must belong to a body.</remarks>
public interface ITrigger
{
    void Enter(Collider other);
    /// <summary>Called in each fixed step after the one of entry.</summary>
    void Stay(Collider other);
    /// <summary>Called when the colliders separate, but not when one is disabled or destroyed.</summary>
    void Exit(Collider other);
}
