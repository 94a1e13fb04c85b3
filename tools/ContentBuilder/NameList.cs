using System.Xml;
using System.Xml.Linq;

namespace Everglow.ContentBuilder;

/// <summary>Additional resource paths for images. A star at the end of both paths applies to all images of a folder.</summary>
public sealed class NameList
{
    readonly ILookup<string, string> further;

    public NameList(string file, HashSet<string> pictures)
    {
        var found = new List<(string Picture, string Path)>();
        var entries = File.Exists(file) ? XElement.Load(file, LoadOptions.SetLineInfo).Elements("Name") : [];
        foreach (var entry in entries)
        {
            string path = (string?)entry.Attribute("path") ?? "", picture = (string?)entry.Attribute("picture") ?? "";
            var matching = picture.EndsWith('*')
                ? pictures.Where(p => p.StartsWith(picture[..^1], StringComparison.Ordinal))
                    .Select(p => (p, path[..^1] + p[(picture.Length - 1)..]))
                : pictures.Where(p => p == picture).Select(p => (p, path));
            int before = found.Count;
            found.AddRange(matching);
            if (found.Count == before)
                throw new ContentException($"{file}({((IXmlLineInfo)entry).LineNumber})", $"there is no picture '{picture}'");
        }
        further = found.ToLookup(f => f.Picture, f => f.Path);
    }

    public IEnumerable<string> Of(string picture) => further[picture].Prepend(picture);
}
