/*
 * Describes rectangles by their lower left corner and size, and combines them by going through
 * their corners and back with FromCorners.
 */
using System.Numerics;

namespace Everglow.Engine.Core;

/// <summary>An upright rectangle; y grows upwards.</summary>
public record struct Rect(float X, float Y, float Width, float Height)
{
    public static Rect FromCorners(Vector2 min, Vector2 max) => new(min.X, min.Y, max.X - min.X, max.Y - min.Y);

    public readonly Vector2 Min => new(X, Y);
    public readonly Vector2 Max => new(X + Width, Y + Height);
    public readonly Vector2 Size => new(Width, Height);
    public readonly Vector2 Center => new(X + Width / 2, Y + Height / 2);

    /// <summary>
    /// The left and lower edges belong to it, the right and upper ones do not, so a point on the
    /// border between two neighbours is in just one.
    /// </summary>
    public readonly bool Contains(Vector2 point) => point.X >= X && point.Y >= Y && point.X < X + Width && point.Y < Y + Height;
    public readonly bool Overlaps(Rect other) =>
        X < other.X + other.Width && other.X < X + Width && Y < other.Y + other.Height && other.Y < Y + Height;
    public readonly Rect Including(Rect other) => FromCorners(Vector2.Min(Min, other.Min), Vector2.Max(Max, other.Max));

    /// <summary>The intersection; empty where they do not overlap.</summary>
    public readonly Rect Within(Rect other)
    {
        // Keeping max at or above min prevents negative sizes: (0, 0, 2, 2) within (5, 0, 1, 1)
        // gives (5, 0, 0, 1).
        var min = Vector2.Max(Min, other.Min);
        return FromCorners(min, Vector2.Max(min, Vector2.Min(Max, other.Max)));
    }
}

/// <summary>A rectangle of whole pixels.</summary>
public record struct RectInt(int X, int Y, int Width, int Height);
