using System.Numerics;
using Everglow.Engine.Graphics;
using Everglow.Engine.Physics;

namespace Everglow.World;

/// <summary>One layer of a background, and how far it moves with the camera, in percent.</summary>
[ForArchives]
public sealed class ParallaxLayer
{
    public float Speed;
    public SceneObject? Layer;
}

/// <summary>Moves the layers behind the ground with the camera, so that they look far away.</summary>
/// <remarks>The first one is the ground and does not move.</remarks>
[RunOrder(-70), ForArchives]
public sealed class BGParallax : Component
{
    public List<ParallaxLayer> levels = [];
    readonly List<Vector3> _initLayerPos = [];
    Vector3 lastScreenPosition;

    /// <summary>The layer on which entities walk.</summary>
    public SceneObject? Ground => levels.FirstOrDefault()?.Layer;

    protected override void OnCreated()
    {
        levels.RemoveAll(static level => !level.Layer.IsAlive());
        foreach (var level in levels) _initLayerPos.Add(level.Layer!.Transform.WorldPosition);
    }

    protected override void OnEnabled() => lastScreenPosition = Transform.WorldPosition;

    protected override void OnDisabled()
    {
        for (int i = 0; i < levels.Count; i++)
            if (levels[i].Layer.IsAlive()) levels[i].Layer!.Transform.WorldPosition = _initLayerPos[i];
    }

    protected override void OnLateUpdate()
    {
        if (Camera.Main?.Transform.WorldPosition is not { } now || Num.Near(now, lastScreenPosition)) return;
        var way = now - lastScreenPosition;
        lastScreenPosition = now;
        foreach (var level in levels)
            if (level.Layer.IsAlive() && level.Layer != Ground)
                level.Layer.Transform.WorldPosition += new Vector3(way.X, -way.Y, 0) * (level.Speed / 100);
    }

    /// <summary>The bounds of the camera, as large as the sprite of the ground.</summary>
    public BoxCollider? MakeBounds()
    {
        if (Ground?.GetBelow<SpriteRenderer>() is not { } picture) return null;
        var (area, holder) = (picture.Bounds, new SceneObject("ConfinerCollider", picture.Transform));
        var bounds = holder.Add<BoxCollider>();
        holder.Transform.WorldPosition = new(area.Center, -8);
        bounds.IsTrigger = true;
        bounds.Size = area.Size / Vector2.Abs(new(holder.Transform.WorldScale.X, holder.Transform.WorldScale.Y));
        return bounds;
    }
}
