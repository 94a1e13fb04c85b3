using Everglow.Ui;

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

    /// <summary>Raised with the answer to each attempt to turn a quest in.</summary>
    public static Signal<ResponseQuestComplete> Answered { get; } = new();

    /// <summary>The quest, which may have left the accepted ones already.</summary>
    public Quest? Quest => PlayerQuestData.Mine.GetQuest(ID) ?? Quests.Get(ID);

    public override void Execute()
    {
        if (Success) PlayerQuestData.Mine.setQuestComplete(ID);
        else UIMessageBox.Show("Whoops!", "You do not meet the requirements to complete this Quest", "SFX_Error");
        Answered.Raise(this);
        if (Success) PlayerQuestData.Refresh();
    }
}
