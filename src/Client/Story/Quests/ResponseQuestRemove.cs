namespace Everglow.Core.Comm.Messages;

public sealed class ResponseQuestRemove : Response
{
    public int ID;

    public ResponseQuestRemove() => Cmd = "QuestRemove";
}
