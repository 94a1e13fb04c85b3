using Everglow.Engine.Physics;

namespace Everglow.World;

/// <summary>A wall, the size of its collider.</summary>
[ForArchives]
public sealed class MapBlocker : Component
{
    protected override void OnEnabled()
    {
        Object.Layer = Layers.Find("Blocker");
        if (Object.Get<Collider>() is { } wall) wall.IsTrigger = false;
    }
}
