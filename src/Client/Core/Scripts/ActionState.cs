using System.Numerics;
using Everglow.Engine.Physics;

namespace Everglow.Core;

/// <summary>What starts a state's steps.</summary>
public enum ActionStateInteractionTypes { Not_Interactive = 0, AutoStart = 5, OnClick = 1, OnWalkEnter = 2, OnStandOn = 3, OnLeave = 4 }

/// <summary>Who can step on it.</summary>
public enum ActionStateCollisionTypes { MainPlayer = 0, AnyPlayer = 1, Monster = 3, Anything = 4 }

public enum ActionStateRepeatTypes { RunsEverTime, OncePerMapLoad }

/// <summary>One state of a map's script. It waits for what starts it, then runs the steps on its object, in their order.</summary>
[ForArchives]
public sealed class ActionState : Component, ITrigger, IWorldPress
{
    public string ActionStateName = "";
    public ActionStateInteractionTypes interactionType;
    public ActionStateCollisionTypes collisionType;
    public ActionStateRepeatTypes repeatType;
    /// <summary>Whether each step is logged as it runs, as a warning: the running game writes nothing below.</summary>
    public bool EnableDebugMessages;
    /// <summary>Whether it starts each time it is switched on, whatever else starts it.</summary>
    public bool AutoStart;
    /// <summary>What the steps work on if they name nothing else.</summary>
    [CodeOnly] public SceneObject? myGameObject;
    [CodeOnly] public ActionStateManager? myActionStateManager;

    readonly List<ActionScript> ActionScripts = [];
    bool dontDoAgain, objectOnStandTrigger, isRunningActions;
    Routine? runningActionCoroutine;
    ActionRunContext? currentRunContext;

    /// <summary>The name of the player's own body, by which triggers know him.</summary>
    public static Func<string?> MainPlayerName { get; set; } = static () => null;
    /// <summary>Raised when the player presses one that waits for a click.</summary>
    public static Signal<ActionState> Pressed { get; } = new();

    /// <summary>The step that ran last.</summary>
    [CodeOnly] public ActionScript? CurrentAction { get; private set; }
    public bool IsRunningActions() => isRunningActions;
    /// <summary>Whether it has run, and runs only once.</summary>
    public bool IsOver => dontDoAgain;
    /// <summary>Whether it starts by being switched on.</summary>
    public bool StartsByItself => AutoStart || interactionType == ActionStateInteractionTypes.AutoStart;

    protected override void OnEnabled()
    {
        objectOnStandTrigger = false;
        if (dontDoAgain) return;
        DoSetupLayers();
        DoAutoStart();
    }

    [Bindable]
    public void DoAutoStart()
    {
        if (StartsByItself) StartActions();
    }

    /// <summary>Puts its object where clicks, or feet, find it.</summary>
    public void DoSetupLayers()
    {
        if (interactionType == ActionStateInteractionTypes.OnClick) Object.Layer = Layers.Find("FakeUI");
        else if (interactionType is ActionStateInteractionTypes.OnWalkEnter or ActionStateInteractionTypes.OnStandOn
            or ActionStateInteractionTypes.OnLeave)
        {
            Object.Layer = Layers.Find("Level");
            Transform.WorldPosition = Transform.WorldPosition with { Z = 2 };
        }
    }

    public void OnWorldPress(Vector2 world)
    {
        if (interactionType != ActionStateInteractionTypes.OnClick) return;
        Pressed.Raise(this);
        StartActions();
    }

    void ITrigger.Enter(Collider other)
    {
        if (interactionType == ActionStateInteractionTypes.OnWalkEnter && IsCorrectCollisionType(other)) StartActions();
    }

    void ITrigger.Stay(Collider other)
    {
        if (interactionType != ActionStateInteractionTypes.OnStandOn || objectOnStandTrigger || !IsCorrectCollisionType(other)) return;
        objectOnStandTrigger = true;
        StartActions();
    }

    void ITrigger.Exit(Collider other)
    {
        objectOnStandTrigger = false;
        if (interactionType == ActionStateInteractionTypes.OnLeave && IsCorrectCollisionType(other)) StartActions();
    }

    /// <summary>Whether it is for whoever owns this collider.</summary>
    public bool IsCorrectCollisionType(Collider? col)
    {
        if (!col.IsAlive()) return false;
        switch (collisionType)
        {
            case ActionStateCollisionTypes.MainPlayer:
                if (MainPlayerName() is { } name) return col.Object.Name == name;
                Log.Info($"Entity MainPlayer is null! {Object.Name}");
                return false;
            // Bodies bear their target string; other players and monsters share a layer.
            case ActionStateCollisionTypes.AnyPlayer: return col.Object.Name.StartsWith("p:", StringComparison.Ordinal);
            case ActionStateCollisionTypes.Monster: return col.Object.Name.StartsWith("m:", StringComparison.Ordinal);
            default: return collisionType == ActionStateCollisionTypes.Anything;
        }
    }

    /// <summary>Runs its steps; a run that is not over ends, and the steps begin again.</summary>
    [Bindable]
    public void StartActions()
    {
        if (dontDoAgain) return;
        if (!IsRunning)
        {
            Log.Warning($"{Object.Path} is switched off, so its steps do not run");
            return;
        }
        if (!CallDepth.TryEnter(this)) return;
        try
        {
            if (isRunningActions)
            {
                if (EnableDebugMessages) Log.Warning($"ActionState is already running: {Object.Name}");
                StopRunningAllActions();
            }
            ActionScripts.Clear();
            foreach (var component in Object.Components)
                if (component is ActionScript step) ActionScripts.Add(step);
            var context = currentRunContext = new();
            isRunningActions = true;
            var run = Run(RunActions(context));
            if (currentRunContext != context) return;
            if (run.IsRunning) runningActionCoroutine = run;
            else ForgetRun();
        }
        finally
        {
            CallDepth.Leave();
        }
    }

    IEnumerator<Wait> RunActions(ActionRunContext context)
    {
        try
        {
            yield return Wait.For(ExecuteActionScripts(ActionScripts, myGameObject.OrNull() ?? Object, this, context));
            if (!context.stopRequested && repeatType == ActionStateRepeatTypes.OncePerMapLoad) Retire();
        }
        finally
        {
            if (currentRunContext == context) ForgetRun();
        }
    }

    /// <summary>It will not start again, so clicks reach what is behind it.</summary>
    void Retire()
    {
        dontDoAgain = true;
        if (interactionType == ActionStateInteractionTypes.OnClick) Object.Layer = Layers.Find("Default");
    }

    void ForgetRun() => (runningActionCoroutine, currentRunContext, isRunningActions) = (null, null, false);

    /// <summary>Ends the run before its next step.</summary>
    [Bindable]
    public void StopRunningActions()
    {
        if (currentRunContext != null) currentRunContext.stopRequested = true;
    }

    /// <summary>Ends the run now.</summary>
    [Bindable]
    public void StopRunningAllActions()
    {
        StopRunningActions();
        var run = runningActionCoroutine;
        ForgetRun();
        run?.Stop();
    }

    /// <summary>Runs steps one after the other; only a delay makes it wait.</summary>
    /// <param name="state">The state that they belong to, if any.</param>
    static IEnumerator<Wait> ExecuteActionScripts(List<ActionScript> steps, SceneObject defaultGameObject, ActionState? state,
        ActionRunContext context)
    {
        if (state != null) state.CurrentAction = null;
        for (int i = 0; i < steps.Count && !context.stopRequested; i++)
        {
            var step = steps[i];
            if (!step.IsAlive()) continue;
            if (!FrameShare.HasTime(step))
            {
                yield return Wait.Turn;         // after the steps that this one has started
                i--;                            // it may have been stopped meanwhile
                continue;
            }
            (step.myActionState, step.myActionStateManager) = (state, state?.myActionStateManager);
            step.myGameObject = step.myGameObject.OrNull() ?? defaultGameObject;
            if (context.ProcessConditionalAction(step) || !context.continueRunningActions || step.disableAction) continue;
            if (state is { EnableDebugMessages: true }) Log.Warning($"Running ActionScript {i}: {step.GetType().Name}");
            if (state != null) state.CurrentAction = step;
            if (step.ExecuteAction() is { } wait) yield return Wait.For(wait);
        }
    }

    /// <summary>Runs the steps of an object that is no state.</summary>
    public static Routine? StartActionsWithNoActionState(SceneObject? it)
    {
        if (!it.IsAlive())
        {
            Log.Warning("StartActionsWithNoActionState was given no object.");
            return null;
        }
        if (!it.IsActiveInScene)
        {
            Log.Warning($"Action scripts cannot start on an inactive object: {it.Name}");
            return null;
        }
        var steps = it.Components.OfType<ActionScript>().ToList();
        return steps.Count == 0 ? null : steps[0].Run(ExecuteActionScripts(steps, it, null, new()));
    }
}
