namespace Everglow.Core.Comm.Messages;

public sealed class ResponseQuestAccept : Response
{
    public int QuestID;
    public QuestData? quest;

    public ResponseQuestAccept() => Cmd = "QuestAccept";
}
