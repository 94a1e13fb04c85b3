using System.Buffers;
using System.Text;
using System.Text.RegularExpressions;
using Everglow.Engine.Text;

namespace Everglow.Social;

/// <summary>Reads a text as an eye does, which compares shapes and does not notice what has none.</summary>
static partial class SeenText
{
    // Upside down, each of the first ones looks like the one below it. Whoever writes so begins with the last letter.
    const string Turned = "ɐǝɟƃᵷɥᴉɾʞɯɹʇʌʍʎɔıןꞁ˙ndubpq69",
        Upright = "aefgghijkmrtvwycill.upnqdb96";

    // The same in a mirror.
    const string Mirrored = "ꟻʇꓘʞƆɔƧƨꙄꙅƎɘᗡꟼᴎИиЯяɿɒǫƚʜbdpq",
        Straight = "ffkkccsssseedpnnnrrragthdbqp";

    static readonly SearchValues<char> onlyTurned = SearchValues.Create("ɐɟƃᵷɥᴉɾʞɯɹʇʌʍʎ");
    static readonly SearchValues<char> onlyMirrored = SearchValues.Create("ꟻʇꓘʞƆƧƨꙄꙅɘᗡꟼᴎɿɒƚ");
    static readonly SearchValues<char> latin = SearchValues.Create("abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ");

    [GeneratedRegex(@"[\p{L}\p{Nd}\p{Nl}]+")] private static partial Regex Words { get; }

    // Full stops of other scripts, other dots, and zeros that look like one. Their own texts do not have them between Latin letters.
    [GeneratedRegex("(?<=[a-zA-Z0-9])(?:[。｡٠۰ꓸ܁܂꘎۔•∙⋅‧・᛫●◦▪]|·(?![lL]))(?=[a-zA-Z])")] private static partial Regex StrangeDots { get; }

    /// <summary>The text without what is invisible, and with plain signs for those that only imitate them.</summary>
    public static string Of(string text) => Ascii.IsValid(text) ? text : Of(Accents.Join(text), null);

    /// <param name="places">Gets the place in the text for each character of the result.</param>
    public static string Of(string text, List<int>? places)
    {
        var seen = new StringBuilder(text.Length);
        int at = 0;
        foreach (var sign in text.EnumerateRunes())
        {
            Append(seen, sign);
            while (places?.Count < seen.Length) places.Add(at);
            at += sign.Utf16SequenceLength;
        }
        string plain = seen.ToString();
        if (Ascii.IsValid(plain) || !plain.AsSpan().ContainsAny(latin)) return plain;
        // Nobody mixes alphabets within a word.
        plain = Words.Replace(plain, static word => Ascii.IsValid(word.ValueSpan) || !word.ValueSpan.ContainsAny(latin) ? word.Value
            : string.Concat(word.Value.Select(LookAlikes.BesideLatin)));
        return StrangeDots.Replace(plain, ".");
    }

    /// <summary>The same with Latin letters for all that look like them, and without accents.</summary>
    /// <remarks>Harmless words may turn into others, such as the French "là".</remarks>
    public static string Shapes(string seen) => Ascii.IsValid(seen) ? seen : string.Concat(seen.Select(Shape));

    /// <summary>What somebody reads who turns a text upside down, or in a mirror, if it has letters that are written for that.</summary>
    public static IEnumerable<string> TurnedOver(string text)
    {
        if (text.AsSpan().ContainsAny(onlyTurned)) yield return Backwards(text, Turned, Upright);
        if (text.AsSpan().ContainsAny(onlyMirrored)) yield return Backwards(text, Mirrored, Straight);
    }

    static string Backwards(string text, string strange, string plain)
    {
        char[] turned = [.. text.Select(letter => strange.IndexOf(letter) is >= 0 and var at ? plain[at] : letter)];
        Array.Reverse(turned);
        return new(turned);
    }

    static void Append(StringBuilder to, Rune sign)
    {
        if (sign.IsAscii) to.Append((char)sign.Value);
        else if (sign.Value is >= '！' and <= '～') to.Append((char)(sign.Value - '！' + '!'));
        else if (LookAlikes.Anywhere(sign) is { } read) to.Append(read);
        else if (!IsUnseen(sign)) to.Append(sign);
    }

    static char Shape(char letter) =>
        char.IsAscii(letter) || char.IsSurrogate(letter) ? letter : LookAlikes.Alone(Accents.Base(letter));

    static bool IsUnseen(Rune sign) => sign.Value switch
    {
        // Narrow blanks, and the empty pattern of Braille.
        0x2006 or >= 0x2008 and <= 0x200A or 0x202F or 0x2800 => true,
        _ => Unseen.Is(sign.Value) || Rune.GetUnicodeCategory(sign) is UnicodeCategory.Format or UnicodeCategory.Control
            or UnicodeCategory.NonSpacingMark or UnicodeCategory.EnclosingMark,
    };
}
