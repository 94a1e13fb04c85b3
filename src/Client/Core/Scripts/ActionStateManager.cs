namespace Everglow.Core;

/// <summary>The script of one thing in a map. Its children are states, of which one is active.</summary>
[ForArchives]
public sealed class ActionStateManager : Component
{
    public enum MyGamePieceIs { Parent, Self, Custom }

    public MyGamePieceIs myGamePieceIs;
    /// <summary>What the steps of all states work on if they name nothing else.</summary>
    public SceneObject? myGameObject;
    /// <summary>The first state; without one it is the first child.</summary>
    public SceneObject? StartingActionStateGameObject;

    /// <summary>Its states, in their order.</summary>
    [CodeOnly] public List<ActionState> ActionStates { get; } = [];
    [CodeOnly] public SceneObject? currentActionStateGameObject { get; private set; }
    [CodeOnly] public ActionState? ActionStateScript { get; private set; }

    protected override void OnCreated()
    {
        myGameObject ??= FindGamePiece();
        StartingActionStateGameObject ??= Transform.Children is [var first, ..] ? first.Object : null;
        currentActionStateGameObject = StartingActionStateGameObject;
        foreach (var child in Transform.Children)
            if (child.Object.Get<ActionState>() is { } state) ActionStates.Add(state);
        if (ActionStates.Count == 0)
            Log.Error($"The Action State Manager on {myGameObject.Name} has no children with action scripts on them!");
        // None may run before the first one is entered.
        foreach (var state in ActionStates)
        {
            (state.myGameObject, state.myActionStateManager) = (myGameObject, this);
            state.Object.IsActive = false;
        }
    }

    SceneObject FindGamePiece()
    {
        if (myGamePieceIs == MyGamePieceIs.Custom)
            Log.Error($"Action State Manager on {Object.Name} was set as custom, but the ME is null! Please add add one. "
                + "Setting it to itself for now.");
        return myGamePieceIs == MyGamePieceIs.Parent && Transform.Parent is { } parent ? parent.Object : Object;
    }

    protected override void OnStart() => ActivateActionState();

    /// <summary>Enters the present state.</summary>
    [Bindable]
    public void ActivateActionState() => Run(EnterFirst());

    IEnumerator<Wait> EnterFirst()
    {
        if (ActionStates.Count == 0) yield break;
        yield return Wait.NextFrame;
        Enter();
    }

    void Enter()
    {
        if (currentActionStateGameObject.OrNull() is not { } it) return;
        it.IsActive = true;
        ActionStateScript = it.Get<ActionState>();
        // One that starts by itself has done so.
        if (ActionStateScript is { interactionType: ActionStateInteractionTypes.Not_Interactive, StartsByItself: false })
            ActionStateScript.StartActions();
    }

    /// <summary>Goes to any object, in the next frame.</summary>
    public void ChangeActionState(SceneObject? newActionState)
    {
        if (newActionState.IsAlive() && IsRunning) Run(Change(newActionState));
    }

    IEnumerator<Wait> Change(SceneObject next)
    {
        yield return Wait.NextFrame;
        if (!next.IsAlive()) yield break;
        if (currentActionStateGameObject.IsAlive()) currentActionStateGameObject.IsActive = false;
        currentActionStateGameObject = next;
        Enter();
        foreach (var state in ActionStates)
            if (state.IsAlive() && state.Object != currentActionStateGameObject) state.Object.IsActive = false;
    }

    /// <summary>Goes to one of its states, in the next frame.</summary>
    public void GoToActionState(ActionState? state)
    {
        if (state.IsAlive() && ActionStates.Contains(state)) ChangeActionState(state.Object);
        else
            Log.Error("ActionStateManager: Tried to switch to a state that isn't in the list. "
                + $"Manager: {Object.Name}, state: {state?.Object.Name ?? "null"}");
    }

    [Bindable] public void GoToActionStateByActionStateName(string stateName) =>
        GoTo(stateName, ActionStates.Find(state => state.IsAlive() && state.ActionStateName == stateName));
    [Bindable] public void GoToActionStateByObjectName(string stateName) =>
        GoTo(stateName, ActionStates.Find(state => state.IsAlive() && state.Object.Name == stateName));

    void GoTo(string name, ActionState? found)
    {
        if (found != null) ChangeActionState(found.Object);
        else Log.Error($"ActionStateManager: No ActionState found with name '{name}'");
    }

    [Bindable] public void GotoNextActionState() => GoAlong(1);
    [Bindable] public void GotoPreviousActionState() => GoAlong(-1);

    void GoAlong(int step)
    {
        int count = ActionStates.Count,
            at = ActionStates.FindIndex(state => state.IsAlive() && state.Object == currentActionStateGameObject);
        for (int tried = 1; at >= 0 && tried < count; tried++)
        {
            if (!ActionStates[(at + step * tried + count * count) % count].IsAlive()) continue;
            ChangeActionState(ActionStates[(at + step * tried + count * count) % count].Object);
            return;
        }
    }

    /// <summary>The state on the child of that name, or else the given one.</summary>
    public ActionState? GetActionStateByGameObjectName(ActionState? actionState, string gameObjectName)
    {
        var found = Object.Find(gameObjectName) is { } child ? child.Get<ActionState>() : actionState;
        if (found == null) Log.Warning($"On {Object.Name}: add a child object named {gameObjectName} that carries an ActionState.");
        return found;
    }
}
