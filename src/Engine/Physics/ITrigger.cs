namespace Everglow.Engine.Physics;

/// <summary>A component that hears which colliders touch those of its object, when one side is a trigger and one belongs to a body.</summary>
public interface ITrigger
{
    void Enter(Collider other);
    /// <summary>Comes in each fixed step after the one of entry.</summary>
    void Stay(Collider other);
    /// <summary>Comes when they part, but never because one was switched off or destroyed.</summary>
    void Exit(Collider other);
}
