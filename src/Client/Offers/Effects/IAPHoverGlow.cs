/*
 * Fades a graphic in and out by its alpha: pointer events set the target, and OnUpdate moves the
 * current share towards it.
 */
using Everglow.Engine.Ui;

namespace Everglow.Offers;

/// <summary>Lets an edge glow under the pointer.</summary>
public sealed class IAPHoverGlow : Component, IPointerEnter, IPointerExit
{
    [Required] public Graphic glow = null!;
    public float fadeTime = 0.12f;

    float target, current;

    /// <summary>
    /// A control that is not interactable keeps its glow off; without a control the glow always
    /// works.
    /// </summary>
    public void OnPointerEnter(PointerEvent e) => target = Object.Get<Control>() is { Interactable: false } ? 0 : 1;
    public void OnPointerExit(PointerEvent e) => target = 0;

    protected override void OnEnabled() => Apply(0);

    protected override void OnUpdate()
    {
        if (current != target) Apply(fadeTime > 0 ? Num.MoveTowards(current, target, Clock.UnscaledDelta / fadeTime) : target);
    }

    void Apply(float share)
    {
        current = share;
        // At zero the graphic is switched off entirely rather than kept enabled with no alpha.
        glow.Enabled = share > 0;
        glow.Color = glow.Color.WithAlpha(share);
    }

    protected override void OnDisabled()
    {
        target = 0;
        Apply(0);
    }
}
