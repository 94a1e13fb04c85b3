using System.Xml.Linq;
using SkiaSharp;

namespace Everglow.ContentBuilder;

/// <summary>One page of an atlas and the entries of what lies on it.</summary>
public sealed class AtlasPage(string file)
{
    public const int Side = 2048;
    const int Gutter = 4;                          // edges go on for 4 pixels, so that two mipmaps stay clean

    readonly Shelf shelf = new(Side);
    readonly uint[] pixels = new uint[Side * Side];

    public XElement Entries { get; } = new("Page", new XAttribute("file", file), new XAttribute("mipmaps", true));

    public bool TryAdd(Drawing drawing, NameList names)
    {
        if (!shelf.TryPlace(Cell(drawing.Width), Cell(drawing.Height), out int x, out int y)) return false;
        Copy(drawing, x + Gutter, y + Gutter);
        foreach (string path in names.Of(drawing.Name))
        {
            var entry = new XElement("Sprite", new XAttribute("path", path),
                new XAttribute("area", $"{x + Gutter} {y + Gutter} {drawing.Width} {drawing.Height}"),
                new XAttribute("PixelsPerUnit", drawing.PixelsPerUnit));
            if (drawing.Border is { } border) entry.Add(new XAttribute("border", string.Join(' ', border)));
            Entries.Add(entry);
        }
        return true;
    }

    public unsafe void Save(string folder)
    {
        fixed (uint* at = pixels)
        {
            using var pixmap = new SKPixmap(Drawing.Info(Side, Side), (nint)at, Side * 4);
            using var data = pixmap.Encode(new SKPngEncoderOptions(SKPngEncoderFilterFlags.Up, 5));
            using var to = File.Create(Path.Combine(folder, file));
            data!.SaveTo(to);
        }
    }

    /// <summary>Cells begin at multiples of 4, so a pixel of the second mipmap never mixes two pictures.</summary>
    static int Cell(int length) => (length + 2 * Gutter + 3) & ~3;

    void Copy(Drawing drawing, int x, int y)
    {
        for (int row = -Gutter; row < drawing.Height + Gutter; row++)
        {
            var from = drawing.Pixels.AsSpan(Math.Clamp(row, 0, drawing.Height - 1) * drawing.Width, drawing.Width);
            var to = pixels.AsSpan((y + row) * Side + x - Gutter, drawing.Width + 2 * Gutter);
            to[..Gutter].Fill(from[0]);
            from.CopyTo(to[Gutter..]);
            to[^Gutter..].Fill(from[^1]);
        }
    }
}
