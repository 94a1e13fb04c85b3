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
    public List<QuestData>? quests;

    public ResponseQuestData() => Cmd = "questData";

    public override void Execute()
    {
        Quests.SetComplete(questsCopmlete);
        Quests.Add(quests ?? []);
    }
}
