using System.Numerics;
using Everglow.Engine.Core;

namespace Everglow.Engine.Graphics;

/// <summary>Draws sprites into rectangles of another size.</summary>
static class SpriteShapes
{
    const int MostTiles = 10000;

    /// <summary>Keeps the borders and stretches the rest. Borders shrink together where the rectangle is too small for them.</summary>
    public static void Sliced(Painter painter, in Matrix3x2 place, Rect area, Sprite sprite, Texture texture, uint color,
        float unitsPerPixel)
    {
        var border = sprite.Border;
        var uv = sprite.Uv;
        float shareX = uv.Width / sprite.Area.Width, shareY = uv.Height / sprite.Area.Height;
        Span<float> x = stackalloc float[4], y = stackalloc float[4], u = stackalloc float[4], v = stackalloc float[4];
        Cut(x, area.X, area.Width, border.X * unitsPerPixel, border.Z * unitsPerPixel);
        Cut(y, area.Y, area.Height, border.W * unitsPerPixel, border.Y * unitsPerPixel);
        (u[0], u[1], u[2], u[3]) = (uv.X, uv.X + border.X * shareX, uv.X + uv.Width - border.Z * shareX, uv.X + uv.Width);
        (v[0], v[1], v[2], v[3]) = (uv.Y, uv.Y + border.W * shareY, uv.Y + uv.Height - border.Y * shareY, uv.Y + uv.Height);
        for (int row = 0; row < 3; row++)
            for (int column = 0; column < 3; column++)
            {
                if (x[column] == x[column + 1] || y[row] == y[row + 1]) continue;
                painter.Quad(place, new(x[column], y[row], x[column + 1] - x[column], y[row + 1] - y[row]), texture,
                    new(u[column], v[row], u[column + 1] - u[column], v[row + 1] - v[row]), color);
            }
    }

    static void Cut(Span<float> into, float start, float length, float first, float last)
    {
        float all = first + last, room = MathF.Abs(length), sign = MathF.Sign(length);
        if (all > room) (first, last) = (first * room / all, last * room / all);
        (into[0], into[1], into[2], into[3]) = (start, start + first * sign, start + length - last * sign, start + length);
        if (all >= room) into[2] = into[1];
    }

    /// <summary>Deforms a sprite between pairs of points, its left and its right edge from the top down.</summary>
    public static void Between(Painter painter, in Matrix3x2 place, ReadOnlySpan<Vector2> edges, Sprite sprite, Texture texture, uint color)
    {
        const int Columns = 2;
        var uv = sprite.Uv;
        int rows = edges.Length / 2 - 1;
        Span<Vertex> corners = stackalloc Vertex[4];
        for (int row = 0; row < rows; row++)
            for (int column = 0; column < Columns; column++)
            {
                corners[0] = Corner(edges, row, column);
                corners[1] = Corner(edges, row, column + 1);
                corners[2] = Corner(edges, row + 1, column + 1);
                corners[3] = Corner(edges, row + 1, column);
                painter.Quads(place, corners, texture);
            }

        Vertex Corner(ReadOnlySpan<Vector2> edges, int row, int column)
        {
            float share = (float)column / Columns;
            var at = Vector2.Lerp(edges[row * 2], edges[row * 2 + 1], share);
            return new(at.X, at.Y, uv.X + uv.Width * share, uv.Y + uv.Height * (1 - (float)row / rows), color);
        }
    }

    /// <summary>Repeats the sprite from the lower left; the last ones are cut off.</summary>
    public static void Tiled(Painter painter, in Matrix3x2 place, Rect area, Sprite sprite, Texture texture, uint color,
        float unitsPerPixel)
    {
        var tile = new Vector2(sprite.Area.Width, sprite.Area.Height) * unitsPerPixel;
        float wide = MathF.Abs(area.Width), tall = MathF.Abs(area.Height);
        if (tile.X <= 0 || tile.Y <= 0 || MathF.Ceiling(wide / tile.X) * MathF.Ceiling(tall / tile.Y) > MostTiles
            || Overdraw.IsFull(painter)) return;
        int signX = MathF.Sign(area.Width), signY = MathF.Sign(area.Height);
        var uv = sprite.Uv;
        for (float y = 0; y < tall - 0.0001f; y += tile.Y)
            for (float x = 0; x < wide - 0.0001f; x += tile.X)
            {
                float width = MathF.Min(tile.X, wide - x), height = MathF.Min(tile.Y, tall - y);
                painter.Quad(place, new(area.X + x * signX, area.Y + y * signY, width * signX, height * signY), texture,
                    new(uv.X, uv.Y, uv.Width * width / tile.X, uv.Height * height / tile.Y), color);
            }
    }
}
