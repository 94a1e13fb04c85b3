/*
 * Takes in the player's quest progress together with quest definitions, then announces the
 * followed quest and refreshes.
 */
namespace Everglow.Story;

public sealed class ResponseQuestData : Response
{
    public List<QuestObj>? questObjectives;
    public List<int>? questsAccepted;
    public List<byte>? questsCopmlete;
    public List<byte>? questsCompleteDaily;
    public DateTime nextDailyReset;
    public List<byte>? questsCompleteWeekly;
    public DateTime nextWeeklyReset;
    public List<byte>? questsCompleteMonthly;
    public DateTime nextMonthlyReset;
    public int TrackedID;
    public List<Quest>? quests;

    public ResponseQuestData() => Cmd = "questData";

    /// <summary>Raised with the quest that the player follows.</summary>
    public static Signal<Quest> Tracked { get; } = new();

    public override void Execute()
    {
        // Goes first, so that the lookup of TrackedID below can find a quest that came with this
        // very message.
        Quests.Add(quests ?? []);
        PlayerQuestData.Load(this);
        // Zero, a negative number or an unloaded quest raises nothing.
        if (TrackedID > 0 && Quests.Get(TrackedID) is { } tracked) Tracked.Raise(tracked);
        PlayerQuestData.Refresh();
    }
}
