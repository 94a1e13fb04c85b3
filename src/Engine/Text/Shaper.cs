using System.Globalization;
using System.Runtime.InteropServices;
using HarfBuzzSharp;
using SkiaSharp;
using Buffer = HarfBuzzSharp.Buffer;

namespace Everglow.Engine.Text;

/// <summary>Positions glyphs by the font's own rules: kerning, and scripts whose letters change their form beside each other.</summary>
sealed class Shaper
{
    static readonly Feature[] Plain = [new(Tag.Parse("liga"), 0), new(Tag.Parse("clig"), 0), new(Tag.Parse("calt"), 0)];

    static readonly Feature[] EvenDigits = [new(Tag.Parse("lnum"), 1), new(Tag.Parse("tnum"), 1)];

    readonly Dictionary<uint, float> pairs = [];
    readonly Buffer buffer = new();
    readonly Func<Face> open;
    readonly List<Blob> blobs = [];     // the native library reads from them, and from the face, as long as the font exists
    HarfBuzzSharp.Font? font;
    Face? face;
    float em;

    /// <param name="file">The font file; must not move in memory.</param>
    public Shaper(byte[] file) =>
        open = () => new(Keep(new(Marshal.UnsafeAddrOfPinnedArrayElement(file, 0), file.Length, MemoryMode.ReadOnly)), 0);

    /// <summary>Reads only the tables that it needs: some fonts of the system are very large.</summary>
    public Shaper(SKTypeface typeface) => open = () => new((_, tag) => Keep(Table(typeface, tag)));

    HarfBuzzSharp.Font Font
    {
        get
        {
            if (font != null) return font;
            face = open();
            em = face.UnitsPerEm;
            font = new(face);
            font.SetScale(face.UnitsPerEm, face.UnitsPerEm);
            font.SetFunctionsOpenType();
            return font;
        }
    }

    Blob Keep(Blob blob)
    {
        blobs.Add(blob);
        return blob;
    }

    static unsafe Blob Table(SKTypeface typeface, uint tag)
    {
        if (!typeface.TryGetTableData(tag, out byte[] table)) return Blob.Empty;
        fixed (byte* start = table) return new((nint)start, table.Length, MemoryMode.Duplicate);
    }

    /// <summary>Whether a character belongs to a script that needs shaping.</summary>
    public static bool Needs(int rune) => rune >= 0x300 && IsJoined(rune);

    static bool IsJoined(int rune) =>
        rune is < 0x370 or >= 0x483 and < 0x48a or >= 0x591 and < 0x10a0 or >= 0x1100 and < 0x1200
            or >= 0x1700 and < 0x1e00 or >= 0x20d0 and < 0x2100 or 0x3099 or 0x309a or >= 0xa800 and < 0xac00
            or >= 0xfe20 and < 0xfe30 or >= 0x10a00 and < 0x12000 or >= 0x1e800 and < 0x1f000;

    public static bool IsMark(int rune) =>
        CharUnicodeInfo.GetUnicodeCategory(rune) is UnicodeCategory.NonSpacingMark or UnicodeCategory.EnclosingMark;

    /// <summary>The kerning of two characters in em.</summary>
    public float Pair(int first, int second)
    {
        if (first >= 0x2e80 || second >= 0x2e80) return 0;      // thousands of letters, all of one width
        uint key = (uint)first << 16 | (uint)second;
        if (pairs.TryGetValue(key, out float change)) return change;
        ReadOnlySpan<int> both = [first, second];
        Shape(both, Plain);
        var placed = buffer.GetGlyphPositionSpan();
        if (placed.Length == 2) change = (placed[0].XAdvance - Font.GetHorizontalGlyphAdvance(buffer.GetGlyphInfoSpan()[0].Codepoint)) / em;
        return pairs[key] = change;
    }

    /// <summary>The glyph of a digit that has the height and width of all others; the default digits of some fonts differ.</summary>
    public ushort Digit(int rune)
    {
        Shape([rune], EvenDigits);
        return (ushort)buffer.GetGlyphInfoSpan()[0].Codepoint;
    }

    /// <summary>Adds the glyphs of a word, in the order of its letters.</summary>
    public void Word(ReadOnlySpan<int> runes, bool isBack, List<ShapedGlyph> into)
    {
        Shape(runes, [], isBack ? Direction.RightToLeft : Direction.LeftToRight);
        var infos = buffer.GetGlyphInfoSpan();
        var places = buffer.GetGlyphPositionSpan();
        for (int i = 0; i < infos.Length; i++)
        {
            int at = isBack ? infos.Length - 1 - i : i;
            into.Add(new((ushort)infos[at].Codepoint, (int)infos[at].Cluster, places[at].XAdvance / em, places[at].XOffset / em,
                places[at].YOffset / em));
        }
    }

    void Shape(ReadOnlySpan<int> runes, Feature[] features, Direction direction = Direction.LeftToRight)
    {
        buffer.ClearContents();
        buffer.AddUtf32(runes);
        buffer.GuessSegmentProperties();
        buffer.Direction = direction;
        Font.Shape(buffer, features);
    }
}

/// <summary>One glyph of a shaped word; lengths in em.</summary>
readonly record struct ShapedGlyph(ushort Id, int Character, float Advance, float X, float Y);
