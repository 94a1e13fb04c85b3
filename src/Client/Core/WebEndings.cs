using System.Collections.Frozen;

namespace Everglow.Core;

/// <summary>The endings of web addresses.</summary>
public sealed class WebEndings
{
    public string[] Clear = [];
    /// <summary>Sentences begin with them too, and players forget the space after a full stop. So they count only with a path.</summary>
    public string[] AlsoWords = [];

    static FrozenDictionary<string, bool>? current;

    /// <summary>All endings, and whether they count without a path.</summary>
    static FrozenDictionary<string, bool> Current =>
        (current ??= Library.Load<WebEndings>("Data/WebEndings")?.Combine()) ?? FrozenDictionary<string, bool>.Empty;

    FrozenDictionary<string, bool> Combine() =>
        Clear.Select(static ending => KeyValuePair.Create(ending, true))
            .Concat(AlsoWords.Select(static ending => KeyValuePair.Create(ending, false)))
            .ToFrozenDictionary(StringComparer.OrdinalIgnoreCase);

    /// <summary>Whether a text holds an address such as "example.com". Reads each letter once, because players write the text.</summary>
    /// <param name="needPath">Whether all endings count only with a path.</param>
    public static bool AreIn(ReadOnlySpan<char> text, bool needPath = false)
    {
        var endings = Current.GetAlternateLookup<ReadOnlySpan<char>>();
        for (int start = 1, end; start < text.Length; start = end + 1)
        {
            for (end = start; end < text.Length && char.IsLetter(text[end]);) end++;
            if (text[start - 1] != '.' || start < 2) continue;
            // "lamps .gg/AbCd" is read as an address too. Without a path it may be a sentence with its blank in the wrong place.
            bool isApart = char.IsWhiteSpace(text[start - 2]);
            if (!isApart && !char.IsLetterOrDigit(text[start - 2])) continue;
            var rest = text[end..];
            if (rest is [var next, ..] && (char.IsDigit(next) || next == '_')) continue;
            if (endings.TryGetValue(text[start..end], out bool isClear) && (isClear && !needPath && !isApart || BeginsWithPath(rest)))
                return true;
        }
        return false;
    }

    /// <summary>Whether an address goes on with a page, such as "/AbCd", "/+AbCd" or ":443/AbCd".</summary>
    static bool BeginsWithPath(ReadOnlySpan<char> rest)
    {
        if (rest is ['.', ..]) rest = rest[1..];
        if (rest is [':', ..]) rest = rest[1..].TrimStart("0123456789");
        if (rest is not ['/' or '\\', ..]) return false;
        foreach (char letter in rest)
        {
            if (char.IsWhiteSpace(letter)) return false;
            if (char.IsLetterOrDigit(letter)) return true;
        }
        return false;
    }
}
