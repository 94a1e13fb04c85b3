namespace Everglow.Story;

public sealed class ResponseQuestRemove : Response
{
    public int ID;

    public ResponseQuestRemove() => Cmd = "QuestRemove";

    public override void Execute()
    {
        // The server takes a quest away once it is turned in, so this also tells what a lost answer would have told.
        if (Quests.Get(ID) is { } quest && quest.Completion is var answer && PendingRequests.IsAwaited(answer))
        {
            answer.Execute();
            PendingRequests.Answer(answer);
        }
        PlayerQuestData.Mine.removeAcceptedQuest(ID);
    }
}
