using System.Numerics;
using System.Xml.Linq;
using Everglow.Engine.Core;
using Everglow.Engine.Graphics;

namespace Everglow.Engine.Resources;

/// <summary>What a folder's description says about one sprite.</summary>
sealed class SpriteEntry
{
    public required ContentFile Picture;
    public bool HasMipmaps;
    public float PixelsPerUnit = 100;
    public Vector2 Pivot = new(0.5f);
    public Vector4 Border;
    /// <summary>From the picture's upper left corner; none for the whole picture.</summary>
    public RectInt? Area;

    public Sprite Make(string name, Texture texture)
    {
        var area = Area ?? new(0, 0, texture.Width, texture.Height);
        return new(texture, area with { Y = texture.Height - area.Y - area.Height }, Pivot, PixelsPerUnit, Border) { Name = name };
    }

    /// <summary>Reads one sprites.xml into an index by full name.</summary>
    public static void ReadAll(ContentFile file, Catalog catalog, Dictionary<string, SpriteEntry> into)
    {
        XElement root;
        using (var stream = file.Open()) root = XDocument.Load(stream).Root!;
        string folder = file.Folder == "" ? "" : file.Folder + "/";
        foreach (var element in root.Elements())
        {
            string kind = element.Name.LocalName;
            if (kind == "Sprite")
            {
                string name = Text(element, "name");
                into[folder + name] = Read(element, root, PictureAt(folder + name));
                continue;
            }
            string picture = Text(element, "file");
            string key = folder + Path.ChangeExtension(picture, null);
            foreach (var sprite in element.Elements("Sprite"))
            {
                var entry = Read(sprite, element, PictureAt(key));
                into[kind == "Page" ? Text(sprite, "path") : $"{key}#{Text(sprite, "name")}"] = entry;
            }
        }

        ContentFile PictureAt(string key) => catalog.FindPicture(key) ?? throw new FormatException($"there is no picture '{key}'");
        SpriteEntry Read(XElement element, XElement above, ContentFile picture)
        {
            string? Find(string name) => (string?)element.Attribute(name) ?? (string?)above.Attribute(name) ?? (string?)root.Attribute(name);
            var entry = new SpriteEntry { Picture = picture, HasMipmaps = Find("mipmaps") == "true" };
            if (Find("PixelsPerUnit") is { } units) entry.PixelsPerUnit = ValueReader.Number(units);
            if (Find("pivot") is { } pivot) entry.Pivot = ValueReader.Numbers(pivot, 2, 2) is var at ? new(at[0], at[1]) : default;
            if ((string?)element.Attribute("border") is { } border) entry.Border = ValueReader.Numbers(border, 4, 4) is var b ? new(b[0], b[1], b[2], b[3]) : default;
            if ((string?)element.Attribute("area") is { } area) entry.Area = ValueReader.Numbers(area, 4, 4) is var a ? new((int)a[0], (int)a[1], (int)a[2], (int)a[3]) : default;
            return entry;
        }
    }

    static string Text(XElement element, string name) => (string?)element.Attribute(name) ?? throw new FormatException($"{element.Name} lacks '{name}'");
}
