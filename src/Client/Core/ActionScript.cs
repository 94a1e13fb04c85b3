namespace Everglow.Core;

/// <summary>One step of a map's script.</summary>
public abstract class ActionScript : Component
{
    /// <summary>Whether it acts by itself when it starts, without a run.</summary>
    public bool autoStart;
    /// <summary>Whether a run of the script skips it.</summary>
    public bool disableAction;
    /// <summary>What the step works on.</summary>
    public SceneObject? myGameObject;
    string? inspectorName;
    SceneObject? targetOfAction;

    /// <summary>What the map tools call it.</summary>
    public virtual string? InspectorName
    {
        get => CustomInspectorName();
        set => inspectorName = value;
    }

    public SceneObject? TargetOfAction
    {
        get => targetOfAction.OrNull() ?? myGameObject;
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
    public virtual void InturruptAction() { }
    public virtual SceneObject VerifyMe(SceneObject? me) => me ?? Object;
}
