using System.Collections;
using System.Globalization;
using System.Numerics;
using Everglow.Engine.Core;
using Everglow.Engine.Scene;

namespace Everglow.Engine.Resources;

/// <summary>Turns the texts of templates into values.</summary>
static class ValueReader
{
    /// <summary>Reads a value that stands in the text itself; content and references are not among them.</summary>
    /// <returns>Whether the type is one that texts can hold.</returns>
    public static bool TryRead(string text, Type type, out object? value)
    {
        value = null;
        if (Nullable.GetUnderlyingType(type) is { } inner)
            return text == "" || TryRead(text, inner, out value);
        if (type == typeof(string)) value = text;
        else if (type == typeof(bool)) value = text.Trim() switch { "true" or "1" => true, "false" or "0" => false, _ => throw Not(text, "true or false") };
        else if (type == typeof(float)) value = Number(text);
        else if (type == typeof(double)) value = double.Parse(text, NumberStyles.Float, CultureInfo.InvariantCulture);
        else if (type == typeof(int)) value = int.Parse(text, NumberStyles.AllowLeadingSign | NumberStyles.AllowLeadingWhite | NumberStyles.AllowTrailingWhite, CultureInfo.InvariantCulture);
        else if (type == typeof(uint)) value = uint.TryParse(text, CultureInfo.InvariantCulture, out uint number) ? number : LayerMask(text);
        else if (type == typeof(long)) value = long.Parse(text, CultureInfo.InvariantCulture);
        else if (type == typeof(byte)) value = byte.Parse(text, CultureInfo.InvariantCulture);
        else if (type == typeof(char)) value = text.Length == 1 ? text[0] : throw Not(text, "one letter");
        else if (type.IsEnum) value = EnumOf(text, type);
        else if (type == typeof(Color)) value = Color.TryParse(text, out var color) ? color : throw Not(text, "a colour");
        else if (type == typeof(Curve)) value = Curve.Parse(text);
        else if (type == typeof(Vector2)) value = Numbers(text, 2, 2) is var a ? new Vector2(a[0], a[1]) : default;
        else if (type == typeof(Vector3)) value = Numbers(text, 2, 3) is var b ? new Vector3(b[0], b[1], b.Length > 2 ? b[2] : 0) : default;
        else if (type == typeof(Vector4)) value = Numbers(text, 4, 4) is var c ? new Vector4(c[0], c[1], c[2], c[3]) : default;
        else if (type == typeof(Rect)) value = Numbers(text, 4, 4) is var d ? new Rect(d[0], d[1], d[2], d[3]) : default;
        else if (type == typeof(DateTime)) value = DateTime.Parse(text, CultureInfo.InvariantCulture);
        else return false;
        return true;
    }

    public static float Number(string text) =>
        float.TryParse(text, NumberStyles.Float, CultureInfo.InvariantCulture, out float number) ? number : throw Not(text, "a number");

    /// <summary>Reads numbers parted by blanks.</summary>
    public static float[] Numbers(string text, int least, int most)
    {
        var parts = text.Split((char[]?)null, StringSplitOptions.RemoveEmptyEntries);
        if (parts.Length < least || parts.Length > most) throw Not(text, least == most ? $"{least} numbers" : $"{least} to {most} numbers");
        return Array.ConvertAll(parts, Number);
    }

    static object EnumOf(string text, Type type)
    {
        if (Enum.TryParse(type, text.Replace('|', ','), false, out object? value)) return value!;
        throw new FormatException($"{type.Name} has no '{text}'.{Suggest.From(text, Enum.GetNames(type))}");
    }

    static uint LayerMask(string text)
    {
        uint mask = 0;
        foreach (string part in text.Split('|'))
        {
            int layer = Layers.Find(part.Trim());
            if (layer < 0) throw new FormatException($"there is no layer '{part.Trim()}'.{Suggest.From(part, Layers.Names)}");
            mask |= 1u << layer;
        }
        return mask;
    }

    static FormatException Not(string text, string what) => new($"'{text}' is not {what}");

    /// <summary>What a list or array holds, or null.</summary>
    public static Type? EntryType(Type type) =>
        type.IsArray ? type.GetElementType()
        : type.IsGenericType && typeof(IList).IsAssignableFrom(type) ? type.GetGenericArguments()[0] : null;
}

/// <summary>Finds the name that somebody may have meant.</summary>
static class Suggest
{
    public static string From(string wrong, IEnumerable<string> known)
    {
        string? best = null;
        int least = Math.Max(2, wrong.Length / 3) + 1;
        foreach (string name in known)
        {
            int distance = Distance(wrong, name);
            if (distance < least) (least, best) = (distance, name);
        }
        return best == null ? "" : $" Did you mean '{best}'?";
    }

    static int Distance(string a, string b)
    {
        var row = new int[b.Length + 1];
        for (int j = 0; j < row.Length; j++) row[j] = j;
        for (int i = 1; i <= a.Length; i++)
        {
            int corner = row[0];
            row[0] = i;
            for (int j = 1; j <= b.Length; j++)
            {
                int change = corner + (char.ToLowerInvariant(a[i - 1]) == char.ToLowerInvariant(b[j - 1]) ? 0 : 1);
                corner = row[j];
                row[j] = Math.Min(change, Math.Min(row[j], row[j - 1]) + 1);
            }
        }
        return row[^1];
    }
}
