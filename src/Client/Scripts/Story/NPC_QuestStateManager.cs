using Everglow.Story;
using Everglow.World;

namespace Everglow.Scripts;

/// <summary>Goes to the state that fits how far the player is with a quest.</summary>
[ForArchives]
public sealed class NPC_QuestStateManager : ActionScript
{
    public int questID = -1;
    public ActionState? NotAccepted, CanBeAccepted, Accepted, ReadyForTurnIn, Completed;
    /// <summary>Whether it follows each change of the player's quests. Its state must not change them itself then.</summary>
    public bool liveUpdate = true;
    public bool debugMessages;
    /// <summary>Whose states they are; without one it is the manager on the same object.</summary>
    public ActionStateManager? NPCActionStateManager;
    ActionState? currentState;

    public override string CustomInspectorName() => $"NPC Quest ({questID}) State Manager";

    public override void StartAction()
    {
        NPCActionStateManager = NPCActionStateManager.OrNull() ?? Object.Get<ActionStateManager>();
        if (questID == -1)
            Log.Error($"No Quest ID set for the NPC Quest State Manager script on {Object.Name}. "
                + "Please set a valid Quest ID to have it work.");
        else if (NPCActionStateManager == null)
            Log.Error($"No ActionStateManager found on {Object.Name} for the NPC Quest State Manager script. "
                + "Please add one and set it up with the correct states.");
        else ChangeNPCState(CheckQuestStatus());
    }

    ActionState? CheckQuestStatus()
    {
        var quest = Quest.Get(questID);
        if (PlayerQuestData.Mine.isQuestComplete(questID)) return Completed;
        if (PlayerQuestData.Mine.isQuestAccepted(questID)) return quest?.IsReadyForTurnin() == true ? ReadyForTurnIn : Accepted;
        return quest?.isQuestAvailable() == true ? CanBeAccepted : NotAccepted;
    }

    void ChangeNPCState(ActionState? newState)
    {
        if (!newState.IsAlive())
        {
            Log.Error($"Trying to change the NPC Quest State Manager state on {Object.Name} to a state that is not set up. "
                + "Please set up all the states for it to work.");
            return;
        }
        if (newState == currentState) return;
        currentState = newState;
        if (NPCActionStateManager!.ActionStates.Contains(newState)) NPCActionStateManager.GoToActionState(newState);
        else Run(GoToStateOnceListed(newState));
    }

    /// <summary>A manager that is made in the same frame may not know its states yet.</summary>
    IEnumerator<Wait> GoToStateOnceListed(ActionState newState)
    {
        yield return Wait.NextFrame;
        if (currentState == newState) NPCActionStateManager.OrNull()?.GoToActionState(newState);
    }

    protected override void OnEnabled()
    {
        if (Game.Instance is { } game) Hear(game.RefreshQuests, SetState);
    }

    void SetState()
    {
        if (!liveUpdate) return;
        if (debugMessages) Log.Warning(QuestConditions.Restarted(questID));
        RestartState();
    }
}
