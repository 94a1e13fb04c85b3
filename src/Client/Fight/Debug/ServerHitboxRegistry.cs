namespace Everglow.Fight;

/// <summary>Where the server sees everybody, for the views of developers.</summary>
public static class ServerHitboxRegistry
{
    [PerVisit] static readonly Dictionary<string, HitboxEntry> _byTS = [];

    public static void Clear() => _byTS.Clear();

    public static void Apply(List<HitboxEntry>? entries)
    {
        foreach (var entry in entries ?? [])
            if (!string.IsNullOrEmpty(entry.ts)) _byTS[entry.ts] = entry;
    }

    public static HitboxEntry? Get(string? ts) => string.IsNullOrEmpty(ts) ? null : _byTS.GetValueOrDefault(ts);
}
