using System.Numerics;
using System.Xml;
using System.Xml.Linq;
using Everglow.Engine.Core;
using Everglow.Engine.Graphics;

namespace Everglow.Engine.Resources;

/// <summary>One sprite of a sprites.xml.</summary>
sealed class SpriteEntry
{
    static readonly string[] Known = ["name", "path", "file", "area", "PixelsPerUnit", "pivot", "border", "mipmaps", "repeat", "mask"];

    /// <summary>Includes the folders.</summary>
    public required string Name;
    public required ContentFile Picture;
    public float PixelsPerUnit = 100;
    public Vector2 Pivot = new(0.5f);
    public Vector4 Border;
    /// <summary>From the image's upper left corner; null for the whole image. It may be larger than an image that repeats.</summary>
    public RectInt? Area;

    public Sprite Make(Texture texture)
    {
        var area = Area ?? new(0, 0, texture.Width, texture.Height);
        string name = Name[(Name.LastIndexOfAny(['/', '#']) + 1)..];
        return new(texture, area with { Y = texture.Height - area.Y - area.Height }, Pivot, PixelsPerUnit, Border) { Name = name };
    }

    /// <summary>Reads one sprites.xml into an index by full name.</summary>
    public static void ReadAll(ContentFile list, Catalog catalog, Dictionary<string, SpriteEntry> into)
    {
        var root = XmlFile.Load(list);
        string folder = list.Folder == "" ? "" : list.Folder + "/";
        foreach (var element in root.DescendantsAndSelf())
            foreach (var attribute in element.Attributes())
                if (!Known.Contains(attribute.Name.LocalName))
                    Tell(element, $"{element.Name} has no '{attribute.Name}'.{Suggest.From(attribute.Name.LocalName, Known)}");
        foreach (var element in Only(root, "Sprite", "Sheet", "Page"))
        {
            if (element.Name == "Sprite")
            {
                if (Text(element, "name") is { } name) Read(folder + name, element, root, folder + name);
                continue;
            }
            if (Text(element, "file") is not { } file) continue;
            string picture = folder + Path.ChangeExtension(file, null);
            bool isPage = element.Name == "Page";
            foreach (var sprite in Only(element, "Sprite"))
                if (Text(sprite, isPage ? "path" : "name") is { } name)
                    Read(isPage ? name : $"{picture}#{name}", sprite, element, picture);
        }

        // An error in a line costs only that sprite.
        void Read(string name, XElement element, XElement above, string picture)
        {
            try
            {
                string? Find(string key) =>
                    (string?)element.Attribute(key) ?? (string?)above.Attribute(key) ?? (string?)root.Attribute(key);
                var entry = new SpriteEntry
                {
                    Name = name,
                    Picture = catalog.FindPicture(picture) ?? throw new FormatException($"there is no picture '{picture}'"),
                };
                if (Find("mipmaps") is { } mipmaps) entry.Picture.HasMipmaps |= ValueReader.Flag(mipmaps);
                if (Find("repeat") is { } repeat) entry.Picture.Repeats |= ValueReader.Flag(repeat);
                if (Find("PixelsPerUnit") is { } units) entry.PixelsPerUnit = ValueReader.Number(units);
                if (Find("pivot") is { } pivot) entry.Pivot = ValueReader.Vector2(pivot);
                if (Find("border") is { } border)
                    entry.Border = ValueReader.Numbers(border, 4, 4) is var b ? new(b[0], b[1], b[2], b[3]) : default;
                if ((string?)element.Attribute("area") is { } area)
                    entry.Area = ValueReader.Numbers(area, 4, 4) is var a ? new((int)a[0], (int)a[1], (int)a[2], (int)a[3]) : default;
                into[name] = entry;
            }
            catch (FormatException error) { Tell(element, error.Message); }
        }

        IEnumerable<XElement> Only(XElement above, params string[] kinds)
        {
            foreach (var element in above.Elements())
                if (kinds.Contains(element.Name.LocalName)) yield return element;
                else Tell(element, $"{above.Name} holds no '{element.Name}'.{Suggest.From(element.Name.LocalName, kinds)}");
        }

        string? Text(XElement element, string name)
        {
            if ((string?)element.Attribute(name) is { } text) return text;
            Tell(element, $"{element.Name} lacks '{name}'");
            return null;
        }

        void Tell(XElement at, string text) => catalog.Fault($"{new Spot(list.Path, ((IXmlLineInfo)at).LineNumber)}: {text}");
    }
}
