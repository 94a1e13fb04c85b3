/*
 * Decides whether a script may go on, by the player's quest data. Both conditions work alike: when
 * enabled they listen through Hear to an event of Game, a change restarts the state if liveUpdate
 * is on, and the restarted run can ask GetIfResult again. GetIfResult reads PlayerQuestData afresh
 * and answers false when there is no main player, whatever status is asked for. Only
 * If_Quest_Objective remembers something between checks, namely that it has held before.
 */
using Everglow.Entities;
using Everglow.Story;
using Everglow.World;

namespace Everglow.Scripts;

/// <summary>What the log says when quests restart a state.</summary>
static class QuestConditions
{
    public static string Restarted(int questID) =>
        $"The IF action looking for Quest ID# {questID} has liveUpdate turned on. "
            + "Something with the player's quest changes triggering the whole ActionState to restart and check the IFs again.";
}

/// <summary>Holds at one stage of a quest.</summary>
[ForArchives]
public sealed class If_Quest : ActionScriptIf
{
    public If.QuestStatus questStatus;
    public int questID = 1;
    public bool debugMessages, liveUpdate;

    public override string CustomInspectorName() => $"If Quest ID# {questID} is {questStatus}";

    protected override void OnEnabled()
    {
        // Without a Game at this moment nothing is subscribed, so liveUpdate has no effect until
        // an enabling that finds one.
        if (Game.Instance is { } game) Hear(game.RefreshQuests, Changed);
    }

    /// <summary>
    /// RefreshQuests hands over no quest number, so a change to any quest restarts the state, not
    /// just one to questID.
    /// </summary>
    void Changed()
    {
        if (!liveUpdate) return;
        if (debugMessages)
            Log.Warning($"The IF action looking for Quest #{questID} has Live Update enabled. "
                + "A change to the player's quests is restarting the ActionState.");
        RestartState();
    }

    public override bool GetIfResult()
    {
        if (Entity.mainPlayer == null)
        {
            if (debugMessages) Log.Warning($"If Quest #{questID} could not find the player's quest system.");
            return false;
        }
        bool isAccepted = PlayerQuestData.Mine.isQuestAccepted(questID), isComplete = PlayerQuestData.Mine.isQuestComplete(questID);
        // Three answers: null when the quest is not accepted or Quest.Get finds none, else whether
        // it is ready. With null both turn-in cases below are false, so a quest that was not
        // accepted does not count as "not ready".
        bool? isReady = isAccepted ? Quest.Get(questID)?.IsReadyForTurnin() : null;
        bool holds = questStatus switch
        {
            If.QuestStatus.QuestComplete => isComplete,
            If.QuestStatus.QuestAccepted => isAccepted,
            If.QuestStatus.QuestAcceptedOrComplete => isAccepted || isComplete,
            If.QuestStatus.NotComplete => !isComplete,
            If.QuestStatus.NotAccepted => !isAccepted,
            If.QuestStatus.NotAcceptedAndNotComplete => !isAccepted && !isComplete,
            If.QuestStatus.QuestAcceptedAndReadyForTurnIn => isReady == true,
            If.QuestStatus.QuestAcceptedButNotReadyForTurnIn => isReady == false,
            _ => false,
        };
        if (debugMessages) Log.Info($"Quest IF Result: {holds}\nQuest ID: {questID}\nRequested Status: {questStatus}");
        return holds;
    }
}

/// <summary>Holds at one stage of something that a quest asks for.</summary>
[ForArchives]
public sealed class If_Quest_Objective : ActionScriptIf
{
    public enum ObjectiveStatus { Complete, InProgressOrComplete, InProgressButNotComplete, NotStarted }

    public int questID = -1, questObjectiveID = -1;
    public ObjectiveStatus objectiveStatus;
    public bool onlyDoOnce = true, onlyWorksWhileOnQuest = true, showDebugMessages, liveUpdate;
    /// <summary>
    /// Set by the first check that holds; with onlyDoOnce it makes later checks false and stops
    /// restarts.
    /// </summary>
    bool isDone;

    public override string CustomInspectorName() => $"If Quest #{questID}, Objective #{questObjectiveID}: {objectiveStatus}";

    protected override void OnEnabled()
    {
        if (Game.Instance is { } game) Hear(game.questObjectiveDropped, Changed);
    }

    void Changed((int Quest, int Objective) told)
    {
        // The pair must match in both numbers, so another objective of the same quest restarts
        // nothing.
        if (!liveUpdate || told != (questID, questObjectiveID) || onlyDoOnce && isDone) return;
        if (showDebugMessages) Log.Warning($"Quest #{questID}, Objective #{questObjectiveID} updated. Retriggering the ActionState.");
        RestartState();
    }

    public override bool GetIfResult()
    {
        if (onlyDoOnce && isDone) return false;
        if (Entity.mainPlayer == null)
        {
            if (showDebugMessages) Log.Warning("If_Quest_Objective could not find the player's quest system.");
            return false;
        }
        var mine = PlayerQuestData.Mine;
        if (onlyWorksWhileOnQuest && !mine.isQuestAccepted(questID)) return false;
        // A completed quest counts as a completed objective, even if the objective itself is not
        // marked so.
        bool questDone = mine.isQuestComplete(questID), objectiveDone = mine.IsObjectiveComplete(questObjectiveID), isOver = questDone
            || objectiveDone;
        int quantity = mine.getObjectiveQuantity(questObjectiveID);
        // While neither is complete, a quantity of 3 satisfies both InProgress cases and a
        // quantity of -1 satisfies NotStarted alone.
        bool holds = objectiveStatus switch
        {
            ObjectiveStatus.Complete => isOver,
            ObjectiveStatus.InProgressOrComplete => isOver || quantity >= 0,
            ObjectiveStatus.InProgressButNotComplete => !isOver && quantity >= 0,
            ObjectiveStatus.NotStarted => !isOver && quantity <= 0,
            _ => false,
        };
        // Or-ing keeps an earlier success when a later check fails.
        isDone |= holds;
        if (showDebugMessages)
            Log.Info($"Quest Objective IF Result: {holds}\nQuest ID: {questID}\n"
                + $"Objective ID: {questObjectiveID}\nRequested Status: {objectiveStatus}\n"
                + $"Quest Complete: {questDone}\nObjective Complete: {objectiveDone}\nObjective Quantity: {quantity}");
        return holds;
    }
}
