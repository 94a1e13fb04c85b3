/*
 * Makes one graphic swell and fade, and sends a stripe of light across an area, both on unscaled
 * time. The pulse reads the common clock, so graphics with equal periods breathe in step. The
 * stripe has a clock of its own, which starts below zero to hold back the first shine.
 */
using Everglow.Engine.Ui;

namespace Everglow.Offers;

/// <summary>Lets a graphic breathe, and a shine cross an area now and then.</summary>
[LooksOnly]
public sealed class IAPPulseShimmer : Component
{
    public Graphic? pulse;
    public float pulseMin = 0.12f, pulseMax = 0.45f, pulsePeriod = 2;
    public UiRect? shimmer, shimmerArea;
    public float shimmerDuration = 0.9f, shimmerPause = 2.2f, shimmerDelay;

    float shimmerClock;

    protected override void OnEnabled() => shimmerClock = -shimmerDelay;

    public void RestartShimmer(float delay) => shimmerClock = -(shimmerDelay = delay);

    protected override void OnUpdate()
    {
        if (pulse != null && pulsePeriod > 0)
        {
            float breath = 0.5f - 0.5f * MathF.Cos(MathF.Tau * Clock.Unscaled / pulsePeriod);
            pulse.Color = pulse.Color.WithAlpha(Num.Lerp(pulseMin, pulseMax, breath));
        }
        if (shimmer == null || shimmerArea == null) return;
        shimmerClock += Clock.UnscaledDelta;
        // Taking off one cycle keeps the remainder: with 0.9 and 2.2 seconds, a clock of 3.15 goes
        // on at 0.05.
        if (shimmerClock > shimmerDuration + shimmerPause) shimmerClock -= shimmerDuration + shimmerPause;
        Shine.Place(shimmer, shimmerArea, shimmerDuration > 0 ? shimmerClock / shimmerDuration : 1);
    }
}
