using System.Xml.Linq;
using SkiaSharp;

namespace Everglow.ContentBuilder;

/// <summary>One page of an atlas and the entries of its images.</summary>
public sealed class AtlasPage
{
    // Edges are repeated for 4 pixels, so that neighbours do not show in the first two mipmaps.
    const int Gutter = 4;

    readonly string file;
    readonly int width;
    readonly Shelf shelf;
    readonly uint[] pixels;
    readonly List<(Drawing Drawing, int X, int Y)> placed = [];
    int usedWidth;

    /// <param name="file">Its name in the folder of the atlas.</param>
    /// <param name="width">The width of all pages of this atlas.</param>
    /// <param name="height">Their largest height.</param>
    /// <param name="first">The first drawing; one that is too large for a normal page gets its own.</param>
    public AtlasPage(string file, int width, int height, Drawing first)
    {
        this.file = file;
        if (Cell(first.Width) > width || Cell(first.Height) > height) (width, height) = (Cell(first.Width), Cell(first.Height));
        this.width = width;
        shelf = new(this.width, height);
        pixels = new uint[this.width * height];
        Entries = new("Page", new XAttribute("file", file), new XAttribute("mipmaps", !first.IsMask));
    }

    AtlasPage(string file, AtlasPage like)
    {
        (this.file, width, shelf, usedWidth) = (file, like.width, like.shelf, like.usedWidth);
        pixels = new uint[like.pixels.Length];
        Entries = new("Page", new XAttribute("file", file), new XAttribute("mipmaps", false));
    }

    public bool HasMasks => placed.Exists(it => it.Drawing.Mask != null);

    /// <summary>A page of the same size with the masks of its images, each at the same position.</summary>
    public AtlasPage MakeMasks(string file, Dictionary<string, Drawing> masks, NameList names)
    {
        var page = new AtlasPage(file, this);
        foreach (var (drawing, x, y) in placed)
        {
            if (drawing.Mask == null) continue;
            var mask = masks[drawing.Mask];
            if ((mask.Width, mask.Height) != (drawing.Width, drawing.Height))
                throw new ContentException(mask.File, "a mask must have the size of its picture");
            page.Put(mask, x, y, names);
        }
        return page;
    }

    /// <summary>The width of a square that holds all drawings, so that small folders get small pages.</summary>
    public static int WidthFor(List<Drawing> drawings, int most)
    {
        double area = drawings.Sum(d => (double)Cell(d.Width) * Cell(d.Height));
        int square = ((int)Math.Sqrt(area * 1.05) + 63) & ~63;
        return Math.Min(most, Math.Max(square, drawings.Max(d => Cell(d.Width))));
    }

    public XElement Entries { get; }

    public bool TryAdd(Drawing drawing, NameList names)
    {
        if (!shelf.TryPlace(Cell(drawing.Width), Cell(drawing.Height), out int x, out int y)) return false;
        usedWidth = Math.Max(usedWidth, x + Cell(drawing.Width));
        Put(drawing, x, y, names);
        return true;
    }

    void Put(Drawing drawing, int x, int y, NameList names)
    {
        placed.Add((drawing, x, y));
        Copy(drawing, x + Gutter, y + Gutter);
        foreach (string path in names.Of(drawing.Name))
        {
            var entry = new XElement("Sprite", new XAttribute("path", path),
                new XAttribute("area", $"{x + Gutter} {y + Gutter} {drawing.Width} {drawing.Height}"),
                new XAttribute("PixelsPerUnit", drawing.PixelsPerUnit));
            if (drawing.Border is { } border) entry.Add(new XAttribute("border", string.Join(' ', border)));
            if (drawing.Pivot is { } pivot)
                entry.Add(new XAttribute("pivot", $"{pivot[0] / drawing.Width:0.#####} {1 - pivot[1] / drawing.Height:0.#####}"));
            if (drawing.Mask is { } mask) entry.Add(new XAttribute("mask", mask));
            Entries.Add(entry);
        }
    }

    public unsafe void Save(string folder)
    {
        fixed (uint* at = pixels)
        {
            using var pixmap = new SKPixmap(Drawing.Info(usedWidth, shelf.Height), (nint)at, width * 4);
            using var data = pixmap.Encode(new SKPngEncoderOptions(SKPngEncoderFilterFlags.Up, 5));
            using var to = File.Create(Path.Combine(folder, file));
            data!.SaveTo(to);
        }
    }

    /// <summary>Cells are aligned to 4 pixels, so that no pixel of the second mipmap mixes two images.</summary>
    static int Cell(int length) => (length + 2 * Gutter + 3) & ~3;

    void Copy(Drawing drawing, int x, int y)
    {
        for (int row = -Gutter; row < drawing.Height + Gutter; row++)
        {
            var from = drawing.Pixels.AsSpan(Math.Clamp(row, 0, drawing.Height - 1) * drawing.Width, drawing.Width);
            var to = pixels.AsSpan((y + row) * width + x - Gutter, drawing.Width + 2 * Gutter);
            to[..Gutter].Fill(from[0]);
            from.CopyTo(to[Gutter..]);
            to[^Gutter..].Fill(from[^1]);
        }
    }
}
