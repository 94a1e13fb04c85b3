using System.Xml;
using System.Xml.Linq;

namespace Everglow.Engine.Resources;

/// <summary>
/// An element of a content file. It reports errors with their line and returns a default instead; attributes
/// and elements that no code reads are reported too.
/// </summary>
sealed class FileElement(XElement element, ContentFile file, Scope scope, Action<string> fault)
{
    readonly List<string> attributes = [], kinds = [];
    readonly List<FileElement> children = [];

    public string FileName => file.Name;
    /// <summary>The names of its attributes.</summary>
    public IEnumerable<string> Attributes => element.Attributes().Select(attribute => attribute.Name.LocalName);

    public void Fault(string text) => fault($"{new Spot(file.Path, ((IXmlLineInfo)element).LineNumber)}: {text}");

    /// <summary>An attribute, or null if it is missing.</summary>
    public string? Find(string name)
    {
        attributes.Add(name);
        return (string?)element.Attribute(name);
    }

    /// <summary>A required attribute.</summary>
    public string Text(string name)
    {
        if (Find(name) is { } text) return text;
        Fault($"{element.Name} lacks '{name}'");
        return "";
    }

    public float Number(string name) => Text(name) is not "" and var text ? Try(() => ValueReader.Number(text)) : 0;
    public float Number(string name, float other) => Find(name) == null ? other : Number(name);
    public bool Flag(string name) => Find(name) is { } text && Try(() => ValueReader.Flag(text));

    /// <summary>All child elements of that name.</summary>
    public List<FileElement> All(string kind)
    {
        kinds.Add(kind);
        var all = element.Elements(kind).Select(child => new FileElement(child, file, scope, fault)).ToList();
        children.AddRange(all);
        return all;
    }

    /// <summary>Whether the file may name that component: those of archives may not name all.</summary>
    public bool MayUse(Type component) => scope.Catalog.MayUse(component);

    /// <summary>Loads other content, searched beside the file first.</summary>
    public object? Load(Type kind, string path)
    {
        if (scope.Find(kind, path) is { } found) return found;
        Fault(scope.Missing(kind, path));
        return null;
    }

    /// <summary>Runs a reader for a part of the element; if the text is invalid, only that part is missing.</summary>
    public T? Try<T>(Func<T> read)
    {
        try { return read(); }
        catch (Exception error) when (error is FormatException or OverflowException)
        {
            Fault(error.Message);
            return default;
        }
    }

    public void Try(Action read) => Try(() =>
    {
        read();
        return true;
    });

    /// <summary>Reports attributes and child elements that no code has read.</summary>
    public void TellUnknown()
    {
        foreach (string name in Attributes)
            if (!attributes.Contains(name)) Fault($"{element.Name} has no '{name}'.{Suggest.From(name, attributes)}");
        foreach (var child in element.Elements())
        {
            string kind = child.Name.LocalName;
            if (kinds.Contains(kind)) continue;
            new FileElement(child, file, scope, fault).Fault($"{element.Name} holds no '{child.Name}'.{Suggest.From(kind, kinds)}");
        }
        foreach (var child in children) child.TellUnknown();
    }
}
