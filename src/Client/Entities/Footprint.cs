using System.Numerics;
using Everglow.Engine.Graphics;
using Everglow.Engine.Physics;

namespace Everglow.Entities;

/// <summary>The mark at the feet of an entity: its position and width, and the area in which skills on the ground hit it.</summary>
public sealed class Footprint(Entity it)
{
    Transform? ring, borrowed;

    /// <summary>Raised when the entity stands on other feet, because it has taken a monster's shape or lost it.</summary>
    public Signal Changed { get; } = new();

    public Transform? Ring => borrowed.OrNull() ?? Own;
    Transform? Own => ring.OrNull() ?? (ring = Find(it.eGO.OrNull()));

    static Transform? Find(SceneObject? figure) => figure?.FindDeep("FootprintRing")?.Transform;

    /// <summary>Takes the mark of a monster's shape; null for its own.</summary>
    public void Borrow(SceneObject? shape)
    {
        borrowed = Find(shape);
        Changed.Raise();
    }

    /// <summary>The position of the feet, relative to the parent of all entities.</summary>
    public Vector3 LocalPosition
    {
        get
        {
            if ((Ring ?? it.eGO.OrNull()?.Transform) is not { } mark) return default;
            var at = mark.WorldPosition;
            return new(Landmarks.Entities.Transform.ToLocal(new(at.X, at.Y)), 0);
        }
    }

    /// <summary>The distance to other feet, across and upwards; 0 where they overlap.</summary>
    public Vector2 GapTo(Footprint other)
    {
        var between = Vector3.Abs(other.LocalPosition - LocalPosition);
        return Vector2.Max(default, new Vector2(between.X, between.Y) - new Vector2(Width + other.Width, Height + other.Height) / 2);
    }

    public float Width => Size(0);
    public float Height => Size(1);

    float Size(int side)
    {
        if (Ring is not { } mark || mark.Object.Get<SpriteRenderer>()?.Sprite is not { } sprite) return 0;
        float world = MathF.Abs(mark.WorldScale[side]) * sprite.Size[side] * MathF.Abs(it.eGO!.Transform.Scale[side]);
        float own = MathF.Abs(it.eGO.Transform.WorldScale.X);
        return own == 0 ? 0 : world / Entity.ScaleFactor / own;
    }

    /// <summary>Adds the collider by which hits and warnings on the ground find the entity, whatever its shape. A dead monster
    /// is not found.</summary>
    public void MakeTouchable()
    {
        if (Own?.Object is not { } mark) return;
        if (mark.Get<BoxCollider>() is not { } box)
        {
            box = mark.Add<BoxCollider>();
            if (mark.Get<SpriteRenderer>()?.Sprite is { } picture) box.Size = picture.Size;
        }
        box.IsTrigger = true;
        mark.Layer = it.TouchLayer;
    }
}
