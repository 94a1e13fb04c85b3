using Everglow.Engine.Text;

namespace Everglow.Engine.Resources;

/// <summary>Reads every file of a content folder and reports all errors.</summary>
public static class ContentCheck
{
    /// <summary>Checks a folder of resources, or the game's whole content folder with its samples and archives.</summary>
    /// <returns>One line for each error, with file and line.</returns>
    public static IReadOnlyList<string> Run(string folder)
    {
        var faults = new List<string>();
        string baked = Path.Combine(folder, ".baked"), resources = Path.Combine(folder, "Resources"),
            samples = Path.Combine(folder, "Samples");
        if (!Directory.Exists(resources))
        {
            Check(new(), "", faults, folder);
            return faults;
        }
        var main = new Catalog();
        Check(main, "Resources/", faults, resources, Path.Combine(baked, "Resources"));
        Check(new(() => main), "Samples/", faults, samples);
        foreach (string archive in ArchiveNames(folder, baked))
            Check(new(() => main, true) { IsArchive = true }, $"Archives/{archive}/", faults, Path.Combine(folder, "Archives", archive),
                Path.Combine(baked, "Archives", archive));
        return faults;
    }

    /// <summary>The folders that become archives: those that contain files themselves, or that have images drawn for them.</summary>
    static IEnumerable<string> ArchiveNames(string folder, string baked)
    {
        string root = Path.Combine(folder, "Archives"), drawn = Path.Combine(baked, "Archives");
        var names = new SortedSet<string>(StringComparer.Ordinal);
        if (Directory.Exists(root))
            foreach (string file in Directory.EnumerateFiles(root, "*.xml", SearchOption.AllDirectories))
                names.Add(Path.GetRelativePath(root, Path.GetDirectoryName(file)!));
        if (Directory.Exists(drawn))
            foreach (string art in Directory.EnumerateDirectories(drawn, "art", SearchOption.AllDirectories))
                names.Add(Path.GetRelativePath(drawn, Path.GetDirectoryName(art)!));
        // Folders inside an archive belong to it.
        return names.Where(name => !names.Any(other => name.StartsWith(other + Path.DirectorySeparatorChar, StringComparison.Ordinal)));
    }

    static void Check(Catalog catalog, string start, List<string> faults, params string[] folders)
    {
        var seen = new HashSet<string>();
        catalog.Fault = text =>
        {
            if (seen.Add(text)) faults.Add(start + text);
        };
        foreach (string folder in folders)
            if (Directory.Exists(folder)) catalog.AddFolder(folder);
        foreach (var file in catalog.Files.OrderBy(file => file.Path, StringComparer.Ordinal))
        {
            if (file.Ending == ".png" && !IsWhole(file)) catalog.Fault($"{file.Path}: a part of the picture is missing");
            if (!file.IsXml || file.Root == "Sprites") continue;
            if (file.Root == "Fonts") FontLinks.Check(catalog.Open(file), catalog);
            else if (KindOf(file.Root) is not { } kind)
                catalog.Fault($"{file.Path}(1): nothing reads a file that begins with "
                    + $"'{file.Root}'.{Suggest.From(file.Root, TypeIndex.Names(typeof(object)))}");
            else if (catalog.Find(kind, file.Key) is Template template) template.LoadContent(catalog.Fault);
        }
    }

    /// <summary>Whether it has the mark that ends such files. The game shows what there is of others.</summary>
    static bool IsWhole(ContentFile picture) => picture.Read().AsSpan().LastIndexOf("IEND"u8) >= 0;

    static Type? KindOf(string root) => root is "Object" or "Use" or "" ? typeof(Template)
        : Library.RegisteredKinds.FirstOrDefault(kind => kind.Name == root) ?? TypeIndex.Find(root, typeof(object));
}
