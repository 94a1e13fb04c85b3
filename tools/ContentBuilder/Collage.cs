using System.Text.RegularExpressions;
using System.Xml.Linq;

namespace Everglow.ContentBuilder;

/// <summary>
/// Puts other drawings into an SVG file where it has an image element with their path: &lt;image
/// href="../Props/lamp.svg" x="5" y="10" width="20" height="80"/&gt;.
/// </summary>
public static partial class Collage
{
    static readonly XNamespace Svg = "http://www.w3.org/2000/svg";

    /// <summary>The text of a drawing, complete with all that it shows.</summary>
    public static string Read(string file)
    {
        string text = File.ReadAllText(file);
        if (!text.Contains("<image href=", StringComparison.Ordinal)) return text;
        var page = XElement.Parse(text);
        int number = 0;
        foreach (var image in page.Descendants(Svg + "image").ToList())
        {
            string path = Path.Combine(Path.GetDirectoryName(file)!, image.Attribute("href")!.Value);
            if (!File.Exists(path)) throw new ContentException(file, $"there is no drawing {image.Attribute("href")!.Value}");
            image.ReplaceWith(Part(image, path, $"n{++number}-"));
        }
        return page.ToString(SaveOptions.DisableFormatting);
    }

    static XElement Part(XElement image, string path, string prefix)
    {
        // Names of gradients and outlines would be those of other drawings too.
        var part = XElement.Parse(References().Replace(Read(path), found => found.Groups[1].Value + prefix));
        float[] box = Numbers(part.Attribute("viewBox")?.Value
            ?? $"0 0 {part.Attribute("width")!.Value} {part.Attribute("height")!.Value}");
        float[] place = [.. new[] { "x", "y", "width", "height" }.Select(name => Numbers(image.Attribute(name)?.Value ?? "0")[0])];
        float scale = MathF.Min(place[2] / box[2], place[3] / box[3]), left = place[0] + (place[2] - box[2] * scale) / 2,
            top = place[1] + place[3] - box[3] * scale;
        string move = $"translate({left} {top}) scale({scale}) translate({-box[0]} {-box[1]})";
        return new(Svg + "g", new XAttribute("transform", move), part.Elements());
    }

    static float[] Numbers(string text) =>
        [.. text.Split(' ', StringSplitOptions.RemoveEmptyEntries).Select(number => float.Parse(number))];

    [GeneratedRegex("(\\bid=\"|url\\(#|href=\"#)")]
    private static partial Regex References();
}
