using System.Runtime.InteropServices;
using HarfBuzzSharp;
using Buffer = HarfBuzzSharp.Buffer;

namespace Everglow.Engine.Text;

/// <summary>Positions glyphs by the font's own rules: kerning, and scripts whose letters change their form beside each other.</summary>
/// <param name="file">The font file; must not move in memory.</param>
sealed class Shaper(byte[] file)
{
    static readonly Feature[] Plain = [new(Tag.Parse("liga"), 0), new(Tag.Parse("clig"), 0), new(Tag.Parse("calt"), 0)];

    static readonly Feature[] EvenDigits = [new(Tag.Parse("lnum"), 1), new(Tag.Parse("tnum"), 1)];

    readonly Dictionary<uint, float> pairs = [];
    readonly Buffer buffer = new();
    HarfBuzzSharp.Font? font;
    Blob? blob;     // the native library reads from it, from the face and from the file as long as it exists
    Face? face;
    float em;

    HarfBuzzSharp.Font Font
    {
        get
        {
            if (font != null) return font;
            blob = new(Marshal.UnsafeAddrOfPinnedArrayElement(file, 0), file.Length, MemoryMode.ReadOnly);
            face = new(blob, 0);
            em = face.UnitsPerEm;
            font = new(face);
            font.SetScale(face.UnitsPerEm, face.UnitsPerEm);
            font.SetFunctionsOpenType();
            return font;
        }
    }

    /// <summary>Whether a character belongs to a script that needs shaping.</summary>
    public static bool Needs(int rune) =>
        rune is >= 0x300 and < 0x370 or >= 0x483 and < 0x48a or >= 0x591 and < 0x10a0 or >= 0x1100 and < 0x1200
            or >= 0x1700 and < 0x1e00 or >= 0x20d0 and < 0x2100;

    /// <summary>The kerning of two characters in em.</summary>
    public float Pair(int first, int second)
    {
        if (first > 0xffff || second > 0xffff) return 0;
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

    /// <summary>Adds the glyphs of a word, from left to right.</summary>
    public void Word(ReadOnlySpan<int> runes, List<ShapedGlyph> into)
    {
        Shape(runes, []);
        var infos = buffer.GetGlyphInfoSpan();
        var places = buffer.GetGlyphPositionSpan();
        for (int i = 0; i < infos.Length; i++)
            into.Add(new((ushort)infos[i].Codepoint, (int)infos[i].Cluster, places[i].XAdvance / em, places[i].XOffset / em,
                places[i].YOffset / em));
    }

    void Shape(ReadOnlySpan<int> runes, Feature[] features)
    {
        buffer.ClearContents();
        buffer.AddUtf32(runes);
        buffer.GuessSegmentProperties();
        Font.Shape(buffer, features);
    }
}

/// <summary>One glyph of a shaped word; lengths in em.</summary>
readonly record struct ShapedGlyph(ushort Id, int Character, float Advance, float X, float Y);
