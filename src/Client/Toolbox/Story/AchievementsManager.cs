/*
 * Holds the counts of increment achievements and the queue of pending unlocks for the current main
 * player. SyncPlayerState fills both when the player's ID differs from the one loaded last. The
 * counts stay in memory, while QueuePendingUnlock writes the queue as JSON to ServerStore, under a
 * key with the player's ID. UnlockAchievement only checks the definition and logs.
 */
using Everglow.Engine.Platform;
using Everglow.Entities;
using Newtonsoft.Json;

namespace Everglow.Toolbox;

/// <summary>Counts what achievements ask for, and keeps those that still have to be told to a store, for each character.</summary>
[ForArchives]
public sealed class AchievementsManager : Singleton<AchievementsManager>
{
    sealed record PendingUnlocksSave(List<string> ids);

    public AchievementsDatabase database = new();

    readonly Dictionary<string, int> incrementValues = [];
    readonly List<string> pendingSteamUnlocks = [];
    /// <summary>
    /// Key accepts only IDs above 0, so -1 matches no player and the first sync always loads.
    /// </summary>
    int loadedPlayerId = -1;

    public IReadOnlyDictionary<string, int> Counts => incrementValues;
    public IReadOnlyList<string> Pending => pendingSteamUnlocks;

    static string? Key => Entity.mainPlayer is { ID: > 0 } player ? $"AchPendingUnlocks_{player.ID}" : null;

    protected override void OnStart() => SyncPlayerState();

    /// <summary>Starts anew when another character has come.</summary>
    public void SyncPlayerState()
    {
        // Leaves before anything is cleared, so that calling again for the same player keeps the
        // counts gained since.
        if (Key is not { } key || Entity.mainPlayer!.ID == loadedPlayerId) return;
        loadedPlayerId = Entity.mainPlayer.ID;
        incrementValues.Clear();
        pendingSteamUnlocks.Clear();
        // Starts at 0, so that Counts also lists what has no progress yet; TryAdd lets a duplicate
        // id pass where Add would throw.
        foreach (var one in database.achievements)
            if (one.mode == AchievementMode.Increment) incrementValues.TryAdd(one.id, 0);
        if (ServerStore.GetText(key) is not { Length: > 0 } stored) return;
        try
        {
            // A missing list counts as an empty one. Text that is not valid JSON throws before
            // anything is added, so the queue then stays empty.
            pendingSteamUnlocks.AddRange((JsonConvert.DeserializeObject<PendingUnlocksSave>(stored)?.ids ?? [])
                .Where(static id => !string.IsNullOrEmpty(id)).Distinct());
        }
        catch (JsonException error) { Log.Error($"the stored achievements cannot be read: {error.Message}"); }
    }

    public void AddToAchievement(string id, int value)
    {
        // An id that is already counted passes even if the database has been replaced since; any
        // other must be defined as Increment, and its count then begins at 0.
        if (!incrementValues.ContainsKey(id) && database.Find(id) is not { mode: AchievementMode.Increment })
        {
            Log.Error(database.Find(id) == null ? $"AchievementsManager: '{id}' is not a registered increment achievement."
                : $"AchievementsManager: '{id}' exists but is not an Increment achievement.");
            return;
        }
        incrementValues[id] = incrementValues.GetValueOrDefault(id) + value;
    }

    /// <summary>No store is reached from here; what it would be told is logged.</summary>
    public void UnlockAchievement(string id)
    {
        if (database.Find(id) is not { } one)
        {
            Log.Error($"AchievementsManager: no achievement found for id '{id}'.");
            return;
        }
        if (one.steam && one.steamAchievementId == "")
            Log.Warning($"AchievementsManager: '{id}' is flagged for Steam but has no steamAchievementId.");
        else if (one.steam && one.mode == AchievementMode.Unlock)
            Log.Info($"AchievementsManager: Steam unlock skipped, Steam is not available on this platform ('{one.steamAchievementId}').");
        Log.Info($"AchievementsManager: server unlock for '{id}' not implemented yet.");
    }

    public void QueuePendingUnlock(string id)
    {
        // An id is queued only once, but the save runs either way.
        if (!pendingSteamUnlocks.Contains(id)) pendingSteamUnlocks.Add(id);
        SavePendingUnlocks();
    }

    public void SavePendingUnlocks()
    {
        // Without a player there is no key, and the queue stays in memory only.
        if (Key is not { } key) return;
        ServerStore.SetText(key, pendingSteamUnlocks.Count == 0 ? ""
            : JsonConvert.SerializeObject(new PendingUnlocksSave(pendingSteamUnlocks)));
        Store.Save();
    }
}
