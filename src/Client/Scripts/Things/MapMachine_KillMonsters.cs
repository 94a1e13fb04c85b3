using Everglow.Entities;
using Everglow.Ui;

namespace Everglow.Scripts;

/// <summary>Opens something once enough monsters have died: its manager goes to the state "Using".</summary>
[ForArchives]
public sealed class MapMachine_KillMonsters : Component
{
    public int totalMonstersToKill = 1;
    /// <summary>Whether it begins anew, whatever the map says of it.</summary>
    public bool ResetRoomOnExit;
    /// <summary>Without this, fallen players count too.</summary>
    public bool onlySpecificMonstersCount;
    public List<int> MonsterIds = [];
    public ActionState? Ready, Using, Used;
    public int monstersKilled;
    public bool roomCompleted;
    ActionStateManager? manager;

    protected override void OnEnabled() => Hear(Entity.Killed, Count);

    protected override void OnStart()
    {
        manager = Object.Get<ActionStateManager>();
        if (manager == null) return;
        Ready = Find(Ready, nameof(Ready));
        Using = Find(Using, nameof(Using));
        Used = Find(Used, nameof(Used));
        if (ResetRoomOnExit) (monstersKilled, roomCompleted) = (0, false);
        if (roomCompleted) manager.GoToActionState(Used);
        else CheckObjective();
    }

    ActionState? Find(ActionState? known, string name) => known.OrNull() ?? manager!.GetActionStateByGameObjectName(null, name);

    void Count(Entity dead)
    {
        if (!onlySpecificMonstersCount || MonsterIds.Contains(dead.ID))
        {
            monstersKilled++;
            Log.Info(onlySpecificMonstersCount ? "You killed a monster with a matching ID" : "You killed a monster.");
        }
        CheckObjective();
    }

    void CheckObjective()
    {
        if (monstersKilled >= totalMonstersToKill) manager?.GoToActionState(Using);
    }
}

/// <summary>Ends the run of its state when the player starts it again too soon.</summary>
[ForArchives]
public sealed class AS_SpamGuard : ActionScript
{
    public float spamGuardTime = 1;
    public bool useNotify = true;
    public string spamMessage = "You are doing that too fast O_O";
    float lastUsedTime = -999;

    public override string CustomInspectorName() => $"Spam Guard {spamGuardTime} Seconds ";

    public override void StartAction()
    {
        if (Clock.Now >= lastUsedTime + spamGuardTime)
        {
            lastUsedTime = Clock.Now;
            return;
        }
        myActionState.OrNull()?.StopRunningActions();
        if (useNotify) UINotify.Show(spamMessage, 3);
    }
}
