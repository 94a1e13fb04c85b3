using System.Numerics;

namespace Everglow.Story;

/// <summary>One line of a cutscene, such as "Timer{2}".</summary>
public sealed class Dialogger_Command
{
    static readonly string[] loose = ["SpawnBox", "Load", "FadeToBlack", "FadeFromBlack", "CutToBlack", "CutFromBlack", "Invisibox"];

    public string Command { get; private init; } = "";
    public List<string> Params { get; private init; } = [];

    public static Dialogger_Command Create(string val)
    {
        string[] parts = val.Trim(';').Split('{');
        string name = parts.Length < 2 ? val : parts[0];
        return new()
        {
            // Older cutscenes have decorated names of these.
            Command = Array.Find(loose, known => name.Contains(known, StringComparison.Ordinal)) ?? name,
            Params = parts.Length < 2 ? [] : [.. parts[1].Trim('}').Split('|')],
        };
    }

    /// <summary>-1 without such a parameter, 0 when it is no number.</summary>
    public int GetInt(int index) =>
        !Has(index) ? -1 : int.TryParse(Params[index], NumberStyles.AllowLeadingSign, null, out int value) ? value : 0;
    public float GetFloat(int index) => Has(index) ? ReadNumber(Params[index]) : 0;
    public string GetString(int index) => Has(index) ? Params[index] : "";
    public Vector2 GetPoint(int index) => new(GetFloat(index), GetFloat(index + 1));
    /// <summary>A colour, which is written without "#".</summary>
    public bool TryGetColor(int index, out Color color) => Color.TryParse("#" + GetString(index).TrimStart('#'), out color);
    public Color GetColor(int index, Color otherwise) => TryGetColor(index, out var color) ? color : otherwise;

    /// <summary>0 when it is no number. Some films have a comma where others have a point.</summary>
    public static float ReadNumber(string text) =>
        float.TryParse(text.Replace(',', '.'), NumberStyles.Float, null, out float value) ? value : 0;

    /// <summary>The same line with another value.</summary>
    public Dialogger_Command With(int index, string value)
    {
        string[] values = [.. Params, .. Enumerable.Repeat("", Math.Max(0, index + 1 - Params.Count))];
        values[index] = value;
        return Of(Command, values);
    }

    /// <summary>Makes a line of its values. What would cut it into pieces is left out of them.</summary>
    public static Dialogger_Command Of(string command, params IEnumerable<string> values) =>
        new() { Command = command, Params = [.. values.Select(Whole)] };

    /// <summary>A text without the signs that part the values of a line.</summary>
    public static string Whole(string value) => string.Concat(value.Split('{', '}', '|'));

    /// <summary>The line as pages hold it.</summary>
    public override string ToString() => Params.Count == 0 ? Command : $"{Command}{{{string.Join('|', Params)}}}";

    bool Has(int index) => index >= 0 && index < Params.Count;
}
