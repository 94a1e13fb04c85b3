namespace Everglow.Entities;

/// <summary>The names of players, as others read them.</summary>
public static class PlayerNames
{
    /// <summary>How many players a game knows, near or among friends, at most.</summary>
    public const int MostKnown = 2000;
    const int MostKept = 1000, LongestKept = 100;
    const string Nameless = "Nameless";

    [PerVisit] static readonly Dictionary<string, string> known = [];

    /// <summary>What may be shown of a text that a player has chosen; null for nothing.</summary>
    public static Func<string, string?> Censor { get; set; } = static name => name;

    /// <summary>A name without what no player may write in the chat. Everybody sees his own as it is.</summary>
    public static string Shown(string? name)
    {
        if (string.IsNullOrEmpty(name) || name.Equals(Entity.mainPlayer?.Name, StringComparison.OrdinalIgnoreCase)) return name ?? "";
        if (known.TryGetValue(name, out string? shown)) return shown;
        shown = Allowed(name) is { } allowed && !string.IsNullOrWhiteSpace(allowed) ? allowed : Nameless;
        if (known.Count >= MostKept) known.Clear();
        if (name.Length <= LongestKept) known[name] = shown;
        return shown;
    }

    /// <summary>The same for use in a text.</summary>
    public static string Plain(string? name) => Util.PlainName(Shown(name));

    /// <summary>A title over somebody's head. His own game tells it, so it may be anything.</summary>
    public static string ShownTitle(string? title) => string.IsNullOrEmpty(title) ? "" : Allowed(title) ?? "";

    /// <summary>Nobody reads more, and to censor a text without end would hold up the game.</summary>
    static string? Allowed(string text) => Censor(Util.Cut(text, LongestKept));
}
