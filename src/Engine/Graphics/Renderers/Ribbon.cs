using System.Numerics;
using Everglow.Engine.Core;

namespace Everglow.Engine.Graphics;

/// <summary>Draws a strip of quads along points, with joined corners.</summary>
static class Ribbon
{
    /// <summary>The widths and colours of a strip along its length.</summary>
    public readonly ref struct Look(float width, Curve? widths, List<Color> colors, Color tint, Texture texture, float tile)
    {
        public readonly float Width = width, Tile = tile;
        public readonly Curve? Widths = widths;
        public readonly List<Color> Colors = colors;
        public readonly Color Tint = tint;
        public readonly Texture Texture = texture;

        public float HalfAt(float share) => Width * (Widths?.At(share) ?? 1) / 2;
        public uint ColorAt(float share) => (Tints.At(Colors, share) * Tint).Packed;
    }

    public static void Draw(Painter painter, in Matrix3x2 place, ReadOnlySpan<Vector2> points, bool isClosed, in Look look)
    {
        int count = points.Length, spans = isClosed ? count : count - 1;
        if (count < 2) return;
        float whole = 0;
        for (int i = 0; i < spans; i++) whole += Vector2.Distance(points[i], points[(i + 1) % count]);
        if (whole <= 0) return;
        Span<Vertex> corners = stackalloc Vertex[4];
        float way = 0, u = 0;
        uint color = look.ColorAt(0);
        var side = Joint(points, 0, isClosed, out _, out _) * look.HalfAt(0);
        for (int i = 0; i < spans && !Overdraw.IsFull(painter); i++)
        {
            int next = (i + 1) % count;
            Vector2 from = points[i], to = points[next];
            way += Vector2.Distance(from, to);
            float share = way / whole, half = look.HalfAt(share), nextU = look.Tile > 0 ? way / look.Tile : share;
            uint nextColor = look.ColorAt(share);
            var joint = Joint(points, next, isClosed, out var before, out var after);
            bool isSharp = joint == default;
            var nextSide = (isSharp ? before : joint) * half;
            corners[0] = new(from.X - side.X, from.Y - side.Y, u, 0, color);
            corners[1] = new(to.X - nextSide.X, to.Y - nextSide.Y, nextU, 0, nextColor);
            corners[2] = new(to.X + nextSide.X, to.Y + nextSide.Y, nextU, 1, nextColor);
            corners[3] = new(from.X + side.X, from.Y + side.Y, u, 1, color);
            painter.Quads(place, corners, look.Texture);
            (side, color, u) = (isSharp ? after * half : nextSide, nextColor, nextU);
            if (!isSharp || (!isClosed && i == spans - 1)) continue;
            // The gap on the outside of a sharp corner.
            float outside = before.X * after.Y - before.Y * after.X > 0 ? -half : half;
            corners[0] = corners[1] = new(to.X, to.Y, nextU, 0.5f, nextColor);
            corners[2] = new(to.X + before.X * outside, to.Y + before.Y * outside, nextU, 1, nextColor);
            corners[3] = new(to.X + after.X * outside, to.Y + after.Y * outside, nextU, 1, nextColor);
            painter.Quads(place, corners, look.Texture);
        }
    }

    /// <summary>The offset from a corner to the left edge for a half width of 1; zero where the corner is too sharp for one.</summary>
    static Vector2 Joint(ReadOnlySpan<Vector2> points, int at, bool isClosed, out Vector2 before, out Vector2 after)
    {
        int count = points.Length;
        var here = points[at];
        before = Side(at > 0 ? points[at - 1] : isClosed ? points[count - 1] : here, here);
        after = Side(here, at < count - 1 ? points[at + 1] : isClosed ? points[0] : here);
        if (before == default) before = after;
        if (after == default) after = before;
        var middle = before + after;
        float reach = Vector2.Dot(middle, before);
        return reach < 0.6f ? default : middle / reach;
    }

    static Vector2 Side(Vector2 from, Vector2 to)
    {
        var way = to - from;
        float length = way.Length();
        return length < 1e-6f ? default : new Vector2(-way.Y, way.X) / length;
    }

    public static Rect Cover(ReadOnlySpan<Vector2> points, float margin)
    {
        if (points.Length == 0) return default;
        Vector2 min = points[0], max = points[0];
        foreach (var point in points) (min, max) = (Vector2.Min(min, point), Vector2.Max(max, point));
        return Rect.FromCorners(min - new Vector2(margin), max + new Vector2(margin));
    }
}
