/*
 * Plays the opening of a window on unscaled time, starting over at each enabling. The size goes
 * through the fitting component's multiplier, while the backdrop and the groups share one fade.
 */
using Everglow.Engine.Animation;
using Everglow.Engine.Ui;

namespace Everglow.Offers;

/// <summary>Opens a window of the shop: it grows and fades in, and the game behind it darkens.</summary>
[LooksOnly]
public sealed class IAPWindowIntro : Component
{
    public float duration = 0.3f, startScale = 0.85f, overshoot = 1.2f;
    public IAPFitToScreen? fit;
    public Image? backdrop;
    public float backdropAlpha = 0.7f;
    public CanvasGroup[] fadeIn = [];

    float elapsed;

    protected override void OnEnabled() => Apply(elapsed = 0);

    protected override void OnUpdate()
    {
        if (elapsed >= duration) return;
        elapsed += Clock.UnscaledDelta;
        Apply(Num.Clamp01(elapsed / duration));
    }

    void Apply(float share)
    {
        // OutBack runs past 1 before it settles, so the window is briefly larger than its final
        // size.
        if (fit != null) fit.scaleMultiplier = startScale + Easing.At(Ease.OutBack, share, overshoot) * (1 - startScale);
        // Fades quickly at first: half the time gives 0.75.
        float seen = 1 - (1 - share) * (1 - share);
        if (backdrop != null) backdrop.Color = backdrop.Color.WithAlpha(seen * backdropAlpha);
        foreach (var group in fadeIn) group.Alpha = seen;
    }
}
