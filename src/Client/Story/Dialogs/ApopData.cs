using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Everglow.Story;

/// <summary>The dialog of an NPC, as the server sent it.</summary>
public sealed class ApopData
{
    const int ShowQuests = 7;

    [PerVisit] static readonly Dictionary<int, ApopData> ApopCache = [];

    /// <summary>Raised when dialogs have been received.</summary>
    [field: PerVisit] public static Signal OnApopDataUpdated { get; } = new();

    public JObject Document { get; }

    ApopData(JObject document) => Document = document;

    public static ApopData? GetApopData(int apopID) => ApopCache.GetValueOrDefault(apopID);
    public static void Clear() => ApopCache.Clear();

    /// <summary>Adds all dialogs that can be read; a broken one is skipped.</summary>
    public static void AddApopData(Dictionary<int, string> apopDataCollection)
    {
        foreach (var (id, text) in apopDataCollection)
            try { ApopCache[id] = new(JObject.Parse(text)); }
            catch (JsonException error) { Log.Error($"dialog {id} cannot be read: {error.Message}"); }
        OnApopDataUpdated.Raise();
    }

    /// <summary>The quests that its buttons open.</summary>
    public List<int> GetQuestAllIDs() =>
        [.. Document.SelectTokens("panels[*].elements[*]").Where(static element => (int?)element["action"] == ShowQuests)
            .SelectMany(static element => element["targets"]?.Values<int>() ?? [])];
}
