using System.Xml.Linq;

namespace Everglow.ContentBuilder;

/// <summary>
/// A folder of drawings that are packed together, marked by its art.xml. What lies under Art/UI becomes built-in
/// resources with full paths; a folder under Art/World becomes the archive of the same name, where paths are relative.
/// </summary>
public sealed class ArtFolder
{
    readonly string prefix;

    ArtFolder(string content, string source)
    {
        Source = source;
        Name = Path.GetRelativePath(Path.Combine(content, "Art"), source).Replace('\\', '/');
        bool isWorld = Name.StartsWith("World/", StringComparison.Ordinal);
        prefix = isWorld ? "" : Name + "/";
        // In a folder of its own, so that an archive can have a sprites.xml beside its templates too.
        Target = isWorld ? Path.Combine(content, ".baked", "Archives", Name["World/".Length..], "art") : Path.Combine(content, ".baked", "Resources", Name);
        Scale = (float?)XElement.Load(DescriptionFile).Attribute("Scale") ?? 1;
    }

    public static IEnumerable<ArtFolder> All(string content) => Directory
        .GetFiles(Path.Combine(content, "Art"), "art.xml", SearchOption.AllDirectories).Order(StringComparer.Ordinal)
        .Select(file => new ArtFolder(content, Path.GetDirectoryName(file)!));

    public string Name { get; }
    public string Source { get; }
    public string Target { get; }
    public string DescriptionFile => Path.Combine(Source, "art.xml");
    /// <summary>Pixels for each unit of the drawings.</summary>
    public float Scale { get; }

    public IEnumerable<string> Files(string pattern) => Directory.GetFiles(Source, pattern, SearchOption.AllDirectories).Order(StringComparer.Ordinal);

    /// <summary>The path under which the game asks for a drawing.</summary>
    public string PathOf(string file) => prefix + Path.ChangeExtension(Path.GetRelativePath(Source, file), null).Replace('\\', '/');
}
