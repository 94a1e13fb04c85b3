using System.Numerics;

namespace Everglow.Editing;

/// <summary>Numbers and colours as they stand in fields. Text that makes no sense leaves the old value.</summary>
public static class FieldValue
{
    /// <returns>Whether the text is such a number. "2,5", "NaN" and what is too large are none.</returns>
    public static bool Read<T>(string text, ref T value) where T : struct, INumber<T>
    {
        if (!T.TryParse(text, NumberStyles.Float, null, out var read) || !T.IsFinite(read)) return false;
        value = read;
        return true;
    }

    /// <summary>Reads a colour with or without its "#".</summary>
    public static bool Read(string text, ref Color value)
    {
        text = text.Trim();
        if (!Color.TryParse(text, out var read) && !Color.TryParse("#" + text, out read)) return false;
        value = read;
        return true;
    }

    /// <summary>With as many digits as a float keeps exactly.</summary>
    public static string Write(double value) => value.ToString("G7");
    /// <summary>As "RRGGBB".</summary>
    public static string Write(Color value) => value.ToString()[1..7];
}
