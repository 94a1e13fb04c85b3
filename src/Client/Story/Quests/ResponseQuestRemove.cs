namespace Everglow.Story;

public sealed class ResponseQuestRemove : Response
{
    public int ID;

    public ResponseQuestRemove() => Cmd = "QuestRemove";

    public override void Execute() => PlayerQuestData.Mine.removeAcceptedQuest(ID);
}
