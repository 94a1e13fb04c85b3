/*
 * Forwards pointer events on a card to its target button and animates the card while it is hot,
 * that is, under the pointer or selected by navigation. The event methods only set flags;
 * OnLateUpdate compares them with the last frame, starts a badge bounce when the card turns hot
 * and moves the scale towards its aim. Disabling resets everything.
 */
using System.Numerics;
using Everglow.Engine.Ui;
using Everglow.Ui;

namespace Everglow.Offers;

/// <summary>Makes a whole card act as its button, and grow a little under the pointer.</summary>
public sealed class IAPHoverForward : Component, IPointerEnter, IPointerExit, IPointerClick, IUINavHighlight
{
    [Required] public Button target = null!;
    public float hoverScale = 1.02f, scaleTime = 0.1f, badgeBounceScale = 1.15f, badgeBounceTime = 0.3f;

    bool pointerOver, navSelected, wasHot;
    /// <summary>
    /// A badgeClock below 0 means that no bounce is running.
    /// </summary>
    float current = 1, badgeClock = -1;
    Transform? bouncingBadge;

    public void OnPointerEnter(PointerEvent e)
    {
        pointerOver = true;
        if (target.IsUsable) target.OnPointerEnter(e);
    }

    public void OnPointerExit(PointerEvent e)
    {
        pointerOver = false;
        target.OnPointerExit(e);
    }

    public void OnPointerClick(PointerEvent e) => target.OnPointerClick(e);

    public void SetNavHighlighted(bool on) => navSelected = on;

    protected override void OnLateUpdate()
    {
        bool isHot = pointerOver || navSelected;
        if (isHot && !wasHot) BeginBounce();
        wasHot = isHot;
        if (badgeClock >= 0) Bounce();
        float aim = isHot ? hoverScale : 1;
        if (current == aim) return;
        // The step covers the whole way in scaleTime: 0.02 over 0.1 s is 0.2 per second.
        current = scaleTime > 0 ? Num.MoveTowards(current, aim, Clock.UnscaledDelta * MathF.Abs(hoverScale - 1) / scaleTime) : aim;
        Apply();
    }

    void Apply()
    {
        // While the pop-in plays, the scale isn't written, so the two don't compete for it.
        if (Object.Get<IAPPopIn>() is not { IsPlaying: true }) Transform.Scale = new(current, current, 1);
    }

    void BeginBounce()
    {
        EndBounce();
        var card = Object.Get<IAPOfferCard>();
        // A visible savings badge takes precedence over the ordinary one.
        var badge = card?.savingsBadge is { IsActiveInScene: true } savings ? savings : card?.badge;
        if (badge is { IsActiveInScene: true } && badgeBounceTime > 0) (bouncingBadge, badgeClock) = (badge.Transform, 0);
    }

    void Bounce()
    {
        badgeClock += Clock.UnscaledDelta;
        // Half a sine wave: scale 1 at the start, 1.15 halfway and 1 again at the end.
        float share = badgeClock / badgeBounceTime, scale = 1 + (badgeBounceScale - 1) * MathF.Sin(MathF.PI * Num.Clamp01(share));
        bouncingBadge!.Scale = new(scale, scale, 1);
        if (share >= 1) EndBounce();
    }

    void EndBounce()
    {
        // The badge may have been destroyed during its bounce, so it is checked before being
        // reset.
        if (bouncingBadge.IsAlive()) bouncingBadge.Scale = Vector3.One;
        (bouncingBadge, badgeClock) = (null, -1);
    }

    protected override void OnDisabled()
    {
        EndBounce();
        (pointerOver, navSelected, wasHot, current) = (false, false, false, 1);
        Apply();
    }
}
