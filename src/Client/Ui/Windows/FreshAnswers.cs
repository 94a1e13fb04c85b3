using System.Numerics;
using Everglow.Engine.Input;

namespace Everglow.Ui;

/// <summary>Covers answers for a moment after they have appeared: a click at once was meant for what the player saw there before.</summary>
public sealed class FreshAnswers : Component
{
    internal const float Moment = 0.4f;
    const float Moved = 40;

    /// <summary>
    /// Seconds for which they stay covered after that while the pointer rests. For answers that appear where one clicks again and again.
    /// </summary>
    public float whileResting;

    protected override void OnEnabled() => Run(Uncover());

    IEnumerator<Wait> Uncover()
    {
        yield return Wait.Until(static () => !Curtain.IsShut);
        var before = Devices.Mouse.Position;
        yield return Wait.RealSeconds(Moment);
        float until = Clock.Unscaled + whileResting;
        while (Clock.Unscaled < until && Vector2.Distance(Devices.Mouse.Position, before) < Moved) yield return Wait.NextFrame;
        Object.IsActive = false;
    }
}
