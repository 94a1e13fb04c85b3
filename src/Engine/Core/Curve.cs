using System.Globalization;

namespace Everglow.Engine.Core;

/// <summary>One point of a curve, with the slopes on both sides where the curve is not a straight line.</summary>
public record struct CurveKey(float Time, float Value, float In = float.NaN, float Out = float.NaN);

/// <summary>A value over time, through keys joined by straight lines or by their slopes.</summary>
public sealed class Curve(params CurveKey[] keys)
{
    readonly CurveKey[] keys = [.. keys.OrderBy(key => key.Time)];

    public IReadOnlyList<CurveKey> Keys => keys;
    public float End => keys.Length == 0 ? 0 : keys[^1].Time;
    public static Curve Linear => new(new(0, 0), new(1, 1));

    /// <summary>Reads "time,value" or "time,value,in,out", separated by blanks.</summary>
    public static Curve Parse(string text)
    {
        string[] parts = text.Split((char[]?)null, StringSplitOptions.RemoveEmptyEntries);
        var keys = new CurveKey[parts.Length];
        for (int i = 0; i < parts.Length; i++)
        {
            string[] numbers = parts[i].Split(',');
            if (numbers.Length is not (2 or 4)) throw new FormatException($"'{parts[i]}' is no key of a curve");
            float Number(int at) => float.Parse(numbers[at], NumberStyles.Float, null) is var number && float.IsFinite(number)
                ? number : throw new FormatException($"'{numbers[at]}' is no number");
            keys[i] = numbers.Length == 2 ? new(Number(0), Number(1)) : new(Number(0), Number(1), Number(2), Number(3));
        }
        return new(keys);
    }

    /// <summary>The value at a time; before the first and after the last key it is theirs.</summary>
    public float At(float time)
    {
        if (keys.Length == 0) return 0;
        if (time <= keys[0].Time) return keys[0].Value;
        if (time >= keys[^1].Time) return keys[^1].Value;
        int low = 0, high = keys.Length - 1;
        while (high - low > 1)
        {
            int middle = (low + high) / 2;
            if (keys[middle].Time <= time) low = middle; else high = middle;
        }
        ref readonly var a = ref keys[low];
        ref readonly var b = ref keys[high];
        float length = b.Time - a.Time, t = (time - a.Time) / length, line = (b.Value - a.Value) / length;
        if (float.IsNaN(a.Out) && float.IsNaN(b.In)) return a.Value + (b.Value - a.Value) * t;
        float from = (float.IsNaN(a.Out) ? line : a.Out) * length, to = (float.IsNaN(b.In) ? line : b.In) * length;
        float t2 = t * t, t3 = t2 * t;
        return (2 * t3 - 3 * t2 + 1) * a.Value + (t3 - 2 * t2 + t) * from + (3 * t2 - 2 * t3) * b.Value + (t3 - t2) * to;
    }
}
