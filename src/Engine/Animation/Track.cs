using System.Globalization;
using Everglow.Engine.Core;
using Everglow.Engine.Resources;

namespace Everglow.Engine.Animation;

/// <summary>One value over the time of a clip: a curve, or steps that hold their value.</summary>
public sealed class Track
{
    readonly Curve? keys;
    readonly float[] times = [], numbers = [];
    readonly object?[] values = [];

    /// <param name="path">The animated object, as a path below the animator; empty for the animator's own.</param>
    /// <param name="set">The animated member, "Turn" or "SpriteRenderer.Color.A".</param>
    /// <param name="keys">The values over time.</param>
    public Track(string path, string set, Curve keys) => (Path, Set, this.keys) = (path, set, keys);

    /// <param name="path">The animated object, as a path below the animator; empty for the animator's own.</param>
    /// <param name="set">The animated member, "Active" or "Sprite".</param>
    /// <param name="steps">Each value with the time from which it applies.</param>
    public Track(string path, string set, params (float Time, object? Value)[] steps)
    {
        (Path, Set) = (path, set);
        Array.Sort(steps, static (a, b) => a.Time.CompareTo(b.Time));
        times = [.. steps.Select(step => step.Time)];
        values = [.. steps.Select(step => step.Value)];
        numbers = [.. values.Select(value =>
            value switch { bool on => on ? 1 : 0, IConvertible and not string => Convert.ToSingle(value), _ => 0 })];
    }

    public string Path { get; }
    public string Set { get; }
    internal bool IsCurve => keys != null;

    internal float NumberAt(float time) => keys != null ? keys.At(time) : numbers.Length == 0 ? 0 : numbers[Step(time)];
    internal object? ValueAt(float time) => values.Length == 0 ? null : values[Step(time)];

    int Step(float time)
    {
        int at = times.Length - 1;
        while (at > 0 && times[at] > time + 1e-5f) at--;
        return at;
    }

    /// <summary>Reads a track of a clip file; a colour becomes one track for each of its parts.</summary>
    internal static void Read(FileElement element, List<Track> into)
    {
        string path = element.Find("path") ?? "", set = element.Text("set");
        string? keys = element.Find("keys"), steps = element.Find("steps");
        if ((keys == null) == (steps == null)) throw new FormatException("a track needs either keys or steps");
        if (Looks.TypeOf(set) is not { } type) throw new FormatException($"there is no '{set}' to move.{Suggest.From(set, Looks.Names)}");
        if (set.IndexOf('.') is > 0 and var dot && TypeIndex.Component(set[..dot]) is { } component && !element.MayUse(component))
            throw new FormatException($"archives may not use {component.Name}; take it out");
        if (type == typeof(Color))
        {
            var colors = Entries(keys ?? steps!).Select(entry => (entry.Time, Color: Color.Parse(entry.Value))).ToArray();
            ReadOnlySpan<string> parts = [".R", ".G", ".B", ".A"];
            for (int i = 0; i < 4; i++)
            {
                int part = i;
                into.Add(keys != null
                    ? new Track(path, set + parts[i],
                        new Curve([.. colors.Select(key => new CurveKey(key.Time, key.Color.ToVector()[part]))]))
                    : new Track(path, set + parts[i], [.. colors.Select(key => (key.Time, (object?)key.Color.ToVector()[part]))]));
            }
        }
        else if (steps != null)
            into.Add(new(path, set, [.. Entries(steps).Select(entry => (entry.Time, ReadStep(element, entry.Value, type)))]));
        else if (Member.IsNumber(type)) into.Add(new(path, set, Curve.Parse(keys!)));
        else throw new FormatException($"'{set}' knows nothing between two values: it needs steps, not keys");
    }

    static IEnumerable<(float Time, string Value)> Entries(string text)
    {
        foreach (string entry in text.Split((char[]?)null, StringSplitOptions.RemoveEmptyEntries))
        {
            int comma = entry.IndexOf(',');
            if (comma < 0 || !float.TryParse(entry.AsSpan(0, comma), NumberStyles.Float, null, out float time) || !float.IsFinite(time))
                throw new FormatException($"'{entry}' is no step");
            yield return (time, entry[(comma + 1)..]);
        }
    }

    static object? ReadStep(FileElement element, string text, Type type)
    {
        if (ValueReader.TryRead(text, type, out object? value)) return value;
        return text == "" ? null : element.Load(type, text);
    }
}
