using Everglow.Engine.Core;
using Everglow.Engine.Graphics;

namespace Everglow.Engine.Text;

/// <summary>One texture with images of glyphs, filled row by row.</summary>
sealed class GlyphPage(int number)
{
    public const int Side = 1024;
    const int WhiteSide = 4;

    int x = WhiteSide, y, row = WhiteSide;

    public int Number { get; } = number;
    public Texture Texture { get; } = new(Side, Side) { IsWhite = true };
    /// <summary>The last frame that drew glyphs from it.</summary>
    public int LastDrawn { get; set; }
    /// <summary>A white spot, for underlines and other lines.</summary>
    public static Rect White { get; } = new(1.5f / Side, 1.5f / Side, 1f / Side, 1f / Side);

    public void Clear()
    {
        (x, y, row) = (WhiteSide, 0, WhiteSide);
        Span<byte> white = stackalloc byte[WhiteSide * WhiteSide * 4];
        white.Fill(255);
        Texture.Write(new(0, 0, WhiteSide, WhiteSide), white);
    }

    public bool TryPlace(int width, int height, out RectInt area)
    {
        if (x + width > Side) (x, y, row) = (0, y + row, 0);
        area = new(x, y, width, height);
        if (y + height > Side) return false;
        x += width;
        row = Math.Max(row, height);
        return true;
    }
}
