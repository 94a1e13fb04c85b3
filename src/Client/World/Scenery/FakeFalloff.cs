using System.Numerics;

namespace Everglow.World;

/// <summary>How soft shapes and lights fade.</summary>
/// <remarks>Templates count from 0 0 in the upper left to 1 1; the shape itself reaches from -1 to 1, y pointing up.</remarks>
public static class FakeFalloff
{
    /// <summary>The point from which it fades, never outside of the shape.</summary>
    public static Vector2 ToOrigin(Vector2 authored) => Vector2.Clamp(ToShapeSpace(authored), -Vector2.One, Vector2.One);

    public static Vector2 ToShapeSpace(Vector2 authored) => new(2 * authored.X - 1, 1 - 2 * authored.Y);

    /// <summary>How far the edge of the ellipse is from a point in it.</summary>
    /// <param name="direction">Has the length 1.</param>
    public static float DistanceToEllipseEdge(Vector2 origin, Vector2 direction)
    {
        float along = Vector2.Dot(origin, direction);
        return MathF.Sqrt(MathF.Max(along * along - (origin.LengthSquared() - 1), 0)) - along;
    }
}
