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
    public static void ReadAll(ContentFile file, Catalog catalog, Dictionary<string, SpriteEntry> into)
    {
        var root = XmlFile.Load(file);
        string folder = file.Folder == "" ? "" : file.Folder + "/";
        foreach (var element in root.DescendantsAndSelf())
            foreach (var attribute in element.Attributes())
                if (!Known.Contains(attribute.Name.LocalName))
                    Tell(element, $"{element.Name} has no '{attribute.Name}'.{Suggest.From(attribute.Name.LocalName, Known)}");
        foreach (var element in root.Elements())
        {
            if (element.Name == "Sprite")
            {
                string name = folder + Text(element, "name");
                Read(name, element, root, name);
                continue;
            }
            string picture = folder + Path.ChangeExtension(Text(element, "file"), null);
            foreach (var sprite in element.Elements("Sprite"))
                Read(element.Name == "Page" ? Text(sprite, "path") : $"{picture}#{Text(sprite, "name")}", sprite, element, picture);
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

        void Tell(XElement at, string text) => catalog.Fault($"{new Spot(file.Path, ((IXmlLineInfo)at).LineNumber)}: {text}");
    }

    static string Text(XElement element, string name) =>
        (string?)element.Attribute(name) ?? throw new FormatException($"{element.Name} lacks '{name}'");
}
