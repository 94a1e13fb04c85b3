using System.Numerics;
using Everglow.Engine.Resources;

namespace Everglow.Engine.Physics;

/// <summary>A rectangle that rotates with its object.</summary>
[ForArchives]
public sealed class BoxCollider : Collider
{
    public Vector2 Size
    {
        get;
        set
        {
            field = value;
            Reshape();
        }
    } = Vector2.One;

    private protected override void Build(Shape shape, in Matrix3x2 world) => shape.SetBox(world, Offset, Size);
}
