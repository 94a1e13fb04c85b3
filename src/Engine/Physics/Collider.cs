using System.Numerics;
using Everglow.Engine.Core;
using Everglow.Engine.Scene;

namespace Everglow.Engine.Physics;

/// <summary>An area of the world that queries find, that triggers, and that stops bodies when it lies on a blocking layer.</summary>
public abstract class Collider : Component
{
    readonly Shape shape = new();
    Matrix3x2 shapedAt;
    bool isShaped;

    /// <summary>Whether bodies pass through it.</summary>
    public bool IsTrigger { get; set; }

    /// <summary>Its middle, from the object's origin.</summary>
    public Vector2 Offset
    {
        get;
        set
        {
            field = value;
            Reshape();
        }
    }

    /// <summary>The upright rectangle around it in the world.</summary>
    public Rect Bounds => Shape.Bounds;
    public bool Contains(Vector2 world) => Shape.Contains(world);
    /// <summary>Its point nearest to another; the point itself when that lies inside.</summary>
    public Vector2 Closest(Vector2 world) => Shape.Closest(world);

    private protected abstract void Build(Shape shape, in Matrix3x2 world);

    private protected void Reshape() => isShaped = false;

    protected internal override void OnFieldsRead() => Reshape();

    /// <summary>Its form at its present place.</summary>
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
    /// <summary>Whether a component beside it hears triggers.</summary>
    internal bool IsHeard;
    /// <summary>What stands for it among the solid things.</summary>
    internal Solid? Solid;

    protected override void OnEnabled() => Colliders.Add(this);
    protected override void OnDisabled() => Colliders.Remove(this);
}
