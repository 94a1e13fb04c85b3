namespace Everglow.PracticeServer;

/// <summary>The fields of a query or a form; missing ones are empty.</summary>
sealed class Fields() : Dictionary<string, string>(StringComparer.OrdinalIgnoreCase), IReadOnlyDictionary<string, string>
{
    string IReadOnlyDictionary<string, string>.this[string name] => TryGetValue(name, out string? value) ? value : "";

    /// <summary>Reads "a=1&amp;b=two+words"; of repeated fields the last one counts.</summary>
    public static IReadOnlyDictionary<string, string> Read(string text)
    {
        var fields = new Fields();
        foreach (string field in text.TrimStart('?').Split('&', StringSplitOptions.RemoveEmptyEntries))
        {
            string[] parts = field.Split('=', 2);
            fields[Decode(parts[0])] = parts.Length == 2 ? Decode(parts[1]) : "";
        }
        return fields;
    }

    static string Decode(string text) => Uri.UnescapeDataString(text.Replace('+', ' '));
}
