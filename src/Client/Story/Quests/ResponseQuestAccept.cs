/*
 * Stores the quest sent with an acceptance if it is not loaded yet, then confirms it in the
 * player's progress.
 */
namespace Everglow.Story;

public sealed class ResponseQuestAccept : Response
{
    public int QuestID;
    public Quest? quest;

    public ResponseQuestAccept() => Cmd = "QuestAccept";

    /// <summary>Raised with a quest that the server has given to the player.</summary>
    public static Signal<Quest> Accepted { get; } = new();

    public override void Execute()
    {
        if (Quests.Get(QuestID) == null && quest != null) Quests.Add([quest]);
        // Runs at once for a loaded quest, otherwise after a request for it.
        Quests.With(QuestID, static accepted =>
        {
            if (PlayerQuestData.Mine.ConfirmedQuestAccept(accepted)) Accepted.Raise(accepted);
            PlayerQuestData.Refresh();
        });
    }
}
