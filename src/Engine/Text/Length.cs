/*
 * Holds a number with its unit as written in a tag, and resolves it once the font size and the
 * full extent are known.
 */
using System.Globalization;

namespace Everglow.Engine.Text;

enum LengthUnit : byte { Units, Em, Percent }

/// <summary>A length in a tag: in units, in em, or in per cent.</summary>
readonly record struct Length(float Value, LengthUnit Unit)
{
    /// <summary>
    /// With em 20 and whole 200, 1.5em gives 30 and 50% gives 100.
    /// </summary>
    public float In(float em, float whole) => Unit switch
    {
        LengthUnit.Em => Value * em,
        LengthUnit.Percent => Value / 100 * whole,
        _ => Value,
    };

    public static bool TryParse(ReadOnlySpan<char> text, out Length length)
    {
        var unit = text.EndsWith("em", StringComparison.OrdinalIgnoreCase) ? LengthUnit.Em : text.EndsWith("%") ? LengthUnit.Percent
            : LengthUnit.Units;
        if (unit == LengthUnit.Em || text.EndsWith("px", StringComparison.OrdinalIgnoreCase)) text = text[..^2];
        else if (unit == LengthUnit.Percent) text = text[..^1];
        // Empty text, infinity and NaN fail; length is set even then, so callers must check the
        // result.
        bool isNumber = float.TryParse(text, NumberStyles.Float, null, out float value) && float.IsFinite(value);
        length = new(value, unit);
        return isNumber;
    }
}
