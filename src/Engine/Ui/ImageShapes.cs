using System.Numerics;
using Everglow.Engine.Core;
using Everglow.Engine.Graphics;

namespace Everglow.Engine.Ui;

/// <summary>Draws the sliced, tiled and filled modes of an image.</summary>
static class ImageShapes
{
    /// <summary>
    /// Draws nine parts: corners keep their size, edges stretch or repeat along their side, the centre in both directions.
    /// </summary>
    public static void Sliced(Painter painter, in Matrix3x2 world, Rect area, Texture texture, Rect uv, Sprite sprite, Vector4 border,
        bool fillCenter, bool tiles, float unit, Color color)
    {
        // Borders shrink together when the rectangle is too small for them.
        float across = MathF.Min(1, area.Width / MathF.Max(border.X + border.Z, 1e-6f)), up = MathF.Min(1,
            area.Height / MathF.Max(border.Y + border.W, 1e-6f));
        Span<float> xs = [area.X, area.X + border.X * across, area.X + area.Width - border.Z * across, area.X + area.Width];
        Span<float> ys = [area.Y, area.Y + border.W * up, area.Y + area.Height - border.Y * up, area.Y + area.Height];
        var pixel = new Vector2(uv.Width / sprite.Area.Width, uv.Height / sprite.Area.Height);
        Span<float> us = [uv.X, uv.X + sprite.Border.X * pixel.X, uv.X + uv.Width - sprite.Border.Z * pixel.X, uv.X + uv.Width];
        Span<float> vs = [uv.Y, uv.Y + sprite.Border.W * pixel.Y, uv.Y + uv.Height - sprite.Border.Y * pixel.Y, uv.Y + uv.Height];
        for (int row = 0; row < 3; row++)
            for (int column = 0; column < 3; column++)
            {
                if (row == 1 && column == 1 && !fillCenter) continue;
                var at = new Rect(xs[column], ys[row], xs[column + 1] - xs[column], ys[row + 1] - ys[row]);
                var from = new Rect(us[column], vs[row], us[column + 1] - us[column], vs[row + 1] - vs[row]);
                if (at.Width <= 0 || at.Height <= 0) continue;
                if (tiles)
                    Tile(painter, world, at, texture, from, from.Width / pixel.X * unit, from.Height / pixel.Y * unit, column == 1,
                        row == 1, color);
                else painter.Quad(world, at, texture, from, color);
            }
    }

    static void Tile(Painter painter, in Matrix3x2 world, Rect at, Texture texture, Rect from, float width, float height, bool across,
        bool up, Color color)
    {
        if (!across || width <= 0) width = at.Width;
        if (!up || height <= 0) height = at.Height;
        // Very small tiles on a large area would cost time without being visible.
        width = MathF.Max(width, at.Width / 256);
        height = MathF.Max(height, at.Height / 256);
        for (float y = 0; y < at.Height - 1e-4f; y += height)
            for (float x = 0; x < at.Width - 1e-4f; x += width)
            {
                float w = MathF.Min(width, at.Width - x), h = MathF.Min(height, at.Height - y);
                painter.Quad(world, new(at.X + x, at.Y + y, w, h), texture,
                    new(from.X, from.Y, from.Width * w / width, from.Height * h / height), color);
            }
    }

    public static void Filled(Painter painter, in Matrix3x2 world, Rect area, Texture texture, Rect uv, FillFrom from, bool clockwise,
        float amount, Color color)
    {
        amount = Num.Clamp01(amount);
        if (amount <= 0) return;
        if (from < FillFrom.RadialTop)
        {
            var part = from switch
            {
                FillFrom.Left => new Rect(0, 0, amount, 1),
                FillFrom.Right => new Rect(1 - amount, 0, amount, 1),
                FillFrom.Bottom => new Rect(0, 0, 1, amount),
                _ => new Rect(0, 1 - amount, 1, amount),
            };
            painter.Quad(world, Inside(area, part), texture, Inside(uv, part), color);
            return;
        }
        // A triangle fan from the centre, with a vertex at each corner of the square.
        Span<Vertex> corners = stackalloc Vertex[7];
        Span<ushort> triangles = stackalloc ushort[15];
        uint packed = color.Packed;
        float start = from switch { FillFrom.RadialTop => 0.25f, FillFrom.RadialRight => 0, FillFrom.RadialBottom => 0.75f, _ => 0.5f };
        float step = clockwise ? -1 : 1;
        corners[0] = Corner(area, uv, new(0.5f), packed);
        int count = 1;
        corners[count++] = Corner(area, uv, Edge(start), packed);
        for (float turned = 0.125f; turned < amount; turned += 0.25f)
            corners[count++] = Corner(area, uv, Edge(start + step * turned), packed);
        corners[count++] = Corner(area, uv, Edge(start + step * amount), packed);
        int used = 0;
        for (int i = 1; i < count - 1; i++) (triangles[used++], triangles[used++], triangles[used++]) = (0, (ushort)i, (ushort)(i + 1));
        painter.Mesh(world, corners[..count], triangles[..used], texture);
    }

    static Rect Inside(Rect all, Rect part) =>
        new(all.X + all.Width * part.X, all.Y + all.Height * part.Y, all.Width * part.Width, all.Height * part.Height);

    static Vertex Corner(Rect area, Rect uv, Vector2 at, uint color) =>
        new(area.X + area.Width * at.X, area.Y + area.Height * at.Y, uv.X + uv.Width * at.X, uv.Y + uv.Height * at.Y, color);

    /// <summary>The point on the edge of a square in a direction, given in full turns from the right.</summary>
    static Vector2 Edge(float turns)
    {
        var (sin, cos) = MathF.SinCos(turns * MathF.Tau);
        return new Vector2(0.5f) + new Vector2(cos, sin) * (0.5f / MathF.Max(MathF.Abs(cos), MathF.Abs(sin)));
    }
}
