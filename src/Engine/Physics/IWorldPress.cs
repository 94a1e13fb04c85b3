using System.Numerics;

namespace Everglow.Engine.Physics;

/// <summary>An object in the world that can be clicked.</summary>
/// <remarks>The game's dispatcher finds its collider with <see cref="Colliders.At"/> and calls it.</remarks>
public interface IWorldPress
{
    void OnWorldPress(Vector2 world);
}
