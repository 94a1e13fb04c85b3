using System.Numerics;

namespace Everglow.Engine.Physics;

/// <summary>An object in the world that can be dragged.</summary>
/// <remarks>The game's dispatcher finds a collider on or below it, and calls it until the pointer lets go or the object is gone.</remarks>
public interface IWorldDrag
{
    /// <summary>Whether it can be dragged now; else the pointer takes what is behind it.</summary>
    bool IsDraggable { get; }
    void OnWorldDragBegin(Vector2 world);
    void OnWorldDrag(Vector2 world);
}
