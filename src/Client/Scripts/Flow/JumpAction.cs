/*
 * Steps that move a script to another state. StartAction of a JumpAction checks its target and
 * then hands JumpLater a callback; the routine waits at least a frame, looks up the manager and
 * calls it. Disabling the step stops the routine, so a pending jump dies with it.
 * AS_GotoRandomActionState stands apart: it sets the end action of its base class and lets
 * EndAction do the rest.
 */
namespace Everglow.Scripts;

/// <summary>A step that leads to another state, after a delay.</summary>
public abstract class JumpAction : ActionScript
{
    /// <summary>Whose state changes; without one it is the manager above the step.</summary>
    public ActionStateManager? optionalActionStateManager;
    public float delay;
    /// <summary>
    /// The last routine started; IsGoing asks it whether a jump is still pending.
    /// </summary>
    Routine? jump;

    protected bool IsGoing => jump is { IsRunning: true };
    protected ActionStateManager? Manager => optionalActionStateManager.OrNull() ?? Object.GetAbove<ActionStateManager>(true);

    /// <summary>
    /// The callback runs only after the wait, so what it reads from the step's fields is their
    /// value then, not at the start.
    /// </summary>
    protected void JumpLater(Action<ActionStateManager> go) => jump = Run(Jump(go));

    IEnumerator<Wait> Jump(Action<ActionStateManager> go)
    {
        // Even with no delay the manager is not called from within StartAction, but a frame later
        // at the earliest.
        yield return Wait.NextFrame;
        if (delay > 0) yield return Wait.Seconds(delay);
        // Looked up after the wait; without a manager by then, the jump ends silently.
        if (Manager is { } manager) go(manager);
    }

    // Whoever leaves the state meanwhile goes nowhere else.
    protected override void OnDisabled() => StopRoutines();
}

/// <summary>Goes to a state.</summary>
[ForArchives]
public sealed class AS_GotoActionState : JumpAction
{
    public SceneObject? GotoActionState;

    public override string CustomInspectorName() => $"Goto Action State ({GotoActionState?.Name ?? "None"})";

    public override void StartAction()
    {
        // A second start while a jump is pending, or a target that is the step's own object, is
        // ignored without a log.
        if (IsGoing || GotoActionState == Object) return;
        if (!GotoActionState.IsAlive()) Log.Error($"You forgot to assign the GotoActionState on {Object.Name}");
        else JumpLater(manager => manager.ChangeActionState(GotoActionState));
    }
}

/// <summary>Goes to the state of a name.</summary>
[ForArchives]
public sealed class AS_GotoActionState_ByString : JumpAction
{
    public enum LookupMode { ActionStateName, GameObjectName }

    public string targetName = "";
    public LookupMode lookupMode;

    public override string CustomInspectorName() => $"Goto Action State ({lookupMode}: {(targetName == "" ? "None" : targetName)})";

    public override void StartAction()
    {
        string me = $"AS_GotoActionState_ByString on {Object.Name}: ";
        if (string.IsNullOrWhiteSpace(targetName)) Log.Error(me + "targetName is empty.");
        else if (NameOf(Manager?.currentActionStateGameObject.OrNull()) == targetName)
            Log.Warning($"{me}target '{targetName}' is the current state. Skipping to avoid a loop.");
        else JumpLater(manager =>
        {
            if (lookupMode == LookupMode.GameObjectName) manager.GoToActionStateByObjectName(targetName);
            else manager.GoToActionStateByActionStateName(targetName);
        });
    }

    /// <summary>
    /// Gives null when there is no state or, by ActionStateName, no ActionState on it; null differs
    /// from any usable targetName, so the jump is then tried.
    /// </summary>
    string? NameOf(SceneObject? state) =>
        lookupMode == LookupMode.GameObjectName ? state?.Name : state?.Get<ActionState>()?.ActionStateName;
}

/// <summary>Goes to the state after the present one.</summary>
[ForArchives]
public sealed class AS_GotoNextActionState : JumpAction
{
    public override string CustomInspectorName() => "Goto Next ActionState";

    public override void StartAction()
    {
        if (IsGoing) return;
        if (Manager == null) Log.Error("GotoNextActionState: No ActionStateManager found.");
        else JumpLater(static manager => manager.GotoNextActionState());
    }
}

/// <summary>Goes to the state before the present one.</summary>
[ForArchives]
public sealed class AS_GotoPreviousActionState : JumpAction
{
    public override string CustomInspectorName() => "Goto Previous ActionState";

    public override void StartAction()
    {
        if (IsGoing) return;
        if (Manager == null) Log.Error("GotoPreviousActionState: No ActionStateManager found.");
        else JumpLater(static manager => manager.GotoPreviousActionState());
    }
}

/// <summary>Goes to any of several states.</summary>
[ForArchives]
public sealed class AS_GotoRandomActionState : ActionScriptWithEndActions
{
    public List<SceneObject?> GotoActionStates = [];

    public override void StartAction()
    {
        if (GotoActionStates.Count == 0)
        {
            Log.Error($"{Object.Name} has a GotoRandomActionState on it, but the list is empty!");
            return;
        }
        // Next excludes its upper bound: a list of 3 gives index 0, 1 or 2.
        EndActionGameObject = GotoActionStates[Random.Shared.Next(GotoActionStates.Count)];
        SafetyCheck();
        endAction = EndActions.GotoActionState;
        EndAction();
    }
}
