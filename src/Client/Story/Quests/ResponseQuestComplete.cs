/*
 * Answers an attempt to turn a quest in: a refusal shows a message box, a success is first booked
 * in the player's progress, and listeners hear of both.
 */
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

    public override void Execute()
    {
        if (!Success) UIMessageBox.Show("Whoops!", "You do not meet the requirements to complete this Quest", "SFX_Error");
        else if (!PlayerQuestData.Mine.TurnIn(this)) return;
        // A refusal is raised too, but then the quest stays among the accepted ones.
        Answered.Raise(this);
        if (!Success) return;
        PlayerQuestData.Mine.removeAcceptedQuest(ID);
        PlayerQuestData.Refresh();
    }
}
