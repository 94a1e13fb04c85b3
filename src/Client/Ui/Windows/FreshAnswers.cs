namespace Everglow.Ui;

/// <summary>Covers answers for a moment after they have appeared: a click at once was meant for what the player saw there before.</summary>
public sealed class FreshAnswers : Component
{
    const float Moment = 0.4f;

    protected override void OnEnabled() => Run(Uncover());

    IEnumerator<Wait> Uncover()
    {
        yield return Wait.Until(static () => !Curtain.IsShut);
        yield return Wait.RealSeconds(Moment);
        Object.IsActive = false;
    }
}
