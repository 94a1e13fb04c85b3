using System.Security.Cryptography;
using System.Text;
using System.Xml.Linq;

namespace Everglow.ContentBuilder;

/// <summary>Draws a folder of SVG files and packs them onto shared pages, described by a sprites.xml beside them.</summary>
public sealed class Atlas(string source, string name, string baked)
{
    const int Scale = 2;                           // sharp on a screen 2160 high

    readonly string target = Path.Combine(baked, "Resources", name);

    public int Count { get; private set; }
    public int Pages { get; private set; }

    /// <summary>Draws everything again if any source changed; tells whether it did.</summary>
    public bool Refresh()
    {
        Directory.CreateDirectory(baked);
        using var turn = WaitForTurn();
        string stamp = Path.Combine(baked, name + ".stamp"), now = Fingerprint();
        if (File.Exists(stamp) && File.ReadAllText(stamp) == now) return false;
        File.Delete(stamp);
        Draw();
        File.WriteAllText(stamp, now);
        return true;
    }

    /// <summary>Several projects may build at once, and each of them asks for the art.</summary>
    FileStream WaitForTurn()
    {
        for (int tries = 0; ; tries++)
        {
            try { return new FileStream(Path.Combine(baked, name + ".lock"), FileMode.OpenOrCreate, FileAccess.ReadWrite, FileShare.None); }
            catch (IOException) when (tries < 600) { Thread.Sleep(100); }
        }
    }

    string Fingerprint()
    {
        using var hash = IncrementalHash.CreateHash(HashAlgorithmName.SHA256);
        hash.AppendData(typeof(Atlas).Module.ModuleVersionId.ToByteArray());
        foreach (string file in Sources("*"))
        {
            hash.AppendData(Encoding.UTF8.GetBytes(PathOf(file)));
            hash.AppendData(File.ReadAllBytes(file));
        }
        return Convert.ToHexString(hash.GetHashAndReset());
    }

    void Draw()
    {
        var drawings = Sources("*.svg").AsParallel().Select(file => new Drawing(PathOf(file), file, Scale)).ToList();
        var names = new NameList(Path.Combine(source, "names.xml"), [.. drawings.Select(d => d.Name)]);
        var pages = new List<AtlasPage>();
        foreach (var drawing in InOrder(drawings))
        {
            if (pages.Any(page => page.TryAdd(drawing, names))) continue;
            pages.Add(new AtlasPage($"atlas-{pages.Count}.png"));
            if (!pages[^1].TryAdd(drawing, names)) throw new ContentException(drawing.File, $"the drawing is larger than a page of {AtlasPage.Side} pixels");
        }

        Directory.CreateDirectory(target);
        foreach (string old in Directory.GetFiles(target)) File.Delete(old);
        Parallel.ForEach(pages, page => page.Save(target));
        new XElement("Sprites", pages.Select(page => page.Entries)).Save(Path.Combine(target, "sprites.xml"));
        (Count, Pages) = (drawings.Count, pages.Count);
    }

    /// <summary>Folder by folder, because what is drawn together should share a page; in each the tallest first, which packs well.</summary>
    static IEnumerable<Drawing> InOrder(List<Drawing> drawings) => drawings
        .GroupBy(d => Path.GetDirectoryName(d.Name))
        .OrderByDescending(folder => folder.Max(d => d.Height)).ThenBy(folder => folder.Key, StringComparer.Ordinal)
        .SelectMany(folder => folder.OrderByDescending(d => d.Height).ThenByDescending(d => d.Width).ThenBy(d => d.Name, StringComparer.Ordinal));

    IEnumerable<string> Sources(string pattern) => Directory.GetFiles(source, pattern, SearchOption.AllDirectories).Order(StringComparer.Ordinal);

    string PathOf(string file) => name + "/" + Path.ChangeExtension(Path.GetRelativePath(source, file), null).Replace('\\', '/');
}
