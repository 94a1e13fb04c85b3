/*
 * Turns circles, boxes and colliders into straight lines, which all reach Debug.Line through Line.
 * Arc walks along a circle with the unit vectors from Point, and serves both whole circles and the
 * round ends of capsules. Angles are in radians, except for the turn of Box, which is in degrees.
 */
using System.Numerics;
using Everglow.Engine.Graphics;
using Everglow.Engine.Physics;

namespace Everglow.Staff;

/// <summary>Draws the outlines of areas in the world, for one frame.</summary>
static class Sketch
{
    const int Corners = 32;
    const float Width = 2;

    public static void Line(Vector2 from, Vector2 to, Color color) => Debug.Line(from, to, color, width: Width);

    public static void Circle(Vector2 center, float radius, Color color) => Arc(center, radius, 0, Corners, color);

    /// <summary>
    /// Each step is a 32nd of a full turn, whatever corners is, so 32 steps close a circle and 16
    /// make a half.
    /// </summary>
    static void Arc(Vector2 center, float radius, float from, int corners, Color color)
    {
        var last = center + Point(from) * radius;
        for (int i = 1; i <= corners; i++)
        {
            var next = center + Point(from + i * MathF.Tau / Corners) * radius;
            Line(last, next, color);
            last = next;
        }
    }

    static Vector2 Point(float turn) => new(MathF.Cos(turn), MathF.Sin(turn));

    public static void Box(Vector2 center, Vector2 size, float turn, Color color)
    {
        var x = Point(turn * Num.Radians) * size.X / 2;
        var y = Point(turn * Num.Radians + MathF.PI / 2) * size.Y / 2;
        Span<Vector2> corners = [center - x - y, center + x - y, center + x + y, center - x + y];
        for (int i = 0; i < corners.Length; i++) Line(corners[i], corners[(i + 1) % corners.Length], color);
    }

    public static void Collider(Collider it, Color color)
    {
        var shape = it.Shape;
        if (shape.Radius > 0)
        {
            // A capsule: two half circles and the lines between them.
            var (a, b) = (shape.Points[0], shape.Points[1]);
            // Two equal points make a plain circle, for which any direction will do.
            float turn = a == b ? 0 : MathF.Atan2(b.Y - a.Y, b.X - a.X);
            var side = Point(turn + MathF.PI / 2) * shape.Radius;
            // The half circle at b bulges away from a. If b lies to the right of a, it runs from
            // -90 to 90 degrees, and the one at a covers the other half.
            Arc(b, shape.Radius, turn - MathF.PI / 2, Corners / 2, color);
            Arc(a, shape.Radius, turn + MathF.PI / 2, Corners / 2, color);
            Line(a + side, b + side, color);
            Line(a - side, b - side, color);
            return;
        }
        // Ends holds the index after the last point of each outline: 4 and 7 mean points 0 to 3
        // and 4 to 6. Starting before at the last point closes each outline.
        for (int line = 0, first = 0; line < shape.Ends.Length; first = shape.Ends[line++])
            for (int i = first, before = shape.Ends[line] - 1; i < shape.Ends[line]; before = i++)
                Line(shape.Points[before], shape.Points[i], color);
    }
}
