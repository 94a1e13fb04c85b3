using System.Security.Cryptography;
using System.Text;
using System.Xml.Linq;

namespace Everglow.ContentBuilder;

/// <summary>Renders the SVG files of a folder and packs them onto atlas pages, with a sprites.xml that describes them.</summary>
public sealed class Atlas(ArtFolder folder, string baked)
{
    static readonly byte[] Program = ReadProgram();

    /// <summary>Renders everything again if any source has changed; returns the number of images.</summary>
    public int Refresh()
    {
        string stamp = Path.Combine(baked, folder.Name.Replace('/', '-') + ".stamp"), now = Fingerprint();
        if (File.Exists(stamp) && File.ReadAllText(stamp) == now) return 0;
        File.Delete(stamp);
        int count = Draw();
        File.WriteAllText(stamp, now);
        return count;
    }

    string Fingerprint()
    {
        using var hash = IncrementalHash.CreateHash(HashAlgorithmName.SHA256);
        hash.AppendData(Program);
        hash.AppendData(Encoding.UTF8.GetBytes($"{folder.Theme}"));
        foreach (string file in folder.Files)
        {
            hash.AppendData(Encoding.UTF8.GetBytes(Path.GetRelativePath(folder.Source, file)));
            hash.AppendData(File.ReadAllBytes(file));
        }
        return Convert.ToHexString(hash.GetHashAndReset());
    }

    static byte[] ReadProgram()
    {
        var all = new MemoryStream();
        foreach (string file in typeof(Atlas).Assembly.GetManifestResourceNames())
            using (var source = typeof(Atlas).Assembly.GetManifestResourceStream(file)!) source.CopyTo(all);
        return all.ToArray();
    }

    int Draw()
    {
        var drawings = folder.Drawings().AsParallel().Select(source => new Drawing(source, folder.Scale, folder.Theme)).ToList();
        var masks = drawings.Where(d => d.IsMask).ToDictionary(d => d.Name);
        foreach (var drawing in drawings)
            if (drawing.Mask != null) drawing.BlackenOutlines(masks[drawing.Mask]);
        var names = new NameList(folder.DescriptionFile, [.. drawings.Select(d => d.Name)]);
        var pages = new List<AtlasPage>();
        Pack([.. InOrder(drawings.Where(d => !d.IsMask))], names, pages);
        // A material colours all parts of a figure with one mask page, so each mask must be at the same position as its image.
        foreach (var page in pages.Where(page => page.HasMasks).ToList())
            pages.Add(page.MakeMasks($"atlas-{pages.Count}.png", masks, names));

        Directory.CreateDirectory(folder.Target);
        foreach (string old in Directory.GetFiles(folder.Target)) File.Delete(old);
        Parallel.ForEach(pages, page => page.Save(folder.Target));
        new XElement("Sprites", pages.Select(page => page.Entries)).Save(Path.Combine(folder.Target, "sprites.xml"));
        return drawings.Count;
    }

    void Pack(List<Drawing> drawings, NameList names, List<AtlasPage> pages)
    {
        int first = pages.Count, width = AtlasPage.WidthFor(drawings, folder.PageSide);
        foreach (var drawing in drawings)
        {
            if (pages.Skip(first).Any(page => page.TryAdd(drawing, names))) continue;
            pages.Add(new AtlasPage($"atlas-{pages.Count}.png", width, folder.PageSide, drawing));
            pages[^1].TryAdd(drawing, names);
        }
    }

    /// <summary>Images of a folder are drawn together, so they should share a page.</summary>
    /// <remarks>Within a folder the tallest come first, which packs best.</remarks>
    static IEnumerable<Drawing> InOrder(IEnumerable<Drawing> drawings) => drawings
        .GroupBy(d => Path.GetDirectoryName(d.Name))
        .OrderByDescending(group => group.Max(d => d.Height)).ThenBy(group => group.Key, StringComparer.Ordinal)
        .SelectMany(group =>
            group.OrderByDescending(d => d.Height).ThenByDescending(d => d.Width).ThenBy(d => d.Name, StringComparer.Ordinal));
}
