using Everglow.Ui;

namespace Everglow.Story;

// Chat commands about quests and tasks.
static class QuestCommands
{
    [ChatCommand("qabandon")] static void HandleAbandon(string id) => Tellum.Instance?.sendRequest(new RequestAbandonQuest(id));

    [ChatCommand("resetsaga")]
    static void HandleResetSaga(string id)
    {
        ChatLines.Notice("Resetting saga: " + id);
        Tellum.Instance?.sendRequest(new RequestResetSaga(id));
    }

    [ChatCommand("qaccept", Access = 40, Refusal = "")]
    static void HandleQAccept(string word) => WithQuest(word, static id =>
    {
        if (id < 1)
        {
            ChatLines.Warn("Bad Quest value sent.");
            return;
        }
        Tellum.Instance?.sendRequest(new RequestQuestAccept(id));
        ChatLines.Notice($"Accepting Quest : {id} : {Quests.Get(id)?.Name}");
    });

    /// <summary>Raised when staff have a player's quests begin again.</summary>
    public static Signal QuestsReset { get; } = new();

    [ChatCommand("qreset")]
    static void HandleQReset(string[] words) => WithQuest(words.ElementAtOrDefault(1), id =>
    {
        Tellum.Instance?.sendRequest(new RequestCmd("qreset", words));
        QuestsReset.Raise();
        if (id == 0) ChatLines.Warn("Bad Quest value sent.");
        else ChatLines.Notice($"Resetting Quest Chain starting at : {id} : {Quests.Get(id)?.Name}");
    });

    static void WithQuest(string? word, Action<int> act)
    {
        if (int.TryParse(word, CultureInfo.InvariantCulture, out int id)) Quests.With(id, _ => act(id));
    }
}
