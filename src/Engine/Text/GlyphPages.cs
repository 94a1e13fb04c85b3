/*
 * Turns glyph outlines into white pictures, packs them into a few textures and remembers where
 * each one lies. Get returns a known picture, or has Draw build the path, Paint rasterise it into
 * a shared bitmap and buffer, and Room find space on a page. When the usual pages are full, Room
 * may empty the page drawn longest ago and raise Version; rectangles fetched before that may then
 * show other glyphs. That choice relies on MarkDrawn being told which pages a frame used. Since
 * the buffers are shared, calls must not overlap.
 */
using Everglow.Engine.Core;
using Everglow.Engine.Graphics;
using Everglow.Engine.Scene;
using SkiaSharp;

namespace Everglow.Engine.Text;

/// <summary>Caches the images of glyphs on a few textures, one for each size.</summary>
static class GlyphPages
{
    /// <summary>
    /// Once four pages exist, a stale one is reused before another is added. Most cannot exceed 32,
    /// because each page has one bit in a uint mask.
    /// </summary>
    const int Usual = 4, Most = 32;
    public const int LargestPicture = 128;

    static readonly int[] Steps = [8, 10, 12, 14, 16, 18, 20, 24, 28, 32, 40, 48, 64, 96];
    static readonly Dictionary<ulong, GlyphPicture> Known = [];
    static readonly List<GlyphPage> Pages = [];
    static SKBitmap bitmap = new(new SKImageInfo(256, 256, SKColorType.Rgba8888, SKAlphaType.Premul));
    static byte[] pixels = new byte[256 * 256 * 4];

    /// <summary>Changes when cached images have been removed.</summary>
    public static int Version { get; private set; }
    /// <summary>The pages that have been used since somebody set it to 0.</summary>
    public static uint Drawn { get; set; }
    public static int PageCount => Pages.Count;

    public static void Forget()
    {
        Known.Clear();
        Pages.Clear();
        Version++;
    }

    /// <summary>The nearest cached size for texts that are being scaled.</summary>
    public static int StepFor(float pixels)
    {
        // The tolerance keeps a size just above a step on that step: 12.2 gives 12, but 12.3 gives
        // 14. Anything above the last step gets 96.
        foreach (int step in Steps)
            if (step >= pixels - 0.25f) return step;
        return Steps[^1];
    }

    public static void MarkDrawn(uint pages)
    {
        Drawn |= pages;
        int frame = Host.Current.Clock.Frame;
        // Bit i stands for Pages[i], so a mask of 5 marks pages 0 and 2. A bit beyond the list
        // would throw.
        for (int i = 0; pages != 0; i++, pages >>= 1)
            if ((pages & 1) != 0) Pages[i].LastDrawn = frame;
    }

    /// <summary>The image of a glyph. Size and outline are in quarters of a pixel, and so is the subpixel shift to the right.</summary>
    public static GlyphPicture Get(in TextGlyph glyph, int size, int shift, int edge, bool isSoft = false)
    {
        // Each value has its own bits: look 0-1, shift 2-3, edge 4-11, size 12-23, glyph 24-39,
        // font from 40. So shift must stay below 4, edge below 256 and size below 4096, or
        // different glyphs would share a key.
        ulong key = (ulong)(uint)glyph.Font.Number << 40 | (ulong)glyph.Id << 24 | (ulong)(uint)size << 12 | (ulong)(uint)edge << 4
            | (ulong)(uint)shift << 2 | (byte)glyph.Look;
        if (isSoft) key |= 1UL << 63;
        if (Known.TryGetValue(key, out var picture)) return picture;
        // Empty pictures are stored as well, so a glyph without an outline is not tried again.
        return Known[key] = Draw(glyph, size / 4f, shift / 4f, edge / 4f, isSoft);
    }

    static GlyphPicture Draw(in TextGlyph glyph, float size, float shift, float edge, bool isSoft)
    {
        using var path = glyph.Id == Font.Box ? BoxPath(glyph.Font.BoxWidth * size, size) : LetterPath(glyph, size);
        if (path == null || path.IsEmpty) return default;
        path.Transform(SKMatrix.CreateTranslation(shift, 0));
        var bounds = path.Bounds;
        // Leaves room for the outline and one more pixel for smoothed edges.
        bounds.Inflate(edge + 1, edge + 1);
        int left = (int)MathF.Floor(bounds.Left), top = (int)MathF.Floor(bounds.Top);
        int width = (int)MathF.Ceiling(bounds.Right) - left, height = (int)MathF.Ceiling(bounds.Bottom) - top;
        if (Math.Max(width, height) > GlyphPage.Side) return default;
        Paint(path, left, top, width, height, edge, isSoft);
        var page = Room(width, height, out var area);
        page.Texture.Write(area, pixels.AsSpan(0, width * height * 4));
        const float Side = GlyphPage.Side;
        // Skia counts y downwards, the result upwards from the baseline: with top -11 and height
        // 13 the picture starts at -2, two pixels below it.
        return new(page.Texture, new(area.X / Side, area.Y / Side, width / Side, height / Side),
            new(left, -top - height, width, height), page.Number);
    }

    static SKPath? LetterPath(in TextGlyph glyph, float size)
    {
        using var font = new SKFont(glyph.Font.Face, size);
        font.Hinting = SKFontHinting.Slight;
        font.Subpixel = true;
        font.Embolden = (glyph.Look & GlyphLook.Bold) != 0;
        // Since y is negative above the baseline, a negative skew leans to the right: a point 10
        // pixels up moves by 2.
        if ((glyph.Look & GlyphLook.Slanted) != 0) font.SkewX = -0.2f;
        return font.GetGlyphPath(glyph.Id);
    }

    static SKPath BoxPath(float width, float size)
    {
        // At size 48 the frame is 3 thick and stands 4 away from each side. The even-odd rule
        // leaves the inner rectangle empty.
        float line = Math.Max(1, size / 16), side = size / 12;
        var outer = new SKRect(side, -size * 0.7f, width - side, 0);
        using var builder = new SKPathBuilder { FillType = SKPathFillType.EvenOdd };
        builder.AddRect(outer);
        outer.Inflate(-line, -line);
        builder.AddRect(outer);
        return builder.Detach();
    }

    // The lowest row comes first in a texture, but the highest in the bitmap.
    static void Paint(SKPath path, int left, int top, int width, int height, float edge, bool isSoft)
    {
        // Grows once to the side of a page, which is enough because Draw turns larger glyphs away.
        if (width > bitmap.Width || height > bitmap.Height)
        {
            bitmap.Dispose();
            bitmap = new(new SKImageInfo(GlyphPage.Side, GlyphPage.Side, SKColorType.Rgba8888, SKAlphaType.Premul));
            pixels = new byte[GlyphPage.Side * GlyphPage.Side * 4];
        }
        using var canvas = new SKCanvas(bitmap);
        using var blur = isSoft ? SKMaskFilter.CreateBlur(SKBlurStyle.Normal, edge * 0.25f) : null;
        // Half of a stroke falls inside the letter, so a hard outline needs twice the edge. A soft
        // one is narrower because the blur spreads it further.
        using var paint = new SKPaint
        {
            IsAntialias = true,
            Color = SKColors.White,
            StrokeWidth = edge * (isSoft ? 1.1f : 2),
            StrokeJoin = SKStrokeJoin.Round,
        };
        paint.MaskFilter = blur;
        if (edge > 0) paint.Style = SKPaintStyle.StrokeAndFill;
        // The clip also limits Clear to the part in use; the rest may still hold older glyphs.
        canvas.ClipRect(new(0, 0, width, height));
        canvas.Clear();
        canvas.Translate(-left, -top);
        canvas.DrawPath(path, paint);
        canvas.Flush();
        var drawn = bitmap.GetPixelSpan();
        // Copies row by row, because bitmap rows can be wider than the picture while the texture
        // expects them packed.
        for (int row = 0; row < height; row++)
            drawn.Slice((height - 1 - row) * bitmap.RowBytes, width * 4).CopyTo(pixels.AsSpan(row * width * 4));
    }

    static GlyphPage Room(int width, int height, out RectInt area)
    {
        foreach (var page in Pages)
            if (page.TryPlace(width, height, out area)) return page;
        var next = Pages.Count >= Usual ? Unused() : null;
        if (next != null)
        {
            Version++;
            foreach (var (key, picture) in Known)
                if (picture.Page == next.Number) Known.Remove(key);
        }
        else
        {
            next = new(Pages.Count);
            Pages.Add(next);
        }
        next.Clear();
        // Counts as drawn now, so that the page is not taken again before MarkDrawn reports it.
        next.LastDrawn = Host.Current.Clock.Frame;
        next.TryPlace(width, height, out area);
        return next;
    }

    // A page that this frame or the last one has used is still needed.
    static GlyphPage? Unused()
    {
        var oldest = Pages[0];
        foreach (var page in Pages)
            if (page.LastDrawn < oldest.LastDrawn) oldest = page;
        // In frame 10 a page last drawn in frame 8 may go, one from frame 9 may not. At 32 pages
        // the oldest goes in any case.
        return oldest.LastDrawn < Host.Current.Clock.Frame - 1 || Pages.Count == Most ? oldest : null;
    }
}

/// <summary>The rectangle of a glyph on its page, and relative to the glyph's origin in pixels.</summary>
readonly record struct GlyphPicture(Texture? Texture, Rect Uv, Rect At, int Page);
