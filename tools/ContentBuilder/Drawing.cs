using System.Text.RegularExpressions;
using System.Xml;
using SkiaSharp;
using Svg.Skia;

namespace Everglow.ContentBuilder;

/// <summary>An SVG file rendered to pixels.</summary>
/// <remarks>Attributes of its root element set further properties: data-slice, data-pivot (both in its own units) and data-ppu.</remarks>
public sealed partial class Drawing
{
    const string MaskEnding = ".mask";

    public string Name { get; }
    public string File { get; }
    public int Width { get; }
    public int Height { get; }
    /// <summary>From the upper left corner, in pixels; null for the centre.</summary>
    public float[]? Pivot { get; }
    /// <summary>Left, top, right, bottom in pixels; null if the image is not sliced.</summary>
    public int[]? Border { get; }
    public float PixelsPerUnit { get; }
    /// <summary>"chest.mask.svg" defines which colour of a figure each area of "chest.svg" takes.</summary>
    public bool IsMask => Name.EndsWith(MaskEnding, StringComparison.Ordinal);
    public string? Mask { get; }
    /// <summary>Premultiplied RGBA, the upper row first.</summary>
    public uint[] Pixels { get; }

    public Drawing(DrawingSource source, float scale, ThemeColours? theme = null)
    {
        (string name, string file, string[] colours) = source;
        (Name, File) = (name, file);
        string text = Collage.Read(file);
        if (theme != null) text = theme.Fill(text, file);
        // All in one step, so that a colour that was just inserted is not replaced again.
        if (colours.Length > 0)
            text = ColourPattern().Replace(text,
                colour => Array.IndexOf(colours, colour.Value.ToLowerInvariant()) is var at && at >= 0 && at % 2 == 0 ? colours[at + 1]
                    : colour.Value);
        var size = SizePattern().Match(text);
        if (!size.Success) throw new ContentException(file, "the drawing needs a width and a height");
        Width = Scaled(size.Groups[1].Value);
        Height = Scaled(size.Groups[2].Value);
        Border = Numbers("data-slice", 4)?.Select(n => (int)MathF.Ceiling(n * scale)).ToArray();
        Pivot = Numbers("data-pivot", 2)?.Select(n => n * scale).ToArray();
        PixelsPerUnit = (Numbers("data-ppu", 1)?[0] ?? 100) * scale;

        if (!IsMask && System.IO.File.Exists(Path.ChangeExtension(file, MaskEnding + ".svg"))) Mask = name + MaskEnding;

        Pixels = new uint[Width * Height];
        using var svg = new SKSvg();
        SKPicture? picture;
        try { picture = svg.FromSvg(text); }
        catch (XmlException e) { throw new ContentException($"{file}({e.LineNumber})", e.Message); }
        if (picture == null) throw new ContentException(file, "this is no drawing");
        unsafe
        {
            fixed (uint* at = Pixels)
            {
                using var surface = SKSurface.Create(Info(Width, Height), (nint)at, Width * 4);
                surface.Canvas.Scale(scale);
                surface.Canvas.DrawPicture(picture);
            }
        }
        // The antialiased edge of an image extends slightly beyond its mask, and must be coloured too.
        if (IsMask) for (int i = 0; i < 2; i++) Widen();

        int Scaled(string number) => (int)MathF.Ceiling(float.Parse(number) * scale);

        float[]? Numbers(string attribute, int count)
        {
            var found = Regex.Match(text, $"<svg[^>]*? {attribute}=\"([-\\d. ]+)\"");
            if (!found.Success) return null;
            float[] numbers = [.. found.Groups[1].Value.Split(' ', StringSplitOptions.RemoveEmptyEntries).Select(n => float.Parse(n))];
            return numbers.Length == count ? numbers : throw new ContentException(file, $"{attribute} needs {count} numbers");
        }
    }

    void Widen()
    {
        uint[] old = [.. Pixels];
        for (int y = 0; y < Height; y++)
            for (int x = 0; x < Width; x++)
            {
                int at = y * Width + x;
                if (IsSeen(at)) continue;
                if (x > 0 && IsSeen(at - 1)) Pixels[at] = old[at - 1];
                else if (x < Width - 1 && IsSeen(at + 1)) Pixels[at] = old[at + 1];
                else if (y > 0 && IsSeen(at - Width)) Pixels[at] = old[at - Width];
                else if (y < Height - 1 && IsSeen(at + Width)) Pixels[at] = old[at + Width];
            }

        bool IsSeen(int at) => old[at] >> 24 > 127;
    }

    /// <summary>Blackens outlines in areas that take a colour of the figure.</summary>
    /// <remarks>They are drawn in grey. Elsewhere outlines have the colour of ink, which would be taken for a dark grey there.</remarks>
    public void BlackenOutlines(Drawing mask)
    {
        const float inkRed = 0x2d, inkGreen = 0x1f, inkBlue = 0x36;
        for (int i = 0; i < Math.Min(Pixels.Length, mask.Pixels.Length); i++)
        {
            bool isColoured = mask.Pixels[i] >> 24 > 127 && (mask.Pixels[i] & 0xffffff) != 0;
            if (!isColoured) continue;
            uint pixel = Pixels[i];
            float red = pixel & 255, green = pixel >> 8 & 255, blue = pixel >> 16 & 255;
            // At its edge, ink is mixed with grey.
            float ink = Math.Min((red - green) / (inkRed - inkGreen), (blue - green) / (inkBlue - inkGreen));
            if (ink <= 0) continue;
            ink = Math.Min(ink, 1);
            Pixels[i] = pixel & 0xff000000 | Left(blue, inkBlue) << 16 | Left(green, inkGreen) << 8 | Left(red, inkRed);

            uint Left(float all, float ofInk) => (uint)Math.Max(all - ink * ofInk, 0);
        }
    }

    public static SKImageInfo Info(int width, int height) => new(width, height, SKColorType.Rgba8888, SKAlphaType.Premul);

    [GeneratedRegex("<svg[^>]*? width=\"([\\d.]+)\" height=\"([\\d.]+)\"")]
    private static partial Regex SizePattern();

    [GeneratedRegex("#[0-9a-fA-F]{6}")]
    private static partial Regex ColourPattern();
}
