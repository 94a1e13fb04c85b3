using System.Numerics;
using Everglow.Engine.Core;
using Everglow.Engine.Scene;

namespace Everglow.Engine.Physics;

/// <summary>An area that queries find and triggers react to. On a blocking layer it also stops bodies.</summary>
public abstract class Collider : Component
{
    readonly Shape shape = new();
    Matrix3x2 shapedAt;
    bool isShaped;
    int heardAt = -1;

    /// <summary>Whether bodies pass through it.</summary>
    public bool IsTrigger { get; set; }

    /// <summary>Its centre, relative to the object.</summary>
    public Vector2 Offset
    {
        get;
        set
        {
            field = value;
            Reshape();
        }
    }

    /// <summary>Its axis-aligned bounds in the world.</summary>
    public Rect Bounds => Shape.Bounds;
    public bool Contains(Vector2 world) => Shape.Contains(world);
    /// <summary>Its point nearest to the given one; the point itself if that is inside.</summary>
    public Vector2 Closest(Vector2 world) => Shape.Closest(world);

    private protected abstract void Build(Shape shape, in Matrix3x2 world);

    private protected void Reshape() => isShaped = false;

    protected internal override void OnFieldsRead() => Reshape();

    /// <summary>Its shape at the current position.</summary>
    internal Shape Shape
    {
        get
        {
            ref readonly var world = ref Transform.World;
            if (isShaped && world == shapedAt) return shape;
            (isShaped, shapedAt) = (true, world);
            Build(shape, world);
            ShapeVersion++;
            return shape;
        }
    }

    internal int ShapeVersion { get; private set; }
    /// <summary>The running body that it belongs to.</summary>
    internal RigidBody? Body;
    /// <summary>Whether a component on its object implements <see cref="ITrigger"/>.</summary>
    internal bool IsHeard
    {
        get
        {
            if (heardAt != Object.ComponentVersion) (heardAt, field) = (Object.ComponentVersion, Object.Get<ITrigger>() != null);
            return field;
        }
    }
    /// <summary>Its counterpart in the physics library.</summary>
    internal Solid? Solid;

    protected override void OnEnabled() => Colliders.Add(this);
    protected override void OnDisabled() => Colliders.Remove(this);
}
