namespace Everglow.Fight;

/// <summary>The positions that the server has for all entities, for the debug views.</summary>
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
