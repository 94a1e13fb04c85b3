using System.Buffers;
using System.Text;
using System.Text.RegularExpressions;
using Everglow.Engine.Text;

namespace Everglow.Social;

/// <summary>Reads a text as an eye does, which compares shapes and does not notice what has none.</summary>
static partial class SeenText
{
    // Each stands above the Latin letter that the game's fonts draw like it.
    const string Greek = "ΑΒΕΖΗΙΚΜΝΟΡΤΥΧͿϺνουϳαρι", Cyrillic = "АВЕКМНОРСТХЅІЈҮӀԌԚԜаеорсухѕіјһӏԁԛԝ",
        AsGreek = "ABEZHIKMNOPTYXJMvoujapi", AsCyrillic = "ABEKMHOPCTXSIJYIGQWaeopcyxsijhldqw";
    // Their accents belong to the letter.
    const string Struck = "ŁłØøĐđĦħŦŧıǥɠɓɗƙƥɱƈƭɦɍɇ",
        Whole = "LlOoDdHhTtiggbdkpmcthre";
    // No language has them in its words.
    const string Masks = "ƒɡℊℓſ․∕⁄ɢɪʀʙʜʟɴʏɑɩʰʲʷʸˡˢˣⁿ",
        Unmasked = "fggls.//girbhlnyaihjwylsxn";

    static readonly SearchValues<char> foreign = SearchValues.Create(Greek + Cyrillic);
    static readonly SearchValues<char> latin = SearchValues.Create("abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ");

    [GeneratedRegex(@"\p{L}+")] private static partial Regex Words { get; }

    /// <summary>The text without what is invisible, and with plain signs for those that only imitate them.</summary>
    public static string Of(string text)
    {
        if (Ascii.IsValid(text)) return text;
        var seen = new StringBuilder(text.Length);
        foreach (char letter in Accents.Join(text)) Append(seen, letter);
        string plain = seen.ToString();
        if (!plain.AsSpan().ContainsAny(foreign) || !plain.AsSpan().ContainsAny(latin)) return plain;
        // Nobody mixes alphabets within a word.
        return Words.Replace(plain, static word =>
            word.ValueSpan.ContainsAny(latin) ? string.Concat(word.Value.Select(ToLatin)) : word.Value);
    }

    /// <summary>The same with Latin letters for all that look like them, and without accents.</summary>
    /// <remarks>Harmless words may turn into others, such as the French "là".</remarks>
    public static string Shapes(string seen) => Ascii.IsValid(seen) ? seen : string.Concat(seen.Select(Shape));

    /// <summary>Adds what the eye sees of one character: nothing, or its shape.</summary>
    public static void AppendShape(StringBuilder to, char letter) => Append(to, Shape(letter));

    static void Append(StringBuilder to, char letter)
    {
        if (char.IsAscii(letter)) to.Append(letter);
        else if (letter is 'ﬁ' or 'ﬂ') to.Append(letter == 'ﬁ' ? "fi" : "fl");
        else if (letter is >= '！' and <= '～') to.Append((char)(letter - '！' + '!'));
        else if (!IsUnseen(letter)) to.Append(Masks.IndexOf(letter) is >= 0 and var at ? Unmasked[at] : letter);
    }

    static char ToLatin(char letter) =>
        Greek.IndexOf(letter) is >= 0 and var greek ? AsGreek[greek]
            : Cyrillic.IndexOf(letter) is >= 0 and var cyrillic ? AsCyrillic[cyrillic] : letter;

    static char Shape(char letter) =>
        char.IsAscii(letter) || char.IsSurrogate(letter) ? letter
            : Struck.IndexOf(letter) is >= 0 and var at ? Whole[at] : ToLatin(Accents.Base(letter));

    static bool IsUnseen(char letter) => letter switch
    {
        // Narrow blanks, fillers for Korean letters, and the empty pattern of Braille.
        '\u2006' or >= '\u2008' and <= '\u200A' or '\u202F' or '\u115F' or '\u1160' or '\u3164' or '\uFFA0' or '\u2800' => true,
        _ => char.GetUnicodeCategory(letter) is UnicodeCategory.Format or UnicodeCategory.Control
            or UnicodeCategory.NonSpacingMark or UnicodeCategory.EnclosingMark,
    };
}
