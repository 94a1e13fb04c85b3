using System.Numerics;
using Everglow.Engine.Resources;

namespace Everglow.Engine.Physics;

/// <summary>A rectangle with round ends along its longer side; a circle if both sides are equal.</summary>
[ForArchives]
public sealed class CapsuleCollider : Collider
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

    private protected override void Build(Shape shape, in Matrix3x2 world)
    {
        var x = new Vector2(world.M11, world.M12);
        var y = new Vector2(world.M21, world.M22);
        float width = Math.Abs(Size.X) * x.Length(), height = Math.Abs(Size.Y) * y.Length();
        var longer = width >= height ? x : y;
        var half = longer == Vector2.Zero ? Vector2.Zero : Vector2.Normalize(longer) * (Math.Abs(width - height) / 2);
        var center = Vector2.Transform(Offset, world);
        shape.SetSize(2, 1);
        (shape.Points[0], shape.Points[1], shape.Ends[0]) = (center - half, center + half, 2);
        shape.Radius = Math.Min(width, height) / 2;
        shape.Measure();
    }
}
