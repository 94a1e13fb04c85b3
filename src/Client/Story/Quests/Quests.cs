namespace Everglow.Story;

/// <summary>The loaded quests, by their number.</summary>
public static class Quests
{
    [PerVisit] static readonly Dictionary<int, QuestData> questsLoaded = [];
    /// <summary>One bit for each completed quest, counted from the end.</summary>
    [PerVisit] static List<byte> questsComplete = [];

    /// <summary>Raised when quests have been loaded.</summary>
    [field: PerVisit] public static Signal OnQuestUpdated { get; } = new();

    public static QuestData? Get(int id) => questsLoaded.GetValueOrDefault(id);

    public static void SetComplete(List<byte>? bits) => questsComplete = bits ?? [];

    public static bool isQuestComplete(int id)
    {
        int at = questsComplete.Count - 1 - (id >> 3);
        return id >= 0 && at >= 0 && (questsComplete[at] >> (id & 7) & 1) == 1;
    }

    public static void Add(IEnumerable<QuestData> quests)
    {
        foreach (var quest in quests) questsLoaded[quest.QuestID] = quest;
        OnQuestUpdated.Raise();
    }
}
