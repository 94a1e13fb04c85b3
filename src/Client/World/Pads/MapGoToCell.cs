using Everglow.Entities;
using Everglow.Ui;

namespace Everglow.World;

/// <summary>An exit to another cell of the map. It may be locked by combat, by a quest or by monsters that are still alive.</summary>
[ForArchives]
public sealed class MapGoToCell : MapZone
{
    const float UnlockTime = 3;
    const string InCombat = "You can not leave while in combat!";

    public string TargetCell = "", TargetSpawnPad = "";
    public bool askFirst;
    public string askMessage = "Go this way?", askTitle = "Confirm", askYesText = "Yes", askNoText = "No";
    public bool LockedInCombat;
    public int LockedUntilQuestCompleteID;
    public string CustomQuestLockedMessage = "";
    /// <summary>Numbers of the monsters that have to be dead, separated by commas.</summary>
    public string LockedUntilMobDead = "";
    /// <summary>A cutscene that plays on the way; 0 for none.</summary>
    public int OptionalCutsceneID;

    readonly Dictionary<string, bool> MobLocks = [];
    bool isLocked;
    Routine? unlockingRoutine;

    protected override void OnEnabled()
    {
        base.OnEnabled();
        (isLocked, unlockingRoutine) = (false, null);
        if (MobLocks.Count == 0)
            foreach (string id in LockedUntilMobDead.Split(',', StringSplitOptions.RemoveEmptyEntries | StringSplitOptions.TrimEntries))
                MobLocks[id] = false;
        if (MobLocks.Count > 0) Hear(Entity.Killed, KillCheck);
        if (!LockedInCombat || Entity.mainPlayer is not { } player) return;
        Hear(player.OnStateChanged, LockMe);
        LockMe();               // the player may still be in combat from the last cell
    }

    /// <summary>Locks the exit during combat and for a short time afterwards.</summary>
    void LockMe()
    {
        unlockingRoutine?.Stop();
        unlockingRoutine = null;
        if (Entity.mainPlayer is { currentState: Entity.State.Combat }) isLocked = true;
        else if (isLocked) unlockingRoutine = Run(Unlock());
    }

    IEnumerator<Wait> Unlock()
    {
        yield return Wait.Seconds(UnlockTime);
        isLocked = false;
    }

    void KillCheck(Entity killed)
    {
        string id = killed.TargetString[2..];
        if (MobLocks.ContainsKey(id)) MobLocks[id] = true;
    }

    protected override void OnPlayerEnter()
    {
        if (Game.IsTalking || !Area.PlayerMayLeave() || Entity.mainPlayer is not { currentState: not Entity.State.Dead } player) return;
        if (Refusal(player.currentState) is { } why) UINotify.ShowError(why, 3);
        else if (Area.currentArea?.hasCell(TargetCell) != true) ChatLines.Warn($"Map Error: Cell: {TargetCell} does not exist.");
        else if (askFirst) Ask(askTitle, askMessage, askYesText, GoToCell, askNoText);
        else Run(GoNext());
    }

    string? Refusal(Entity.State state)
    {
        if (LockedUntilQuestCompleteID > 0 && Area.AboutQuest(LockedUntilQuestCompleteID) is { IsComplete: false } quest)
            return quest.Name == null ? "A certain quest must be completed to unlock this path."
                : CustomQuestLockedMessage != "" ? CustomQuestLockedMessage : $"Complete the quest '{quest.Name}' to unlock this path.";
        if (LockedInCombat && state == Entity.State.Combat) return InCombat;
        if (MobLocks.Any(static it => !it.Value && !HasFallen(it.Key))) return "You can not leave until you have defeated the enemy";
        return isLocked ? InCombat : null;
    }

    /// <summary>It may have fallen just now, or before the player came.</summary>
    static bool HasFallen(string id) => int.TryParse(id, out int number)
        && Area.currentArea?.getMonsterByMonMapID(number) is { currentState: Entity.State.Dead };

    IEnumerator<Wait> GoNext()
    {
        yield return Wait.EndOfFrame;
        GoToCell();
    }

    void GoToCell()
    {
        Entity.mainPlayer?.StopWalking();
        if (OptionalCutsceneID > 0) Area.PlayCutscene(OptionalCutsceneID);
        Area.currentArea?.GoToCell(TargetCell, TargetSpawnPad);
    }
}
