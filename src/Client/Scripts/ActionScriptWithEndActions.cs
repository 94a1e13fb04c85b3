namespace Everglow.Scripts;

/// <summary>A step that takes time, and then leads on to something.</summary>
public abstract class ActionScriptWithEndActions : ActionScript
{
    public enum EndActions
    {
        Stop, Nothing, GotoActionState, GotoNextActionState, Repeat, GotoPreviousActionState, Spawn, Destroy, DoEvents, RunActionState
    }

    public EndActions endAction = EndActions.Nothing;
    /// <summary>The state to go to or to run, or what is destroyed.</summary>
    public SceneObject? EndActionGameObject;
    public Signal Events { get; } = new();
    /// <summary>Whether it waits a random time first; otherwise one frame.</summary>
    public bool useDelay = true;
    public float DelayTimerMin, DelayTimerMax;
    Routine? timer;

    /// <summary>Called when the work is done: leads on after the delay.</summary>
    [Bindable]
    public void EndAction()
    {
        DelayTimerMax = MathF.Max(DelayTimerMin, DelayTimerMax);
        var wait = Run(EndLater());
        if (useDelay) timer = wait;
    }

    IEnumerator<Wait> EndLater()
    {
        if (useDelay) yield return Wait.Seconds(Chance.Between(DelayTimerMin, DelayTimerMax));
        yield return Wait.NextFrame;
        DoEndAction();
    }

    /// <summary>Leads on now.</summary>
    [Bindable]
    public void DoEndAction()
    {
        switch (endAction)
        {
            case EndActions.Stop: isRunning = false; break;
            case EndActions.GotoActionState: GoTo(EndActionGameObject); break;
            case EndActions.GotoNextActionState: GoTo(EndActionGameObject = Sibling(1)); break;
            case EndActions.GotoPreviousActionState: GoTo(EndActionGameObject = Sibling(-1)); break;
            case EndActions.Repeat: GoTo(Object); break;
            case EndActions.Destroy: Remove(EndActionGameObject); break;
            case EndActions.DoEvents: Events.Raise(); break;
            case EndActions.RunActionState: EndActionGameObject.OrNull()?.Get<ActionState>()?.StartActions(); break;
        }
    }

    void GoTo(SceneObject? state) => Object.GetAbove<ActionStateManager>(true)?.ChangeActionState(state);

    /// <summary>The object beside its own one; the last is followed by the first.</summary>
    SceneObject Sibling(int step) =>
        Transform.Parent?.Children is { } all ? all[(Transform.Index + step + all.Count) % all.Count].Object : Object;

    /// <summary>Keeps a state without a delay from entering itself in every frame.</summary>
    protected void SafetyCheck()
    {
        if (endAction == EndActions.Repeat && DelayTimerMin == 0)
            Slow($"{Object.Name} is using a AS_Timer with repeat and a timer of 0! This will crash your project. "
                + "The timer has been set to 1.");
        if (EndActionGameObject == Object && DelayTimerMin == 0)
            Slow($"{Object.Name} is is going to the same object with repeat timer of 0 and will crash the the project. timer set to 1.");
    }

    void Slow(string why)
    {
        (DelayTimerMin, DelayTimerMax) = (1, 1);
        Log.Error(why);
    }

    /// <summary>Ends the delay.</summary>
    [Bindable]
    public void DoneWithEndActionTimer()
    {
        timer?.Stop();
        DoEndAction();
    }

    protected override void OnDisabled() => StopRoutines();
}
