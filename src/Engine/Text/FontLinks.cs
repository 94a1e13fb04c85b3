using Everglow.Engine.Resources;

namespace Everglow.Engine.Text;

/// <summary>The entry of a font in fonts.xml: the names of related fonts, and the line height in em, 0 for the font's own.</summary>
sealed record FontLinks(Catalog? Catalog, string Bold, string Italic, string[] Fallback, float Line = 0)
{
    public static FontLinks None { get; } = new(null, "", "", []);

    public Font? Find(string name) => name == "" ? null : (Font?)Catalog?.Load(typeof(Font), name);

    /// <summary>The fonts.xml of the folder with which the name begins.</summary>
    public static ContentFile? ListOf(Catalog catalog, string name) =>
        name.LastIndexOf('/') is >= 0 and var slash ? catalog.Find(name[..slash] + "/fonts", ".xml") : null;

    /// <summary>Reports everything in a fonts.xml that nobody can read.</summary>
    public static void Check(FileElement list, Catalog catalog)
    {
        foreach (var font in list.All("Font"))
        {
            foreach (string known in new[] { "bold", "italic", "fallback", "line" }) font.Find(known);
            if (font.Text("file") != "" && font.Text("name") is not "" and var name) catalog.Find(typeof(Font), name);
        }
        list.TellUnknown();
    }

    /// <summary>Loads a font by its name in the fonts.xml.</summary>
    public static Font? Load(Catalog catalog, ContentFile list, string name)
    {
        foreach (var entry in XmlFile.Load(list).Elements("Font"))
        {
            if (!name.Equals((string?)entry.Attribute("name"), StringComparison.OrdinalIgnoreCase)) continue;
            string file = (string?)entry.Attribute("file") ?? "", ending = Path.GetExtension(file);
            var found = catalog.Find($"{list.Folder}/{file[..^ending.Length]}", ending)
                ?? throw new InvalidDataException($"there is no file '{file}' for the font '{name}'");
            string Text(string attribute) => (string?)entry.Attribute(attribute) ?? "";
            var links = new FontLinks(catalog, Text("bold"), Text("italic"),
                Text("fallback").Split(';', StringSplitOptions.RemoveEmptyEntries | StringSplitOptions.TrimEntries),
                (float?)entry.Attribute("line") ?? 0);
            return new(name, found.Read(), links);
        }
        return null;
    }
}
