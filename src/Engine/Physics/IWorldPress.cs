using System.Numerics;

namespace Everglow.Engine.Physics;

/// <summary>Something in the world that can be pressed. The game's one dispatcher finds its collider with <see cref="Colliders.At"/> and calls it.</summary>
public interface IWorldPress
{
    void OnWorldPress(Vector2 world);
}
