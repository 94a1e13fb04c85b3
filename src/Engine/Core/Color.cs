/*
 * Holds a colour as four floats and converts it between text, packed integers and vectors. Text
 * goes through TryParse, which turns a name or hex digits into one 0xRRGGBBAA number and lets
 * FromRgba split it. In the other direction, Packed gives premultiplied bytes for vertices, while
 * ToString writes the parts as they are. The floats may lie outside 0 to 1; only the conversions
 * to bytes clamp them.
 */
using System.Globalization;
using System.Numerics;
using System.Runtime.CompilerServices;

namespace Everglow.Engine.Core;

/// <summary>A colour with parts from 0 to 1, not premultiplied.</summary>
public struct Color(float r, float g, float b, float a = 1) : IEquatable<Color>
{
    public float R = r, G = g, B = b, A = a;

    public static readonly Color White = new(1, 1, 1);
    public static readonly Color Black = new(0, 0, 0);
    public static readonly Color Clear = new(0, 0, 0, 0);

    /// <summary>
    /// Values are 0xRRGGBBAA, as FromRgba takes them; names match in any case.
    /// </summary>
    static readonly Dictionary<string, uint> Names = new(StringComparer.OrdinalIgnoreCase)
    {
        ["white"] = 0xffffffff, ["black"] = 0x000000ff, ["clear"] = 0x00000000, ["transparent"] = 0x00000000,
        ["red"] = 0xff0000ff, ["green"] = 0x00ff00ff, ["blue"] = 0x0000ffff, ["yellow"] = 0xffeb04ff,
        ["cyan"] = 0x00ffffff, ["aqua"] = 0x00ffffff, ["magenta"] = 0xff00ffff, ["fuchsia"] = 0xff00ffff,
        ["grey"] = 0x808080ff, ["gray"] = 0x808080ff, ["silver"] = 0xc0c0c0ff, ["orange"] = 0xffa500ff,
        ["purple"] = 0x800080ff, ["brown"] = 0xa52a2aff, ["pink"] = 0xffc0cbff, ["lime"] = 0x00ff00ff,
        ["lightblue"] = 0xadd8e6ff, ["darkblue"] = 0x0000a0ff, ["navy"] = 0x000080ff, ["teal"] = 0x008080ff,
        ["maroon"] = 0x800000ff, ["olive"] = 0x808000ff, ["gold"] = 0xffd700ff,
    };

    /// <summary>The colour 0xRRGGBBAA.</summary>
    public static Color FromRgba(uint rgba) =>
        new((rgba >> 24) / 255f, (rgba >> 16 & 255) / 255f, (rgba >> 8 & 255) / 255f, (rgba & 255) / 255f);

    /// <summary>Reads #RGB, #RGBA, #RRGGBB, #RRGGBBAA or a name.</summary>
    public static bool TryParse(ReadOnlySpan<char> text, out Color color)
    {
        text = text.Trim();
        // A failed parse leaves white in the result, not a transparent colour.
        color = White;
        if (text.IsEmpty) return false;
        if (text[0] != '#')
        {
            // Looks the span up directly, so no string is allocated for the name. This needs a
            // comparer that supports spans, as the ordinal ones do.
            if (!Names.GetAlternateLookup<ReadOnlySpan<char>>().TryGetValue(text, out uint known)) return false;
            color = FromRgba(known);
            return true;
        }
        text = text[1..];
        if (text.Length is not (3 or 4 or 6 or 8)) return false;
        // At most 8 digits get here, so the number fits into 32 bits; signs and blanks inside are
        // refused.
        if (!uint.TryParse(text, NumberStyles.AllowHexSpecifier, null, out uint hex)) return false;
        if (text.Length is 3 or 4)
        {
            if (text.Length == 3) hex = hex << 4 | 15;
            // Multiplying by 0x11 doubles a digit. #F80 is 0xF80, becomes 0xF80F with the opaque
            // alpha, and ends as 0xFF8800FF.
            hex = (hex >> 12 & 15) * 0x11000000 | (hex >> 8 & 15) * 0x110000 | (hex >> 4 & 15) * 0x1100 | (hex & 15) * 0x11;
        }
        else if (text.Length == 6) hex = hex << 8 | 255;
        color = FromRgba(hex);
        return true;
    }

    public static Color Parse(string text) => TryParse(text, out var color) ? color : throw new FormatException($"'{text}' is no colour");

    public readonly Vector4 ToVector() => new(R, G, B, A);
    /// <summary>How bright it looks, from 0 to 1.</summary>
    public readonly float Brightness => 0.3f * R + 0.59f * G + 0.11f * B;
    public readonly Color WithAlpha(float alpha) => new(R, G, B, alpha);
    public static Color Lerp(Color a, Color b, float share) => new(
        Num.Lerp(a.R, b.R, share), Num.Lerp(a.G, b.G, share), Num.Lerp(a.B, b.B, share), Num.Lerp(a.A, b.A, share));

    /// <summary>Premultiplied bytes in the order a vertex takes them (red lowest).</summary>
    public readonly uint Packed
    {
        [MethodImpl(MethodImplOptions.AggressiveInlining)]
        get
        {
            // Clamps after premultiplying, so a red of 2 at half alpha still gives a full 1.
            // Adding 0.5 makes the casts below round: (1, 0.5, 0, 0.5) becomes the bytes 128, 64,
            // 0, 128, packed as 0x80004080.
            var v = Vector4.Clamp(new Vector4(R * A, G * A, B * A, A), Vector4.Zero, Vector4.One) * 255f + new Vector4(0.5f);
            return (uint)v.X | (uint)v.Y << 8 | (uint)v.Z << 16 | (uint)v.W << 24;
        }
    }

    /// <summary>
    /// Tints part by part, alpha included, without clamping.
    /// </summary>
    public static Color operator *(Color a, Color b) => new(a.R * b.R, a.G * b.G, a.B * b.B, a.A * b.A);
    public static bool operator ==(Color a, Color b) => a.Equals(b);
    public static bool operator !=(Color a, Color b) => !a.Equals(b);
    /// <summary>
    /// Compares exactly; Num.Near is the one with a tolerance.
    /// </summary>
    public readonly bool Equals(Color other) => R == other.R && G == other.G && B == other.B && A == other.A;
    public override readonly bool Equals(object? other) => other is Color color && Equals(color);
    public override readonly int GetHashCode() => HashCode.Combine(R, G, B, A);

    static int Byte(float part) => (int)(Num.Clamp01(part) * 255 + 0.5f);
    /// <summary>
    /// TryParse reads this form back, but only to the nearest of 256 steps.
    /// </summary>
    public override readonly string ToString() => $"#{Byte(R):X2}{Byte(G):X2}{Byte(B):X2}{Byte(A):X2}";
}
