using System.Numerics;
using System.Reflection;
using System.Text.RegularExpressions;

namespace Everglow.Engine.Resources;

/// <summary>The data that a template names as its theme, whose values it writes as {name}.</summary>
sealed partial class Theme(object data)
{
    [GeneratedRegex(@"\{(\w+)\}")]
    private static partial Regex Named { get; }

    /// <summary>The value itself, if the text is nothing but a name.</summary>
    public object? Whole(string text) => Named.Match(text) is { Success: true } name && name.Length == text.Length ? Get(name) : null;

    /// <summary>Puts the values where their names are written.</summary>
    public string Fill(string text) => Named.Replace(text, name => Get(name) switch
    {
        Vector2 pair => $"{pair.X} {pair.Y}",
        var value => $"{value}",
    });

    object? Get(Match match)
    {
        const BindingFlags Own = BindingFlags.Instance | BindingFlags.Public;
        string name = match.Groups[1].Value;
        var type = data.GetType();
        if (type.GetField(name, Own) is { } field) return field.GetValue(data);
        if (type.GetProperty(name, Own) is { } property) return property.GetValue(data);
        var known = type.GetMembers(Own).Select(static it => it.Name);
        throw new FormatException($"{type.Name} has no value '{name}'.{Suggest.From(name, known)}");
    }
}
