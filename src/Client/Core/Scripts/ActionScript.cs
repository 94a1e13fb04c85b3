using System.Numerics;

namespace Everglow.Core;

/// <summary>One step of a map's script: an action, a condition, or the mark at which a condition's part ends.</summary>
public abstract class ActionScript : PropertiesContainer
{
    /// <summary>Whether it acts by itself when it starts, without a run.</summary>
    public bool autoStart;
    /// <summary>Whether a run of the script skips it.</summary>
    public bool disableAction;
    /// <summary>What a map names for the step to work on; else that is what its state works on.</summary>
    public SceneObject? myGameObject;
    /// <summary>Whether a step that takes time is at work.</summary>
    [CodeOnly] public bool isRunning;
    /// <summary>The state whose run reached it last, and that state's manager.</summary>
    [CodeOnly] public ActionState? myActionState;
    [CodeOnly] public ActionStateManager? myActionStateManager;
    string? inspectorName;
    SceneObject? targetOfAction;

    /// <summary>What the map tools call it.</summary>
    public virtual string? InspectorName
    {
        get => CustomInspectorName();
        set => inspectorName = value;
    }

    /// <summary>What the step works on.</summary>
    public SceneObject? TargetOfAction
    {
        get => targetOfAction.OrNull() ?? myGameObject.OrNull();
        set => targetOfAction = value;
    }

    public virtual string? CustomInspectorName() => inspectorName;

    protected override void OnStart()
    {
        myGameObject ??= VerifyMe(myGameObject);
        CustomStart();
        if (autoStart && !disableAction) StartAction();
    }

    /// <summary>Called once, before anything else of the step.</summary>
    public virtual void CustomStart() { }
    /// <summary>Does what the step is for.</summary>
    public virtual void StartAction() { }
    /// <summary>Does it at a place, if it matters where.</summary>
    public virtual void StartActionAt(Vector3 place) => StartAction();
    /// <summary>Called when a run reaches the step.</summary>
    /// <returns>What the run waits for before its next step, if anything.</returns>
    public virtual IEnumerator<Wait>? ExecuteAction()
    {
        StartAction();
        return null;
    }

    public virtual void InturruptAction() { }
    public virtual SceneObject VerifyMe(SceneObject? me) => me.OrNull() ?? myActionState.OrNull()?.myGameObject.OrNull() ?? Object;

    /// <summary>Destroys what came with the step. The rest of the game, and the people in it, are not the map's to destroy.</summary>
    protected void Remove(SceneObject? it, float delay = 0)
    {
        if (!it.IsAlive()) return;
        if (Object.CameWith(it) && !Landmarks.Entities.Transform.IsBelow(it.Transform)) it.Destroy(delay);
        else Log.Warning($"{Object.Name}: a step may not destroy '{it.Name}', which did not come with it or holds all people.");
    }

    /// <summary>Whether it belongs to a state, which it then knows.</summary>
    public bool MyActionStateFound()
    {
        myActionState = myActionState.OrNull() ?? Object.GetAbove<ActionState>(true);
        if (myActionState != null) return true;
        Log.Warning($"myActionState is NULL for {Object.Name}'s ActionScript {GetType().Name} which means it cannot call StartActions.");
        return false;
    }

    /// <summary>Runs its whole state again, because what a condition asks for has changed.</summary>
    protected void RestartState()
    {
        if (MyActionStateFound()) myActionState!.StartActions();
    }
}
