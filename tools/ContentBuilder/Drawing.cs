using System.Globalization;
using System.Text.RegularExpressions;
using System.Xml;
using SkiaSharp;
using Svg.Skia;

namespace Everglow.ContentBuilder;

/// <summary>An SVG file drawn to pixels, with the slice borders that it carries.</summary>
public sealed partial class Drawing
{
    public string Name { get; }
    public string File { get; }
    public int Width { get; }
    public int Height { get; }
    /// <summary>Left, top, right, bottom in pixels; null when the picture is not sliced.</summary>
    public int[]? Border { get; }
    public float PixelsPerUnit { get; }
    /// <summary>Premultiplied RGBA, the upper row first.</summary>
    public uint[] Pixels { get; }

    public Drawing(string name, string file, float scale)
    {
        (Name, File, PixelsPerUnit) = (name, file, 100 * scale);
        string text = System.IO.File.ReadAllText(file);
        var size = SizePattern().Match(text);
        if (!size.Success) throw new ContentException(file, "the drawing needs a width and a height");
        Width = Scaled(size.Groups[1].Value);
        Height = Scaled(size.Groups[2].Value);
        var slice = SlicePattern().Match(text);
        if (slice.Success) Border = [.. slice.Groups[1].Value.Split(' ', StringSplitOptions.RemoveEmptyEntries).Select(Scaled)];
        if (Border is { Length: not 4 }) throw new ContentException(file, "data-slice needs four numbers");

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

        int Scaled(string number) => (int)MathF.Ceiling(float.Parse(number, CultureInfo.InvariantCulture) * scale);
    }

    public static SKImageInfo Info(int width, int height) => new(width, height, SKColorType.Rgba8888, SKAlphaType.Premul);

    [GeneratedRegex("<svg[^>]*? width=\"([\\d.]+)\" height=\"([\\d.]+)\"")]
    private static partial Regex SizePattern();

    [GeneratedRegex("data-slice=\"([\\d ]+)\"")]
    private static partial Regex SlicePattern();
}
