using System.Numerics;
using Everglow.Engine.Physics;
using Everglow.Entities;
using Everglow.Figures;
using Everglow.Hud;
using Everglow.Social;
using Everglow.Story;
using Everglow.World;

namespace Everglow.Machines;

/// <summary>An object of a map that the player can use, such as a lever, a chest or a shrine. Its children show its states.</summary>
public sealed class MapMachine : StateMachine, ITrigger, IWorldPress, IWorkedWithTarget
{
    public enum MapMachineInteractableType { Automatic, OnCellStart, OnClick, OnWalkEnter, OnStandOn, OnLeave, OnCutsceneEnd }

    /// <summary>After which time it can be used again, in seconds; never while the maximum is 0.</summary>
    public sealed class MachineRespawn
    {
        public float minTime, maxTime;
    }

    const float LongestWaitForDeath = 2, LeastObjectiveTime = 0.5f;

    public MapMachineInteractableType InteractType = MapMachineInteractableType.OnClick;
    /// <summary>How long the player works at it.</summary>
    public float actionTime;
    public string actionPlayerAnim = "Idle";
    public List<MapMachineAction> Actions = [];
    /// <summary>What makes it ready, and what makes it used for good.</summary>
    public List<MapMachineRequirement> Requirements = [], DoneRequirements = [];
    /// <summary>The kind of monster whose death it waits for; 0 for none.</summary>
    public int SyncToEntityDeath;
    public string NotReadyState = "NotReady", ReadyState = "Ready", UsingState = "Using", UsedState = "Used";
    public bool SaveSessionState;
    public MachineRespawn Respawn = new();

    /// <summary>When used machines can be used again, also after the player was elsewhere.</summary>
    [PerVisit] static readonly Dictionary<string, float> backAt = [];

    Requirements ready = new(), done = new();
    bool entityDied;
    /// <summary>Whether it counts as used only because its quest needs it no longer.</summary>
    bool wasUnneeded;

    [CodeOnly] public string CurrentStateName { get; private set; } = "";
    /// <summary>Whether every action was complete at the last use.</summary>
    [CodeOnly] public bool IsComplete { get; private set; }
    public bool IsReady => CurrentStateName == ReadyState;
    public bool IsUsing => CurrentStateName == UsingState;
    public bool IsUsed => CurrentStateName == UsedState;
    public bool IsClickable => InteractType == MapMachineInteractableType.OnClick && IsReady;

    string SessionKey => $"map{Area.currentArea?.ID}_{Object.Name}";
    Collider? Ground => Object.Get<Collider>();
    bool IsDone => done.Count > 0 && done.hasRequirements();
    bool LeadsAway => Actions.Exists(static one => one.ActionType == MapMachineActionType.GotoCell);
    bool IsOfHeldQuest => Requirements.Exists(static one => one.IsOfHeldQuest) || DoneRequirements.Exists(static one => one.IsOfHeldQuest);

    protected override void OnEnabled()
    {
        if (Actions.Count == 0) Actions.Add(new() { ActionType = MapMachineActionType.NoAction });
        if (Actions.Exists(static one => one.ActionType == MapMachineActionType.QuestObjective)) actionTime = MathF.Max(actionTime, LeastObjectiveTime);
        (ready, done) = (MapMachineRequirement.All(Requirements), MapMachineRequirement.All(DoneRequirements));
        entityDied = false;
        if (SyncToEntityDeath > 0) Hear(Entity.Killed, OnEntityKilled);
        Hear(Entity.myPlayerData.playerInventory.itemUpdated, _ => SetState());
        Hear(RequestClear.OnClearRequest, ResetMachine);
        Hear(QuestCommands.QuestsReset, ResetMachine);
        Hear(PlayerQuestData.OnRemovedQuest, _ => ForgetQuest());
        if (Game.Instance is { } game) Hear(game.RefreshQuests, SetState);
        if (LeadsAway) Hear(Journey.Failed, ResetMachine);
        if (InteractType == MapMachineInteractableType.OnCutsceneEnd) Hear(Cutscenes.Ended, _ => Interact());
        if (!SaveSessionState) SessionState.DeleteKey(SessionKey);
        if (CurrentStateName == "") ChangeToState(backAt.ContainsKey(SessionKey) ? UsedState : NotReadyState);
        if (backAt.ContainsKey(SessionKey)) Run(GoRespawn());
        if (IsUsed && !IsOfHeldQuest && !backAt.ContainsKey(SessionKey)) ResetMachine();
        else
        {
            // A new visit asks again what it requires, and its actions listen again.
            if (IsReady) ChangeToState(NotReadyState);
            SetState();
        }
    }

    /// <summary>What belongs to a quest starts again when the player no longer has the quest.</summary>
    void ForgetQuest()
    {
        if (!IsUsing && !IsOfHeldQuest && !backAt.ContainsKey(SessionKey) && Requirements.Count + DoneRequirements.Count > 0) ResetMachine();
    }

    /// <summary>Follows what the player has and has done.</summary>
    public void SetState()
    {
        if (!IsRunning || IsUsing || IsReady && !IsDone) return;
        if (IsDone)
        {
            SetUsable(false);
            if (IsUsed) return;
            wasUnneeded = true;
            ChangeToState(UsedState);
            return;
        }
        // The quest was not as far as it seemed.
        if (IsUsed && wasUnneeded) ChangeToState(NotReadyState);
        wasUnneeded = false;
        // What comes back after a time is not brought back earlier by an item or a quest.
        if (IsUsed) return;
        if (ready.hasRequirements()) BecomeReady();
        else
        {
            SetUsable(false);
            ChangeToState(NotReadyState);
        }
    }

    void BecomeReady()
    {
        foreach (var action in Actions) action.Prepare(this);
        if (IsUsed) return;                        // enough monsters are dead already
        ChangeToState(ReadyState);
        SetUsable(true);
        if (InteractType == MapMachineInteractableType.Automatic) Interact();
    }

    void SetUsable(bool on)
    {
        if (Ground is { } area) area.Enabled = on;
        Object.Layer = Layers.Find(!on ? "Default" : InteractType == MapMachineInteractableType.OnClick ? "FakeUI" : "Level");
    }

    public void ChangeToState(string name)
    {
        bool isUsedNow = name == UsedState && !IsUsed;
        CurrentStateName = name;
        Change(name);
        if (isUsedNow) FinishActions();
    }

    public void FinishActions()
    {
        foreach (var action in Actions) action.Finish();
    }

    public void ResetMachine()
    {
        backAt.Remove(SessionKey);
        IsComplete = false;
        foreach (var action in Actions) action.Reset();
        ChangeToState(NotReadyState);
        SetState();
    }

    /// <summary>Does what the machine does, if it is ready.</summary>
    public void Interact()
    {
        if (!IsReady || !IsRunning) return;
        if (SyncToEntityDeath > 0 && !entityDied)
        {
            Run(WaitForDeath());
            return;
        }
        IsComplete = true;
        foreach (var action in Actions)
        {
            action.Execute();
            IsComplete &= action.IsComplete;
        }
        if (!IsComplete || !IsReady) return;
        SetUsable(false);
        ChangeToState(UsingState);
        if (SaveSessionState) SessionState.SaveValue(SessionKey, "True");
        if (Respawn.maxTime <= 0 || LeadsAway) return;
        backAt[SessionKey] = Clock.Unscaled + Respawn.minTime + Random.Shared.NextSingle() * MathF.Max(0, Respawn.maxTime - Respawn.minTime);
        Run(GoRespawn());
    }

    IEnumerator<Wait> GoRespawn()
    {
        yield return Wait.Until(() => !backAt.TryGetValue(SessionKey, out float time) || Clock.Unscaled >= time);
        if (backAt.ContainsKey(SessionKey)) ResetMachine();
    }

    void OnEntityKilled(Entity dead)
    {
        if (dead.ID != SyncToEntityDeath) return;
        entityDied = true;
        Interact();
    }

    IEnumerator<Wait> WaitForDeath()
    {
        yield return Wait.Seconds(actionTime > 0 ? actionTime : LongestWaitForDeath);
        if (entityDied) yield break;
        entityDied = true;
        Interact();
    }

    public void OnWorldPress(Vector2 world) => Press();

    /// <summary>What a click does; it may take the player some time.</summary>
    [Bindable]
    public void Press()
    {
        if (!IsClickable) return;
        if (actionTime <= 0)
        {
            Interact();
            return;
        }
        Entity.mainPlayer?.StopWalking();
        Entity.mainPlayer?.doEmote(actionPlayerAnim, false);
        TimerSlider.Spawn(Interact, actionTime, Object);
    }

    static bool IsPlayer(Collider other) => Entity.mainPlayer is { } player && other.Object == player.eGO;

    void ITrigger.Enter(Collider other)
    {
        if (InteractType == MapMachineInteractableType.OnWalkEnter && IsPlayer(other)) Interact();
    }

    void ITrigger.Stay(Collider other)
    {
        if (InteractType == MapMachineInteractableType.OnStandOn) Interact();
    }

    void ITrigger.Exit(Collider other)
    {
        if (InteractType == MapMachineInteractableType.OnLeave) Interact();
    }

    protected override void OnDisabled()
    {
        // Who leaves while it still moves has used it.
        if (IsUsing) ChangeToState(UsedState);
        foreach (var action in Actions) action.Dispose();
    }
}
