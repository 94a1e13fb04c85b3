namespace Everglow.Events;

/// <summary>Under which name and signs a phone shows the game's reminders.</summary>
public readonly record struct NotificationChannelConfig(string Id, string Name, string Description, string SmallIcon, string LargeIcon);

/// <summary>All reminders to come back.</summary>
public sealed class NotificationCatalog
{
    public const string ResourcePath = "Notifications/NotificationCatalog";

    public string channelId = "vyn_general_reminders", channelName = "Game Reminders",
        channelDescription = "Reminders to come back and play.";
    /// <summary>Names of pictures that belong to the app; empty for its own sign.</summary>
    public string smallIcon = "", largeIcon = "";
    public NotificationDefinition[] notifications = [];

    public NotificationChannelConfig ChannelConfig => new(channelId, channelName, channelDescription, smallIcon, largeIcon);

    public NotificationDefinition? Get(string definitionId) =>
        definitionId == "" ? null : Array.Find(notifications, one => one.id == definitionId);

    /// <summary>What is wrong with the ids, or null.</summary>
    public string? ValidateIds()
    {
        var problems = new List<string>();
        for (int i = 0; i < notifications.Length; i++)
        {
            var (one, before) = (notifications[i], notifications.Take(i));
            if (one.id == "") problems.Add($"'{one.title}' has a blank id and can never be scheduled.");
            else if (before.Any(it => it.id == one.id)) problems.Add($"duplicate id '{one.id}'.");
            else if (before.FirstOrDefault(it => it.NotificationId == one.NotificationId) is { } other)
                problems.Add($"'{one.id}' and '{other.id}' both resolve to notification id {one.NotificationId} -- set an explicitId on "
                    + "one of them.");
        }
        return problems.Count == 0 ? null : "the catalog has id problems:\n  " + string.Join("\n  ", problems);
    }
}

/// <summary>A reminder, and when it comes.</summary>
public sealed class NotificationDefinition
{
    public string id = "", title = "", body = "";
    public bool enabled = true;
    /// <summary>Other texts, of which one may take the place of the first.</summary>
    public string[] alternateBodies = [];
    public int delayHours = 24;
    /// <summary>The number by which the phone knows it, if not the one made from its id.</summary>
    public int explicitId;

    public int NotificationId => explicitId != 0 ? explicitId : StableIdFrom(id);
    public TimeSpan Delay => TimeSpan.FromHours(Math.Max(0, delayHours));

    public string ResolveBody() => Random.Shared.GetItems<string>([body, .. alternateBodies], 1)[0] is { Length: > 0 } text ? text : body;

    /// <summary>The same number for the same text, on every phone and in every version: FNV-1a over its letters.</summary>
    public static int StableIdFrom(string text)
    {
        if (text == "") return 0;
        uint hash = 2166136261;
        foreach (char letter in text) hash = unchecked((hash ^ letter) * 16777619);
        return Math.Max(1, (int)(hash & int.MaxValue));
    }
}
