using Everglow.Audio;
using Everglow.Entities;
using Everglow.Fight;
using Everglow.Items;
using Everglow.Social;
using Everglow.Story;
using Everglow.Ui;
using Everglow.World;

namespace Everglow.Machines;

public enum MapMachineActionType
{
    StartCutscene, CompleteQuest, OpenApop, TransferToMap, GotoCell, OpenShop, PlayAnimation, PlayerSay, OtherPlayersSay, KillMonsters,
    Notify, QuestObjective, ShowDialog, ShowQuests, PlaySFX_Value, PlayBackgroundMusic_ValueID, NoAction, TransferToMapNoPopUp,
}

/// <summary>One thing that a machine of a map does.</summary>
[ForArchives]
public sealed class MapMachineAction
{
    public MapMachineActionType ActionType;
    /// <summary>What it is about; its meaning depends on the type.</summary>
    public string Value = "";
    /// <summary>How many must die.</summary>
    public int Quantity;
    public string Message = "";
    /// <summary>What is shown until enough have died.</summary>
    public string FailMessage = "";
    /// <summary>Whether it is done only once, until the machine starts again.</summary>
    public bool OneTime = true;

    MapMachine? myMachine;
    int currentKills, countBefore;
    bool isCounting;

    public bool IsComplete { get; private set; }
    /// <summary>Whether the server was told of its use and has done nothing yet.</summary>
    public bool IsUnanswered { get; private set; }

    /// <summary>Whether the player has no longer what he found here, although a quest still wants it.</summary>
    public bool IsMissed => IsComplete && ActionType == MapMachineActionType.QuestObjective && myMachine != null
        && PlayerQuestData.Mine.ObjectiveOfMachine(Number, myMachine.Object.Name) is { WantedItem: not null, Have: 0 };

    int Number => ValueParser.GetInt(Value);
    bool IsReached => currentKills >= Quantity;

    /// <summary>Called each time its machine becomes ready.</summary>
    public void Prepare(MapMachine owner)
    {
        myMachine = owner;
        if (ActionType != MapMachineActionType.KillMonsters) return;
        if (!isCounting) Entity.Killed.Add(EntityDeath);
        isCounting = true;
        ShowKills();
    }

    /// <summary>Lets it be done again. The dead stay counted: what they have opened opens again by itself.</summary>
    public void Reset()
    {
        Game.Instance?.RefreshQuests.Remove(onRefreshQuests);
        (IsComplete, IsUnanswered) = (false, false);
    }

    /// <summary>Stops listening.</summary>
    public void Dispose()
    {
        if (isCounting) Entity.Killed.Remove(EntityDeath);
        isCounting = false;
        Cutscenes.DialogEnd.Remove(DialogQuestComplete);
    }

    public void Execute()
    {
        if (!OneTime || !IsComplete) IsComplete = Do();
    }

    /// <returns>Whether that was all.</returns>
    bool Do()
    {
        switch (ActionType)
        {
            case MapMachineActionType.StartCutscene: return Play(static id => Cutscenes.PlayCinematic(id));
            case MapMachineActionType.ShowDialog: return Play(static id => Cutscenes.Play(id));
            case MapMachineActionType.CompleteQuest:
                if (!PlayerQuestData.Mine.isQuestComplete(Number)) PlayerQuestData.CompleteQuest(Number);
                return true;
            case MapMachineActionType.OpenApop:
                if (Combat.Instance?.inCombat() == true)
                {
                    Combat.Instance.DisplayCombatMessage("Please exit combat before performing this action", true);
                    return false;
                }
                myMachine?.Question.Open(() => Apop.Open(Number));
                return true;
            case MapMachineActionType.TransferToMap:
                myMachine?.Question.Ask("Go to Area", Message != "" ? Message : $"Do you want to go to {Value}?", "Go",
                    () => Area.moveToArea(Value), "Not Now");
                return true;
            case MapMachineActionType.TransferToMapNoPopUp:
                Area.moveToArea(Value);
                return true;
            case MapMachineActionType.GotoCell:
                if (ValueParser.GetStringList(Value) is not [var cell, var pad, ..]) return true;
                Area.currentArea?.GoToCell(cell, pad);
                return IsUnanswered = true;
            case MapMachineActionType.OpenShop:
                myMachine?.Question.Open(() => PendingRequests.Send(new RequestLoadShop(Number)));
                return true;
            case MapMachineActionType.PlayAnimation: return false;
            case MapMachineActionType.PlayerSay:
                if (Entity.mainPlayer?.Name is { } me) UIChatActions.SpawnBubble(me, Message);
                return true;
            case MapMachineActionType.OtherPlayersSay:
                foreach (var other in Entity.AllPlayers())
                    if (!other.isMainPlayer && other.inSameFrame()) UIChatActions.SpawnBubble(other.Name ?? "", Message);
                return true;
            case MapMachineActionType.KillMonsters:
                ShowKills();
                return IsReached;
            case MapMachineActionType.Notify:
                UINotify.Show(Message, 3);
                return true;
            case MapMachineActionType.ShowQuests:
                myMachine?.Question.Open(() => UIQuests.ShowQuestUI(ValueParser.GetIntList(Value), null));
                return true;
            case MapMachineActionType.PlaySFX_Value:
                AudioManager.Play(Value);
                return true;
            case MapMachineActionType.PlayBackgroundMusic_ValueID:
                if (Number >= 0) Music.Play(Number, asAreaMusic: true);
                return true;
            default: return true;
        }
    }

    bool Play(Action<int> play)
    {
        var ids = ValueParser.GetIntList(Value);
        bool waits = ids is [_, > 0, ..];
        if (waits) Cutscenes.DialogEnd.Add(DialogQuestComplete);
        play(ids.Count > 0 ? ids[0] : -1);
        return !waits || IsComplete;
    }

    void DialogQuestComplete(int cutscene)
    {
        if (ValueParser.GetIntList(Value) is not [var own, var quest, ..] || own != cutscene) return;
        Cutscenes.DialogEnd.Remove(DialogQuestComplete);
        PlayerQuestData.CompleteQuest(quest);
        IsComplete = true;
    }

    /// <summary>Called when the machine has been used.</summary>
    public void Finish()
    {
        if (ActionType != MapMachineActionType.QuestObjective || !IsComplete || IsUnanswered || myMachine == null) return;
        QuestDeeds.Use(Number, myMachine.Object.Name);
        (IsUnanswered, IsComplete, countBefore) = (true, false, PlayerQuestData.Mine.getObjectiveQuantity(Number));
        Game.Instance?.RefreshQuests.Add(onRefreshQuests);
    }

    void onRefreshQuests()
    {
        Game.Instance?.RefreshQuests.Remove(onRefreshQuests);
        (IsUnanswered, IsComplete) = (false, true);
        if (PlayerQuestData.Mine.getObjectiveQuantity(Number) > countBefore) myMachine?.HasCounted(Number);
    }

    void EntityDeath(Entity dead)
    {
        if (IsReached || !ValueParser.GetIntList(Value).Exists(id => id == -1 || id == dead.ID)) return;
        currentKills++;
        ShowKills();
    }

    void ShowKills()
    {
        string text = MAKillMonsters.Progress(Message, FailMessage, Quantity - currentKills);
        if (text != "") UINotify.Update(text);
        if (!IsReached) return;
        IsComplete = true;
        myMachine?.ChangeToState(myMachine.UsedState);
    }
}
