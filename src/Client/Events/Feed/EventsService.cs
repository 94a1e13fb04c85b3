using Everglow.Engine.Platform;
using Everglow.Entities;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Everglow.Events;

/// <summary>The events that the operator announces: which of them are on for this player, and which he has seen.</summary>
public static class EventsService
{
    internal const string ServicesEnvironment = "production";
    const string RemoteConfigKey = "events";
    /// <summary>How long the text may be that the operator sets.</summary>
    internal const int MaxKeyCharacters = 10000;
    /// <summary>More than that text has room for. The settings hold a mark for each event that the player has seen.</summary>
    const int MostEvents = 300;
    const int ServicesTimeoutSeconds = 30;
    const string SeenIdsKey = "Events_SeenIds", LegacyLastSeenKey = "Events_LastSeenId";
    const double MinSecondsBetweenFetches = 60, Never = -1000;

    /// <summary>Everything in the feed, also what has not begun yet.</summary>
    static List<EventEntry> all = [];
    /// <summary>The fetch that is under way, or null.</summary>
    [PerVisit] static object? fetch;
    [PerVisit] static double lastFetchTime = Never;

    /// <summary>Knows what the operator has set.</summary>
    public static ICloudServices Cloud { get; set; } = new LocalCloudServices();
    /// <summary>The events that are on for a player of this level, the newest first.</summary>
    public static IReadOnlyList<EventEntry> Entries { get; private set; } = [];
    /// <summary>Raised when other events are on, or when the player has seen some.</summary>
    public static Signal Changed { get; } = new();

    /// <summary>The newest event that the player has not seen, or null.</summary>
    public static EventEntry? BannerEvent
    {
        get
        {
            var (now, seen) = (DateTime.UtcNow, ReadSeen());
            return Entries.FirstOrDefault(it => it.IsLive(now) && !seen.Contains(it.Id));
        }
    }

    /// <summary>Reads the feed anew. If that fails, the events stay as they are.</summary>
    /// <param name="force">Whether it may do so again within a minute.</param>
    public static async void Refresh(bool force)
    {
        double now = Host.Current.Clock.Real;
        if (fetch != null || !force && now - lastFetchTime < MinSecondsBetweenFetches) return;
        object own = fetch = new();
        lastFetchTime = now;
        string? feed = null;
        try { feed = await Fetch(); }
        catch (Exception error) { Warn($"fetch failed: {error.Message}"); }
        if (fetch != own) return;                  // the player has signed out meanwhile
        fetch = null;
        if (feed != null) ReplaceEntries(Parse(feed));
    }

    static async Task<string> Fetch()
    {
        await EnsureServicesAsync();
        EventsAnalytics.GrantConsentIfUnspecified();
        if (!Cloud.IsSignedIn) await Cloud.SignInAnonymously();
        EventsPush.RegisterForDevelopment();
        return await Cloud.ReadKey(RemoteConfigKey);
    }

    static async Task EnsureServicesAsync()
    {
        if (Cloud.IsReady) return;
        try { await Cloud.Start(ServicesEnvironment).WaitAsync(TimeSpan.FromSeconds(ServicesTimeoutSeconds)); }
        catch (TimeoutException) { throw new IOException($"the cloud services have not started within {ServicesTimeoutSeconds} s"); }
    }

    /// <summary>Reads a list of events, or an object with the list "events", or a text that contains one of them.</summary>
    internal static List<EventEntry> Parse(string feed)
    {
        var found = new List<EventEntry>();
        if (string.IsNullOrWhiteSpace(feed)) return found;
        JToken json;
        try
        {
            using var reader = new JsonTextReader(new StringReader(feed)) { DateParseHandling = DateParseHandling.None };
            json = JToken.ReadFrom(reader);
        }
        catch (JsonException error)
        {
            Warn($"the 'events' key is not valid JSON: {error.Message}");
            return found;
        }
        if (json.Type == JTokenType.String) return Parse((string)json!);
        if ((json as JArray ?? (json as JObject)?["events"] as JArray) is not { } list)
        {
            Warn("""the 'events' key must be an object with an "events" list, or a list.""");
            return found;
        }
        if (list.Count > MostEvents) Warn($"there are {list.Count} events, of which only the first {MostEvents} count.");
        foreach (var (at, entry) in list.Take(MostEvents).Index())
        {
            if (entry is not JObject one) continue;
            if (EventEntry.TryFromJson(one, out var read, out string problem)) found.Add(read);
            else Warn($"skipping event {at + 1}: {problem}.");
        }
        return found;
    }

    /// <summary>Writes events as the operator sets them.</summary>
    internal static string ToKeyValue(IEnumerable<EventEntry> events) =>
        new JObject { ["events"] = new JArray(events.Select(static it => it.ToJson())) }.ToString(Formatting.None);

    internal static int MeasureCharacters(IEnumerable<EventEntry> events) => ToKeyValue(events).Length;

    /// <summary>Shows samples until the feed is read again, as if the operator had set them.</summary>
    public static void LoadSampleData() => ReplaceEntries(Parse(ToKeyValue(SampleEvents.At(DateTime.UtcNow))));

    internal static void Warn(string text) => Log.Warning("[Events] " + text);

    internal static void ReplaceEntries(IEnumerable<EventEntry> fresh)
    {
        all = [.. fresh.OrderByDescending(static it => it.StartUtc)];
        Recompute();
        ForgetOldIds();
        Changed.Raise();
    }

    /// <returns>Whether other events are on now.</returns>
    static bool Recompute()
    {
        var (now, level, before) = (DateTime.UtcNow, Entity.mainPlayer?.Level ?? 0, Entries);
        Entries = all.FindAll(it => it.IsLive(now) && it.IsForLevel(level));
        return !Entries.SequenceEqual(before);
    }

    /// <summary>Shows what has begun since, and hides what has ended.</summary>
    public static void CheckSchedule()
    {
        if (Recompute()) Changed.Raise();
    }

    static HashSet<string> ReadSeen()
    {
        var seen = ServerStore.GetText(SeenIdsKey).Split('\n', StringSplitOptions.RemoveEmptyEntries).ToHashSet();
        if (ServerStore.GetText(LegacyLastSeenKey) is not { Length: > 0 } last) return seen;
        // Older clients kept only one.
        seen.Add(last);
        WriteSeen(seen);
        return seen;
    }

    static void WriteSeen(IEnumerable<string> seen)
    {
        ServerStore.SetText(SeenIdsKey, string.Join('\n', seen));
        ServerStore.SetText(LegacyLastSeenKey, "");
        Store.Save();
    }

    public static void MarkAllSeen()
    {
        Store.Refresh();
        var seen = ReadSeen();
        int before = seen.Count;
        seen.UnionWith(Entries.Select(static it => it.Id));
        if (seen.Count == before) return;
        WriteSeen(seen);
        Changed.Raise();
    }

    /// <summary>Makes everything new again, for staff who try their events.</summary>
    public static void ResetSeen()
    {
        WriteSeen([]);
        Changed.Raise();
    }

    /// <summary>An empty feed may be a mistake of the operator, so what the player has seen stays known.</summary>
    static void ForgetOldIds()
    {
        var seen = ReadSeen();
        if (all.Count > 0 && seen.RemoveWhere(id => !all.Exists(it => it.Id == id)) > 0) WriteSeen(seen);
    }
}
