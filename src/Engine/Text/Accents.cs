using System.Globalization;
using System.Text;
using HarfBuzzSharp;

namespace Everglow.Engine.Text;

/// <summary>Letters and their accents. The runtime knows them only with data of the system, which the game does without.</summary>
public static class Accents
{
    static UnicodeFunctions Unicode => UnicodeFunctions.Default;

    public static bool IsAccent(char letter) => letter >= 0x300 && char.GetUnicodeCategory(letter) == UnicodeCategory.NonSpacingMark;

    /// <summary>Makes each letter one character with the accents behind it, which some systems and keyboards write apart.</summary>
    public static string Join(string text)
    {
        if (!text.Any(IsAccent)) return text;
        var runes = new List<int>(text.Length);
        foreach (var rune in text.EnumerateRunes()) Split(rune.Value, runes);
        var joined = new StringBuilder(text.Length);
        for (int at = 0; at < runes.Count;)
        {
            int letter = runes[at++], end = at;
            while (end < runes.Count && Class(runes[end]) != 0) end++;
            var loose = new List<int>();
            foreach (int accent in runes[at..end].OrderBy(Class))
                // One that could not join keeps others of its place from overtaking it.
                if ((loose.Count == 0 || Class(loose[^1]) != Class(accent)) && Unicode.TryCompose(letter, accent, out int whole))
                    letter = whole;
                else loose.Add(accent);
            at = end;
            // Letters of some scripts consist of others.
            while (loose.Count == 0 && at < runes.Count && Class(runes[at]) == 0 && Unicode.TryCompose(letter, runes[at], out int both))
                (letter, at) = (both, at + 1);
            joined.Append(new Rune(letter));
            foreach (int accent in loose) joined.Append(new Rune(accent));
        }
        return joined.ToString();
    }

    /// <summary>The letter without its accents.</summary>
    public static char Base(char letter)
    {
        int first = letter;
        while (Unicode.TryDecompose(first, out int next, out _)) first = next;
        return first <= char.MaxValue ? (char)first : letter;
    }

    static int Class(int rune) => (int)Unicode.GetCombiningClass(rune);

    static void Split(int rune, List<int> into)
    {
        if (!Unicode.TryDecompose(rune, out int first, out int second))
        {
            into.Add(rune);
            return;
        }
        Split(first, into);
        if (second != 0) into.Add(second);
    }
}
