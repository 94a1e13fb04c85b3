namespace Everglow.Story;

/// <summary>The loaded quests, by their number.</summary>
public static class Quests
{
    [PerVisit] static readonly Dictionary<int, Quest> questsLoaded = [];

    /// <summary>Raised when quests have been loaded.</summary>
    [field: PerVisit] public static Signal OnQuestUpdated { get; } = new();

    public static IReadOnlyCollection<Quest> All => questsLoaded.Values;
    public static Quest? Get(int id) => questsLoaded.GetValueOrDefault(id);

    public static void Add(IEnumerable<Quest> quests)
    {
        foreach (var quest in quests) questsLoaded[quest.QuestID] = quest;
        OnQuestUpdated.Raise();
    }

    public static void Clear() => questsLoaded.Clear();

    /// <summary>The next quest of a chain. One that can be done only once is passed over when it is done.</summary>
    public static Quest? GetNextQuest(Quest q) =>
        questsLoaded.Values.FirstOrDefault(next =>
            next.IsNextQuest(q) && (next.IsRepeatable || !PlayerQuestData.Mine.isQuestComplete(next.QuestID)));

    /// <summary>Does something once quests are loaded.</summary>
    /// <remarks>Unknown ones are requested; it goes on without those that the server does not send.</remarks>
    public static void With(IReadOnlyCollection<int> ids, Action act)
    {
        int[] missing = [.. ids.Distinct().Where(static id => Get(id) == null)];
        if (missing.Length == 0)
        {
            act();
            return;
        }
        PendingRequests.Send(new RequestGetQuests(missing), _ => act());
    }

    /// <summary>Does something once a quest is loaded; it is requested if it is unknown.</summary>
    public static void With(int id, Action<Quest> act)
    {
        if (Get(id) is { } known) act(known);
        else PendingRequests.Send(new RequestGetQuests([id]), _ =>
        {
            if (Get(id) is { } quest) act(quest);
        });
    }
}
