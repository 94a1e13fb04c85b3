using System.Xml;
using System.Xml.Linq;

namespace Everglow.ContentBuilder;

/// <summary>
/// A folder of drawings that are packed into common atlas pages, marked by its art.xml. Drawings in Art/UI become built-in
/// resources with full paths; a folder under Art/World becomes the archive of the same name, where paths are relative.
/// </summary>
public sealed class ArtFolder
{
    static readonly Dictionary<string, string[]> known = new()
    {
        ["Art"] = ["Scale", "PageSide", "Theme", "Prefix"], ["With"] = ["folder"], ["Recolour"] = ["into", "colours"],
        ["Name"] = ["path", "picture"]
    };

    readonly string prefix;
    readonly string[] shared;
    readonly XElement[] recolours;

    ArtFolder(string content, string source)
    {
        Source = source;
        Name = Path.GetRelativePath(Path.Combine(content, "Art"), source).Replace('\\', '/');
        bool isWorld = Name.StartsWith("World/", StringComparison.Ordinal);
        // In a subfolder, so that an archive can also have a sprites.xml beside its templates.
        Target = isWorld ? Path.Combine(content, ".baked", "Archives", Name["World/".Length..], "art")
            : Path.Combine(content, ".baked", "Resources", Name);
        var description = Read(DescriptionFile);
        Scale = (float?)description.Attribute("Scale") ?? 1;
        PageSide = (int?)description.Attribute("PageSide") ?? 2048;
        if ((string?)description.Attribute("Theme") is { } theme) Theme = new(Path.Combine(content, "Resources", theme + ".xml"));
        prefix = isWorld ? (string?)description.Attribute("Prefix") ?? "" : Name + "/";
        shared = [.. description.Elements("With").Select(with => Path.Combine(content, "Art", (string?)with.Attribute("folder") ?? ""))];
        recolours = [.. description.Elements("Recolour")];
    }

    static XElement Read(string file)
    {
        try
        {
            var description = XElement.Load(file, LoadOptions.SetLineInfo);
            foreach (var element in description.DescendantsAndSelf())
                if (!known.TryGetValue(element.Name.LocalName, out string[]? attributes))
                    throw Misspelt(element, $"there is no '{element.Name}' here");
                else if (element.Attributes().FirstOrDefault(it => !attributes.Contains(it.Name.LocalName)) is { } unknown)
                    throw Misspelt(element, $"{element.Name} has no '{unknown.Name}'");
            return description;
        }
        catch (XmlException e) { throw new ContentException($"{file}({e.LineNumber})", e.Message); }

        ContentException Misspelt(IXmlLineInfo at, string text) => new($"{file}({at.LineNumber})", text);
    }

    public static IEnumerable<ArtFolder> All(string content) => Directory
        .GetFiles(Path.Combine(content, "Art"), "art.xml", SearchOption.AllDirectories).Order(StringComparer.Ordinal)
        .Select(file => new ArtFolder(content, Path.GetDirectoryName(file)!));

    public string Name { get; }
    public string Source { get; }
    public string Target { get; }
    public string DescriptionFile => Path.Combine(Source, "art.xml");
    /// <summary>Pixels per unit of the drawings.</summary>
    public float Scale { get; }
    /// <summary>The largest width and height of its pages, in pixels.</summary>
    public int PageSide { get; }
    /// <summary>The colours that its drawings know by name.</summary>
    public ThemeColours? Theme { get; }

    /// <summary>All files that its images depend on.</summary>
    public IEnumerable<string> Files => Of(Source, "*").Concat(shared.SelectMany(folder => Of(folder, "*")));

    /// <summary>
    /// Its own drawings; those of the folders named by "With", unless the same name exists here or in a folder named before;
    /// and recoloured copies as described by "Recolour", in its folder "into".
    /// </summary>
    public IEnumerable<DrawingSource> Drawings()
    {
        var own = Of(Source, "*.svg").Select(file => new DrawingSource(PathOf(Source, file), file, [])).ToList();
        var all = own.ToList();
        var names = own.Select(it => Path.ChangeExtension(it.Name, null)).ToHashSet();
        foreach (string folder in shared)
        {
            var others = Of(folder, "*.svg").Select(file => new DrawingSource(PathOf(folder, file), file, []))
                .Where(it => !names.Contains(Path.ChangeExtension(it.Name, null))).ToList();
            all.AddRange(others);
            names.UnionWith(others.Select(it => Path.ChangeExtension(it.Name, null)));
        }
        return all.Concat(recolours.SelectMany(recolour =>
        {
            string[] colours = ((string?)recolour.Attribute("colours") ?? "").Split(' ', StringSplitOptions.RemoveEmptyEntries);
            return own.Select(it => new DrawingSource($"{recolour.Attribute("into")?.Value}/{it.Name}", it.File, colours));
        }));
    }

    static IEnumerable<string> Of(string folder, string pattern) =>
        Directory.GetFiles(folder, pattern, SearchOption.AllDirectories).Order(StringComparer.Ordinal);

    string PathOf(string folder, string file) => prefix + Path.ChangeExtension(Path.GetRelativePath(folder, file), null).Replace('\\', '/');
}

/// <summary>A drawing to render: its path in the game, its file, and the colours to replace, old and new alternating.</summary>
public sealed record DrawingSource(string Name, string File, string[] Colours);
