using System.Text.RegularExpressions;
using System.Xml.Linq;
using Everglow.Engine.Core;
using Everglow.Forge;

namespace Everglow.ContentBuilder;

/// <summary>The colours of the skill forge, which drawings write by their names: fill="{border}".</summary>
public sealed partial class ThemeColours
{
    readonly SortedDictionary<string, string> colours = new(StringComparer.Ordinal);

    /// <param name="file">The theme's file, whose colours replace those of its class.</param>
    public ThemeColours(string file)
    {
        var own = XElement.Load(file);
        var theme = new SkillForgeTheme();
        foreach (var field in typeof(SkillForgeTheme).GetFields())
            if (field.GetValue(theme) is Color colour)
                colours[field.Name] = $"{((string?)own.Attribute(field.Name) is { } text ? Color.Parse(text) : colour)}"[..7];
    }

    public string Fill(string drawing, string file) => Named.Replace(drawing, name =>
        colours.TryGetValue(name.Groups[1].Value, out string? colour) ? colour
            : throw new ContentException(file, $"there is no colour {name}"));

    /// <summary>All of them, to see whether one has changed.</summary>
    public override string ToString() => string.Join(' ', colours);

    [GeneratedRegex("\\{(\\w+)\\}")]
    private static partial Regex Named { get; }
}
