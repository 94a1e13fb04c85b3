using System.Text.RegularExpressions;

namespace Everglow.Core;

/// <summary>Takes the tags of labels and of web pages out of texts that others have written.</summary>
static partial class TextTags
{
    const string Plain = "b|big|br|center|div|em|h[1-6]|hr|i|li|nobr|noparse|ol|p|s|small|span|strong|sub|sup|u|ul",
        // These are tags only with a value: "/dye <color>" tells players what to type.
        Valued = "a|align|alpha|color|font|img|indent|line-height|line-indent|link|mark|pos|size|space|sprite|voffset";

    /// <summary>What stands between the brackets of a tag.</summary>
    [GeneratedRegex($@"^\s*(/\s*({Plain}|{Valued})\s*$|({Plain})([\s/=]|$)|({Valued})\b[^=]*=)",
        RegexOptions.IgnoreCase | RegexOptions.CultureInvariant | RegexOptions.ExplicitCapture)]
    private static partial Regex Tag { get; }

    /// <summary>The beginning of a text that is too long, without half a tag at its end.</summary>
    public static string Cut(string text, int longest)
    {
        string begin = Util.Cut(text, longest);
        int open = begin.LastIndexOfAny(['<', '>']);
        return (open >= 0 && begin[open] == '<' ? begin[..open] : begin) + "…";
    }

    /// <remarks>Nothing is read twice, however many brackets there are; and what stands around a tag forms no new one.</remarks>
    public static string Remove(string text)
    {
        char[] kept = new char[text.Length];
        int length = 0;
        foreach (char letter in text)
        {
            int start = letter == '>' ? kept.AsSpan(0, length).LastIndexOfAny('<', '>') : -1;
            if (start >= 0 && kept[start] == '<' && Tag.IsMatch(kept.AsSpan((start + 1)..length))) length = start;
            else kept[length++] = letter;
        }
        return new(kept, 0, length);
    }
}
