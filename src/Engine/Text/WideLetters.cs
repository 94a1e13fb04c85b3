using System.Buffers;

namespace Everglow.Engine.Text;

/// <summary>Chinese, Japanese and Korean letters, which are as wide as they are high.</summary>
static class WideLetters
{
    static readonly SearchValues<char> NeverFirst = SearchValues.Create("、。，．・：；？！）］｝〉》」』】〕〗ゝゞ々ーぁぃぅぇぉっゃゅょゎァィゥェォッャュョヮヵヶ"
        + ",.:;?!)]}…‥”’%");
    static readonly SearchValues<char> NeverLast = SearchValues.Create("（［｛〈《「『【〔〖([{“‘");

    public static bool Has(int rune) =>
        rune is >= 0x1100 and < 0x1160 or >= 0x2e80 and < 0xa4d0 or >= 0xac00 and < 0xd7a4 or >= 0xf900 and < 0xfb00
            or >= 0xfe30 and < 0xfe70 or >= 0xff01 and < 0xff61 or >= 0x1b000 and < 0x1b300 or >= 0x20000 and < 0x3fffe;

    /// <summary>Whether a line may end between two characters: Chinese and Japanese words have no spaces between them.</summary>
    public static bool MayPart(int last, int next) => (last >= 0x2e80 || next >= 0x2e80) && MayPartWide(last, next);

    static bool MayPartWide(int last, int next) =>
        next > ' ' && (IsWithoutSpaces(last) || IsWithoutSpaces(next))
            && !IsIn(NeverFirst, next) && !IsIn(NeverLast, last);

    static bool IsWithoutSpaces(int rune) => rune is >= 0x2e80 and not (>= 0xac00 and < 0xd7a4) && Has(rune);

    static bool IsIn(SearchValues<char> signs, int rune) => rune <= char.MaxValue && signs.Contains((char)rune);
}
