/*
 * Answers script conditions about fights and deaths through GetIfResult, and calls RestartState
 * when an answer may have changed. IF_InCombat and If_MonsterKilled learn of changes from signals
 * they hear while enabled; If_PlayerState compares the state at each update instead. The first two
 * ask about the main player or about the target of a Targetable above them, as their field who
 * decides. If_MonsterKilled gathers its progress in fields, and being asked can change them.
 */
using Everglow.Entities;
using Everglow.Fight;

namespace Everglow.Scripts;

/// <summary>Whom a condition asks about.</summary>
public enum Who { MainPlayerOnly, PlayerWithThisEquipped, MonsterContainingThis }

/// <summary>Holds while somebody fights, and for a moment after.</summary>
[ForArchives]
public sealed class IF_InCombat : ActionScriptIf
{
    public Who who;
    public bool liveUpdate;
    public float graceSeconds = 1;
    Entity? customEntity;
    /// <summary>
    /// Makes the time since the last change infinite, so the grace time cannot hold before any
    /// change was heard.
    /// </summary>
    float lastCombatChangeTime = float.NegativeInfinity;
    Routine? pendingLeaveRerun;

    public override string CustomInspectorName() => $"If In Combat ({who})";

    /// <summary>
    /// The entity is kept once found; until then each call searches again.
    /// </summary>
    Entity? It => who == Who.MainPlayerOnly ? Entity.mainPlayer : customEntity ??= Object.GetAbove<Targetable>(true)?.target;

    protected override void OnEnabled()
    {
        // The time of a change matters only for the grace time, and a rerun only with liveUpdate,
        // so without both there is nothing to hear.
        if (!liveUpdate && graceSeconds <= 0) return;
        Hear(Entity.EnteredCombat, it => Changed(it, false));
        Hear(Entity.LeftCombat, it => Changed(it, true));
    }

    void Changed(Entity it, bool hasLeft)
    {
        if (it != It) return;
        lastCombatChangeTime = Clock.Now;
        if (!liveUpdate) return;
        // A newer change outdates the waiting rerun: after leaving at 10 and entering again at
        // 10.5, nothing more happens at 11.
        pendingLeaveRerun?.Stop();
        // Right after leaving, GetIfResult still holds because of the grace time, so a restart now
        // would see no difference.
        if (hasLeft && graceSeconds > 0) pendingLeaveRerun = Run(RerunLater());
        else RestartState();
    }

    IEnumerator<Wait> RerunLater()
    {
        // GetIfResult still holds when exactly graceSeconds have passed, so the wait after this
        // one asks for strictly more.
        yield return Wait.Seconds(graceSeconds);
        // By now the moment is over.
        yield return Wait.Until(() => Clock.Now - lastCombatChangeTime > graceSeconds);
        pendingLeaveRerun = null;
        RestartState();
    }

    public override bool GetIfResult() =>
        It is { } it && (it.currentState == Entity.State.Combat || graceSeconds > 0 && Clock.Now - lastCombatChangeTime <= graceSeconds);
}

/// <summary>Holds while somebody is dead, alive or in a fight.</summary>
[ForArchives]
public sealed class If_PlayerState : ActionScriptIf
{
    [Flags]
    public enum PlayerState { Dead = 1, Alive = 2, Combat = 4 }

    public Who who;
    /// <summary>
    /// Several states can be accepted together: Dead and Combat are 1 + 4 = 5.
    /// </summary>
    public PlayerState states = PlayerState.Combat;
    public bool liveUpdate = true, logState;
    Targetable? targetable;
    Entity.State? lastSeenState;

    public override string CustomInspectorName() => $"If Player State ({who}: {states})";

    /// <summary>
    /// Only the Targetable is kept, and searched for again if it is gone. Its target is read each
    /// time, so a new target is noticed.
    /// </summary>
    Entity? It => who == Who.MainPlayerOnly ? Entity.mainPlayer
        : (targetable = targetable.OrNull() ?? Object.GetAbove<Targetable>(true))?.target;

    protected override void OnUpdate()
    {
        if (!liveUpdate) return;
        var now = It?.currentState;
        if (now == lastSeenState) return;
        // A missing entity is remembered too, without a restart. When it appears, even its first
        // state is a change from null and restarts the actions.
        lastSeenState = now;
        if (now != null) RestartState();
    }

    public override bool GetIfResult()
    {
        var state = It?.currentState;
        if (logState) Log.Info($"If Player State ({who}): current = {state?.ToString() ?? "NO ENTITY YET"}, accepted = {states}");
        // A state other than Dead or Combat counts as Alive, so a fighting player does not match
        // Alive by itself.
        return state != null
            && states.HasFlag(state switch { Entity.State.Dead => PlayerState.Dead, Entity.State.Combat => PlayerState.Combat,
                _ => PlayerState.Alive });
    }
}

/// <summary>Holds once enough monsters have died.</summary>
[ForArchives]
public sealed class If_MonsterKilled : ActionScriptIf
{
    /// <summary>The kinds that count; without any all do, and without <see cref="PlayerMustBeKiller"/> fallen players too.</summary>
    public List<int> OptionalMonsterIDs = [];
    public int MonsterKillCount = 10;
    /// <summary>Whether its state runs again when the number is reached, and how many seconds later.</summary>
    public bool RerunActionsWhenComplete = true;
    public float TimerDelayActions;
    public bool PlayerMustBeKiller = true, WaitForDeathAnimation, OnlyCompleteOnce = true, ResetCountOnEnd;
    /// <summary>
    /// Victims of the main player whose Killed signal has yet to come.
    /// </summary>
    readonly HashSet<string> mainPlayerKills = [];
    int currentCount;
    bool isCompleted, rerunQueued;

    public override string CustomInspectorName() =>
        $"If {MonsterKillCount} {(OptionalMonsterIDs.Count > 0 ? "Selected " : "")}Monster(s) Killed";

    protected override void OnEnabled()
    {
        if (PlayerMustBeKiller)
            Hear(MonKill.KilledByMP, it =>
            {
                if (WaitForDeathAnimation) mainPlayerKills.Add(it.TargetString);
                else Count(it);
            });
        if (WaitForDeathAnimation)
            Hear(Entity.Killed, it =>
            {
                // Remove succeeds only for a noted victim and strikes it out, so one noted kill
                // counts once.
                if (!PlayerMustBeKiller || mainPlayerKills.Remove(it.TargetString)) Count(it);
            });
        else if (!PlayerMustBeKiller) Hear(Entity.DeathStarted, Count);
    }

    protected override void OnDisabled()
    {
        // The count and the completion outlast a disabling; only noted victims and the mark for a
        // queued rerun are dropped.
        mainPlayerKills.Clear();
        rerunQueued = false;
    }

    void Count(Entity it)
    {
        // GetIfResult sets isCompleted, not this method, so OnlyCompleteOnce ends the counting
        // only after the condition was asked and held.
        if (isCompleted && OnlyCompleteOnce || OptionalMonsterIDs.Count > 0 && !OptionalMonsterIDs.Contains(it.ID)) return;
        if (++currentCount < MonsterKillCount) return;
        // Holds the count at the goal: with 10 needed, an eleventh death gives 11 and then 10
        // again.
        currentCount = MonsterKillCount;
        if (!RerunActionsWhenComplete || rerunQueued) return;
        // Further deaths during the delay do not queue a second rerun.
        rerunQueued = true;
        Run(Rerun());
    }

    IEnumerator<Wait> Rerun()
    {
        if (TimerDelayActions > 0) yield return Wait.Seconds(TimerDelayActions);
        RestartState();
        rerunQueued = false;
    }

    public override bool GetIfResult()
    {
        if (currentCount < MonsterKillCount) return false;
        isCompleted = true;
        // Asking uses up the kills here, so a second question right after a success finds a count
        // of 0.
        if (ResetCountOnEnd) currentCount = 0;
        return true;
    }
}
