namespace Everglow.Story;

public sealed class ResponseQuestAccept : Response
{
    public int QuestID;
    public QuestData? quest;

    public ResponseQuestAccept() => Cmd = "QuestAccept";
}
