namespace Everglow.Story;

public sealed class ResponseQuestComplete : Response
{
    public int ID;
    public bool Success;
    public string? Title;
    public string? Message;
    public int IndexType;
    public int NotificationType;

    public ResponseQuestComplete() => Cmd = "QComp";
}
