using Everglow.Engine.Ui;

namespace Everglow.Ui;

/// <summary>Lets clicks through for a moment after answers have appeared: such a click was meant for what the player saw there before.</summary>
public sealed class FreshAnswers : Component
{
    const float Moment = 0.4f;

    protected override void OnEnabled() => Run(LetThrough(Object.Get<CanvasGroup>() ?? Object.Add<CanvasGroup>()));

    static IEnumerator<Wait> LetThrough(CanvasGroup group)
    {
        group.BlocksPointer = false;
        yield return Wait.RealSeconds(Moment);
        group.BlocksPointer = group.Alpha > 0;
    }
}
