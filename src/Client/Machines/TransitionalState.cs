using Everglow.Engine.Animation;

namespace Everglow.Machines;

/// <summary>A state of a machine that ends with its animation, or soon when it has none.</summary>
[ForArchives]
public sealed class TransitionalState : Component
{
    const float WithoutAnimation = 0.5f;

    public string TransitionToState = "Used";
    /// <summary>The longest time until the next state, in seconds.</summary>
    public float timeout = 3;

    protected override void OnEnabled() => Run(GoTimeout());

    IEnumerator<Wait> GoTimeout()
    {
        yield return Wait.Seconds(Object.Get<Animator>()?.Set == null ? WithoutAnimation : timeout);
        GoTransition();
    }

    /// <summary>The state's animation calls it at its end.</summary>
    [Bindable] public void GoTransition() => Object.GetAbove<MapMachine>()?.ChangeToState(TransitionToState);
}
