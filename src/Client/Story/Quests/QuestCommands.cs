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

    [ChatCommand("qaccept", Access = Access.Tester, Refusal = "")]
    static void HandleQAccept(string[] words) => WithQuest(words.ElementAtOrDefault(1), static id =>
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
        if (words.Length < 2) words = [words[0], id.ToString()];
        Tellum.Instance?.sendRequest(new RequestCmd("qreset", words));
        QuestsReset.Raise();
        if (id == 0) ChatLines.Warn("Bad Quest value sent.");
        else ChatLines.Notice($"Resetting Quest Chain starting at : {id} : {Quests.Get(id)?.Name}");
    });

    /// <summary>Without a number it is about the quest that the player follows.</summary>
    /// <remarks>Staff may mean one that the server does not tell players about.</remarks>
    static void WithQuest(string? word, Action<int> act)
    {
        if (string.IsNullOrEmpty(word) && UIQuestTracker.CurrentQuest is { } followed) act(followed.QuestID);
        else if (int.TryParse(word, out int id)) Quests.With(id > 0 ? [id] : [], () => act(id));
    }

    /// <summary>Lets staff complete the next objective of the followed quest.</summary>
    [ChatCommand("objective", Access = Access.Tester, Refusal = "")]
    static void HandleObjective(string[] words)
    {
        if (words.Length == 1 && UIQuestTracker.CurrentQuest is { } quest)
            Tellum.Instance?.sendRequest(new RequestObjective(quest.QuestID.ToString()));
    }

    [ChatCommand("questinfo")]
    static void HandleQuestInfo()
    {
        if (UIQuestTracker.CurrentQuest is not { } quest)
        {
            ChatLines.Warn("Please track a quest to see Quest Info.");
            return;
        }
        string none = LoadSaga(quest.storylineData) ? "Waiting for Data" : "None";
        string Number(int? id) => id?.ToString() ?? none;
        ChatLines.Notice($"Quest Info:\n    Quest ID: {quest.QuestID}\n    Quest Name: {quest.Name} ID: {quest.QuestID}"
            + $"\n    Quest Saga ID: {quest.StorylineID}\n"
            + $"    Quest Saga Name: {quest.storylineData?.Name ?? "None"}\n    First({quest.storylineData?.FirstQuestID ?? 0})"
            + $"\n    Next ({Number(Quests.GetNextQuest(quest)?.QuestID)})\n    Previous ({Number(Quests.Get(quest.prevQuest)?.QuestID)})");
    }

    [ChatCommand("sagainfo")]
    static void HandleSagaInfo()
    {
        if (UIQuestTracker.CurrentQuest?.storylineData is not { } saga)
        {
            ChatLines.Warn("No Saga for current quest.");
            return;
        }
        ChatLines.Notice("Saga Info:\n    Saga Name: " + saga.Name);
        int n = 0;
        foreach (int id in saga.QuestIDs ?? [])
            ChatLines.Notice($"    Quest {++n}: ID: {id} {Quests.Get(id)?.Name ?? "Waiting for data..."}");
        LoadSaga(saga);
    }

    /// <summary>Requests the quests of a saga, unless all are known.</summary>
    static bool LoadSaga(Storyline? saga)
    {
        if (saga?.QuestIDs is not { } ids || ids.TrueForAll(static id => Quests.Get(id) != null)) return false;
        Tellum.Instance?.sendRequest(new RequestGetQuests(ids));
        return true;
    }
}
