using Everglow.Story;

namespace Everglow.Scripts;

/// <summary>A step that needs a quest, which may still have to be asked for.</summary>
public abstract class QuestAction : ActionScript
{
    int wanted;

    /// <summary>Does what the step is for as soon as the quest is known.</summary>
    /// <remarks>Whoever leaves the state meanwhile does not want it any more.</remarks>
    protected void WhenKnown(int id)
    {
        wanted = id;
        if (Quest.Get(id) != null)
        {
            OnQuestLoaded();
            return;
        }
        Quests.OnQuestUpdated.Remove(OnQuestLoaded);
        Quests.OnQuestUpdated.Add(OnQuestLoaded);
        Tellum.Instance?.sendRequest(new RequestGetQuests([id]));
    }

    void OnQuestLoaded()
    {
        Quests.OnQuestUpdated.Remove(OnQuestLoaded);
        Act(wanted);
    }

    protected abstract void Act(int id);

    protected override void OnDisabled() => Quests.OnQuestUpdated.Remove(OnQuestLoaded);
}

[ForArchives]
public class AS_AcceptQuest : QuestAction
{
    public int questID = -1;

    public override string CustomInspectorName() => $"Accept New Quest ({questID})";

    public override void StartAction()
    {
        if (questID == -1)
            Log.Error($"{Object.Name} used AS_AcceptQuest but did not set a quest ID! Please set a quest ID to open the correct APOP.");
        else Accept(questID);
    }

    protected void Accept(int id)
    {
        var mine = PlayerQuestData.Mine;
        if (!mine.isQuestAccepted(id) && !mine.isQuestComplete(id)) WhenKnown(id);
    }

    protected override void Act(int id)
    {
        if (Quest.Get(id) is { } quest && quest.isQuestAvailable()) PlayerQuestData.Mine.acceptQuest(quest);
        else
            Log.Error($"Quest {id} is not available to accept or null! Please check the quest's requirements and make sure they are met "
                + "before trying to accept it.");
    }
}

/// <summary>Accepts one of several quests.</summary>
[ForArchives]
public sealed class AS_AcceptRandomQuest : AS_AcceptQuest
{
    public List<int> questIDs = [];
    public ListSelectionMode selectionMode;
    int lastQuestIndex = -1;

    public override string CustomInspectorName() =>
        $"Accept New Quest ({Labels.Count(questIDs, selectionMode, "quests") ?? " NONE SET! "})";

    public override void StartAction()
    {
        if (questIDs is not { Count: > 0 }) Log.Error($"{Object.Name} used AS_AcceptRandomQuest but the quest ID list is empty!");
        else Accept(ListUtil.GetNext(questIDs, selectionMode, ref lastQuestIndex));
    }
}

/// <summary>Turns a quest in.</summary>
[ForArchives]
public sealed class AS_CompleteQuest : ActionScript
{
    public int QuestID = 1;

    public override string CustomInspectorName() => $"Complete Quest ID# ({QuestID})";

    public override void StartAction()
    {
        if (!PlayerQuestData.Mine.isQuestComplete(QuestID)) PlayerQuestData.CompleteQuest(QuestID);
    }
}

/// <summary>Tells the server that the player has used something that a quest asks for.</summary>
[ForArchives]
public sealed class AS_CompleteQuestObjective : ActionScript
{
    [FormerName("QuestObjectiveID")] public int QuestID = 1;
    /// <summary>The name by which the quest knows it.</summary>
    public string RefForAdmin = "machine";
    public bool UseGameObjectNameAsRef;

    public override string CustomInspectorName() => $"Complete Objective ID# ({QuestID})";

    public override void StartAction()
    {
        if (UseGameObjectNameAsRef) RefForAdmin = Object.Name;
        if (!PlayerQuestData.Mine.IsObjectiveCompleteByRef(RefForAdmin)) QuestDeeds.Use(QuestID, RefForAdmin);
    }
}

/// <summary>Opens the page of a quest.</summary>
[ForArchives]
public sealed class AS_ShowQuest : QuestAction
{
    public int questID = -1;

    public override string CustomInspectorName() => $"Show Quest ({questID})";

    public override void StartAction()
    {
        if (questID == -1) Log.Error($"AS_ShowQuest on {Object.Name} did not set a quest ID!");
        else WhenKnown(questID);
    }

    protected override void Act(int id) => UIQuestTracker.ShowQuest(id);
}
