using System.Numerics;
using Everglow.Engine.Physics;
using Everglow.Engine.Platform;
using Everglow.Entities;
using Everglow.Figures;
using Everglow.Hud;
using Everglow.Social;
using Everglow.Story;
using Everglow.Ui;
using Everglow.World;

namespace Everglow.Machines;

/// <summary>An object of a map that the player can use, such as a lever, a chest or a shrine. Its children show its states.</summary>
[ForArchives]
public sealed class MapMachine : StateMachine, ITrigger, IWorldPress, IWorkedWithTarget
{
    public enum MapMachineInteractableType { Automatic, OnCellStart, OnClick, OnWalkEnter, OnStandOn, OnLeave, OnCutsceneEnd }

    /// <summary>After which time it can be used again, in seconds; never while the maximum is 0.</summary>
    [ForArchives]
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
    /// <summary>Whether it stays used as long as its quest lasts, also when the player comes back from another map.</summary>
    public bool SaveSessionState;
    public MachineRespawn Respawn = new();
    /// <summary>The number by which the server says that the player has used it before this visit; 0 for none.</summary>
    public int machineID;

    /// <summary>When used machines can be used again, also after the player was elsewhere.</summary>
    [PerVisit] static readonly Dictionary<string, float> backAt = [];
    /// <summary>The objectives for which used machines counted.</summary>
    [PerVisit] static readonly Dictionary<string, int> usedFor = [];

    Requirements requirements = new(), doneRequirements = new();
    /// <summary>What is remembered of it has this name.</summary>
    string key = "";
    bool entityDied;
    /// <summary>Whether the player has come, and it has not reacted yet.</summary>
    bool isEntered;
    float usedAt;
    /// <summary>Whether it counts as used only because its quest needs it no longer.</summary>
    bool wasUnneeded;

    static MapMachine() => PlayerQuestData.OnRemovedQuest.Add(static quest =>
    {
        foreach (var (machine, objective) in usedFor.ToList())
            if (Quests.Get(quest)?.Turnins.Any(one => one.QOID == objective) == true) usedFor.Remove(machine);
    });

    [CodeOnly] public string CurrentStateName { get; private set; } = "";
    /// <summary>Whether every action was complete at the last use.</summary>
    [CodeOnly] public bool IsComplete { get; private set; }
    /// <summary>What its actions ask or open.</summary>
    internal MapQuestion Question => field ??= new(this, InteractType == MapMachineInteractableType.Automatic);
    public bool IsReady => CurrentStateName == ReadyState;
    public bool IsUsing => CurrentStateName == UsingState;
    public bool IsUsed => CurrentStateName == UsedState;
    public bool IsClickable => InteractType == MapMachineInteractableType.OnClick && IsReady;

    Collider? Ground => Object.Get<Collider>();
    bool IsDone => doneRequirements.Count > 0 && doneRequirements.hasRequirements();
    bool LeadsAway => Actions.Exists(static one => one.ActionType == MapMachineActionType.GotoCell);
    bool ComesBack => Respawn.maxTime > 0 && !LeadsAway;
    bool PlayerHasQuest => Requirements.Exists(static one => one.IsOfHeldQuest) || DoneRequirements.Exists(static one => one.IsOfHeldQuest);
    /// <summary>Whether it has been used without effect: the server has refused it, or never heard of it.</summary>
    bool IsUnanswered => IsUsed && !backAt.ContainsKey(key) && Actions.Exists(static one => one.IsUnanswered);

    protected override void OnEnabled()
    {
        key = $"map{Area.currentArea?.ID}_{Object.Name}";
        if (Actions.Count == 0) Actions.Add(new() { ActionType = MapMachineActionType.NoAction });
        if (Actions.Exists(static one => one.ActionType == MapMachineActionType.QuestObjective))
            actionTime = MathF.Max(actionTime, LeastObjectiveTime);
        (requirements, doneRequirements) = (MapMachineRequirement.All(Requirements), MapMachineRequirement.All(DoneRequirements));
        entityDied = false;
        if (SyncToEntityDeath > 0) Hear(Entity.Killed, OnEntityKilled);
        Hear(Entity.myPlayerData.playerInventory.itemUpdated, _ => SetState());
        Hear(RequestClear.OnClearRequest, ResetMachine);
        Hear(QuestCommands.QuestsReset, ResetMachine);
        Hear(PlayerQuestData.OnRemovedQuest, _ => ResetByQuestID());
        if (Game.Instance is { } game) Hear(game.RefreshQuests, SetState);
        if (InteractType == MapMachineInteractableType.OnCutsceneEnd) Hear(Cutscenes.DialogEnd, _ => Interact());
        if (machineID > 0) Hear(ResponseMachineInteraction.OnMachineInteraction, OnMachineInteraction);
        if (CurrentStateName == "") ChangeToState(backAt.ContainsKey(key) || usedFor.ContainsKey(key) ? UsedState : NotReadyState);
        if (backAt.ContainsKey(key)) Run(GoRespawn());
        bool isForOnce = PlayerHasQuest && Actions.Exists(static one => one.OneTime);
        if (IsUnanswered) Run(TakeBack());
        else if (IsUsed && !isForOnce && !backAt.ContainsKey(key)) ResetMachine();
        else
        {
            // A new visit asks again what it requires, and its actions listen again.
            if (IsReady) ChangeToState(NotReadyState);
            SetState();
        }
    }

    /// <summary>What belongs to a quest starts again when the player no longer has the quest.</summary>
    void ResetByQuestID()
    {
        if (!IsUsing && !PlayerHasQuest && !backAt.ContainsKey(key) && Requirements.Count + DoneRequirements.Count > 0) ResetMachine();
    }

    void OnMachineInteraction(int id)
    {
        // The news may be late, and the quest given up.
        if (id != machineID || IsUsing || IsUsed || !PlayerHasQuest && !ComesBack) return;
        ChangeToState(UsedState);
        ComeBackLater();
    }

    /// <summary>Follows what the player has and has done.</summary>
    public void SetState()
    {
        if (!IsRunning || IsUsing || IsReady && !IsDone) return;
        if (IsDone)
        {
            if (IsUsed) return;
            wasUnneeded = true;
            ChangeToState(UsedState);
            return;
        }
        // The quest was not as far as it seemed.
        if (IsUsed && wasUnneeded) ChangeToState(NotReadyState);
        wasUnneeded = false;
        if (IsUsed && !backAt.ContainsKey(key) && Actions.Exists(static one => one.IsMissed))
        {
            ResetMachine();
            return;
        }
        // What comes back after a time is not brought back earlier by an item or a quest.
        if (IsUsed && (backAt.ContainsKey(key) || !Actions.Exists(static one => one is { OneTime: false, IsComplete: false }))) return;
        if (requirements.hasRequirements()) BecomeReady();
        else ChangeToState(NotReadyState);
    }

    void BecomeReady()
    {
        ChangeToState(ReadyState);
        foreach (var action in Actions) action.Prepare(this);
        // Not if enough monsters are dead already.
        if (IsReady && InteractType == MapMachineInteractableType.Automatic) Interact();
    }

    /// <summary>Lets clicks and feet find it; otherwise they reach what is behind it.</summary>
    void SetUsable(bool on)
    {
        if (Ground is { } area) area.Enabled = on;
        Object.Layer = Layers.Find(!on ? "Default" : InteractType == MapMachineInteractableType.OnClick ? "FakeUI" : "Level");
    }

    public void ChangeToState(string name)
    {
        bool isUsedNow = name == UsedState && !IsUsed;
        CurrentStateName = name;
        SetUsable(IsReady);
        Change(name);
        if (!isUsedNow) return;
        usedAt = Clock.Unscaled;
        FinishActions();
        // What works by itself would ask again without end.
        if (IsRunning && IsUnanswered && InteractType != MapMachineInteractableType.Automatic) Run(TakeBack());
    }

    /// <summary>Lets the player try again what has had no effect, also when the server was told again.</summary>
    IEnumerator<Wait> TakeBack()
    {
        yield return Wait.Until(() => Clock.Unscaled >= usedAt + PendingRequests.Patience + 1);
        if (IsUnanswered) ResetMachine();
    }

    /// <summary>Called when its use has brought an objective further.</summary>
    internal void HasCounted(int objective)
    {
        if (SaveSessionState) usedFor[key] = objective;
    }

    public void FinishActions()
    {
        foreach (var action in Actions) action.Finish();
    }

    public void ResetMachine()
    {
        backAt.Remove(key);
        usedFor.Remove(key);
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
            Run(SyncEntityDeathTimeout());
            return;
        }
        IsComplete = true;
        foreach (var action in Actions)
        {
            action.Execute();
            IsComplete &= action.IsComplete;
        }
        if (!IsComplete || !IsReady) return;
        if (actionTime > 0) Entity.mainPlayer?.animation.OrNull()?.CancelEmote();
        ChangeToState(UsingState);
        ComeBackLater();
    }

    void ComeBackLater()
    {
        if (!ComesBack) return;
        backAt[key] = Clock.Unscaled + Respawn.minTime + Random.Shared.NextSingle() * MathF.Max(0, Respawn.maxTime - Respawn.minTime);
        Run(GoRespawn());
    }

    IEnumerator<Wait> GoRespawn()
    {
        yield return Wait.Until(() => !backAt.TryGetValue(key, out float time) || Clock.Unscaled >= time);
        if (backAt.ContainsKey(key)) ResetMachine();
    }

    void OnEntityKilled(Entity dead)
    {
        if (dead.ID != SyncToEntityDeath) return;
        entityDied = true;
        Interact();
    }

    IEnumerator<Wait> SyncEntityDeathTimeout()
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
        // Whoever presses again while he works at it does not begin anew.
        if (!IsClickable || TimerSlider.IsAt(Object)) return;
        if (actionTime <= 0)
        {
            Interact();
            return;
        }
        Entity.mainPlayer?.StopWalking();
        Entity.mainPlayer?.doEmote(actionPlayerAnim, false);
        bool isPressed = PlayerPress.IsHandled;
        TimerSlider.Spawn(() =>
        {
            using var press = isPressed ? PlayerPress.Handle() : default;
            Interact();
        }, actionTime, Object);
    }

    void ITrigger.Enter(Collider other)
    {
        isEntered |= InteractType == MapMachineInteractableType.OnWalkEnter && MapZone.IsPlayer(other);
        Feel();
    }

    void ITrigger.Stay(Collider other) => Feel();

    /// <summary>Reacts to who stands on it, but not before the game has been given back.</summary>
    void Feel()
    {
        if (!isEntered && InteractType != MapMachineInteractableType.OnStandOn || GameHold.Has(Held.Keys)) return;
        isEntered = false;
        Interact();
    }

    void ITrigger.Exit(Collider other)
    {
        if (MapZone.IsPlayer(other)) isEntered = false;
        if (InteractType == MapMachineInteractableType.OnLeave && !GameHold.Has(Held.Keys)) Interact();
    }

    protected override void OnDisabled()
    {
        // Who leaves while it still moves has used it.
        if (IsUsing) ChangeToState(UsedState);
        foreach (var action in Actions) action.Dispose();
    }
}
