using System.Numerics;

namespace Everglow.World;

/// <summary>How soft lights and shapes fade.</summary>
/// <remarks>Templates count from 0 0 in the upper left to 1 1; a shape from -1 to 1, with y pointing up.</remarks>
public static class FakeFalloff
{
    public static Vector2 ToShapeSpace(Vector2 authored) => new(2 * authored.X - 1, 1 - 2 * authored.Y);

    /// <summary>The point from which something fades; it never lies outside.</summary>
    public static Vector2 ToOrigin(Vector2 authored) => Vector2.Clamp(ToShapeSpace(authored), -Vector2.One, Vector2.One);

    public static float DistanceToEllipseEdge(Vector2 origin, Vector2 way)
    {
        float along = Vector2.Dot(origin, way);
        return MathF.Sqrt(MathF.Max(along * along - (origin.LengthSquared() - 1), 0)) - along;
    }
}
