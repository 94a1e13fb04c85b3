using System.Text;
using System.Text.RegularExpressions;

namespace Everglow.Social;

/// <summary>One way to read a text: its letters, without what a reader skips between them.</summary>
sealed partial class Reading
{
    // Each of the first ones is written in place of the letter below it.
    const string Signs = "@$!|¡¦01345", SignLetters = "asiiiioieas", Vowels = "aeiouy";

    [GeneratedRegex("(?<=[a-z])(?>[@$!|¡¦01345]+)(?=[a-z])|(?<![@$])(?>[@$]+)(?=[a-z])|(?<=[a-z])[@$]+",
        RegexOptions.IgnoreCase | RegexOptions.CultureInvariant)]
    private static partial Regex SignsInWords { get; }

    [GeneratedRegex(@"(\p{L})\1\1", RegexOptions.IgnoreCase | RegexOptions.CultureInvariant)]
    private static partial Regex Stretched { get; }

    readonly string source;
    readonly bool joinsWords;

    /// <summary>In lower case.</summary>
    public string Text { get; }

    /// <summary>Where each character of the text stands in what is read.</summary>
    public List<int> Places { get; }

    /// <param name="joinsWords">Whether blanks are skipped too.</param>
    /// <param name="longest">What is left of three or more equal letters.</param>
    Reading(string source, bool joinsWords = false, int longest = int.MaxValue)
    {
        (this.source, this.joinsWords, Places) = (source.ToLowerInvariant(), joinsWords, new(source.Length));
        var text = new StringBuilder(source.Length);
        for (int i = 0, start = 0, end = 0; i < source.Length; i++)
        {
            char letter = this.source[i];
            if (i == end)
                for (start = i; end < source.Length && this.source[end] == letter;) end++;
            if (IsSkipped(letter) || IsStray(i) || joinsWords && char.IsWhiteSpace(letter)) continue;
            if (i - start >= longest && end - start > 2 && char.IsLetter(letter)) continue;
            text.Append(letter);
            Places.Add(i);
        }
        Text = text.ToString();
    }

    /// <summary>All ways to read a text, the plain one first.</summary>
    public static IEnumerable<Reading> All(string text)
    {
        yield return new(text);
        yield return new(text, joinsWords: true);
        string letters = SignsAsLetters(text);
        if (letters != text) yield return new(letters);
        if (!Stretched.IsMatch(letters)) yield break;
        yield return new(letters, longest: 1);
        yield return new(letters, longest: 2);
    }

    /// <summary>The text with "shop" for "$h0p".</summary>
    public static string SignsAsLetters(string text) =>
        SignsInWords.Replace(text, static signs => string.Concat(signs.Value.Select(static sign => SignLetters[Signs.IndexOf(sign)])));

    public static string WithoutMarks(string text) => string.Concat(text.Where(static letter => !IsSkipped(letter)));

    /// <summary>Marks and emoji.</summary>
    static bool IsSkipped(char letter) => char.IsPunctuation(letter) || char.IsSymbol(letter) || char.GetUnicodeCategory(letter)
        is UnicodeCategory.Surrogate or UnicodeCategory.ModifierLetter or UnicodeCategory.SpacingCombiningMark;

    /// <summary>Whether a single letter of another alphabet stands between Latin ones, and looks like none.</summary>
    bool IsStray(int at) => source[at] > 127 && IsLatin(source, at - 1) && IsLatin(source, at + 1);

    /// <summary>Whether a reader sees a word between these characters of the text, and not parts of others.</summary>
    /// <param name="whole">Whether it has to stand alone.</param>
    public bool Shows(int start, int end, bool whole)
    {
        var (first, last) = (Places[start], Places[end - 1]);
        if (joinsWords) return IsTorn(first, last, whole);
        if (TakesLetter(start, 1) || TakesLetter(end - 1, -1)) return false;
        if (!whole || !IsLatin(Text, start - 1) && !IsLatin(Text, end)) return true;
        // Marks end a word, unless it has some itself.
        return !IsLatin(source, first - 1) && !IsLatin(source, last + 1) && !source[first..(last + 1)].Any(IsSkipped);
    }

    static bool IsLatin(string text, int at) => at >= 0 && at < text.Length && char.IsAsciiLetter(text[at]);

    /// <summary>Whether a slash gives the letter at one end to the word beside it, as in "boss/hits".</summary>
    bool TakesLetter(int end, int inward)
    {
        int outer = end - inward, between = Places[end] + inward;
        return IsLatin(Text, outer) && Places[outer] == Places[end] - inward && source[between] is '/' or '|';
    }

    /// <summary>Whether blanks tear a word apart, as in "w o r d" or "wo rd". Two pieces with vowels may be words themselves.</summary>
    bool IsTorn(int first, int last, bool whole)
    {
        if (IsInWord(first - 1) || IsInWord(last + 1)) return false;
        string torn = source[first..(last + 1)];
        string[] pieces = string.Concat(torn.Select(static letter => IsSkipped(letter) ? ' ' : letter))
            .Split((char[]?)null, StringSplitOptions.RemoveEmptyEntries);
        if (pieces.Length < 2) return false;
        if (pieces.All(static piece => piece.Length == 1)) return !whole || !IsSpelled(first - 2) && !IsSpelled(last + 2);
        // A unit or a name may be a single letter: "in 5 s hit it".
        if (torn.Any(IsSkipped) || whole && pieces.Any(static piece => piece.Length == 1)) return false;
        for (int i = 1; i < pieces.Length; i++)
            if (HasVowel(pieces[i - 1]) && HasVowel(pieces[i])) return false;
        return true;
    }

    bool IsInWord(int at) => at >= 0 && at < source.Length && char.IsLetterOrDigit(source[at]);

    /// <summary>Whether a letter stands alone, as those of a word that somebody spells.</summary>
    bool IsSpelled(int at) => IsLatin(source, at) && !IsInWord(at - 1) && !IsInWord(at + 1);

    static bool HasVowel(string piece) => piece.AsSpan().IndexOfAny(Vowels) >= 0;
}
