namespace Everglow.Scripts;

/// <summary>What the map tools show of lists.</summary>
static class Labels
{
    /// <summary>Such as "3 random quests"; null for an empty list.</summary>
    public static string? Count<T>(IReadOnlyCollection<T>? list, ListSelectionMode mode, string what = "") =>
        list is { Count: > 0 } ? $"{list.Count} {Name(mode)} {what}".TrimEnd() : null;

    /// <summary>The same for a list of several; else its only entry.</summary>
    public static string? CountOrFirst<T>(IReadOnlyList<T>? list, ListSelectionMode mode) =>
        list?.Count > 1 ? Count(list, mode) : list is [var only] ? $"{only}" : null;

    static string Name(ListSelectionMode mode) =>
        mode switch { ListSelectionMode.Shuffle => "shuffle", ListSelectionMode.Sequential => "sequential", _ => "random" };
}
