/*
 * Animates a message from the centre of a screen area to its own place in the layout. Show starts
 * a clock, OnUpdate advances it in unscaled time, and Apply works out scale and place from it
 * alone. A negative clock means that nothing moves; Hide sets it too.
 */
using System.Numerics;
using Everglow.Engine.Text;
using Everglow.Engine.Ui;

namespace Everglow.Offers;

/// <summary>Says how much is missing: it pops up in the middle of the window, then moves above the page and stays there.</summary>
public sealed class IAPNeedCoinsNotice : Component
{
    [Required] public TextLabel label = null!;
    /// <summary>It pops up in the middle of this.</summary>
    public UiRect? screen;
    public float centreScale = 1.6f, popTime = 0.25f, holdTime = 1.5f, moveTime = 0.45f;

    Vector2? home;
    float clock = -1;

    public void Show(string message)
    {
        // Taken once only, since Apply moves the notice: a second Show during the animation would
        // otherwise store a displaced home.
        home ??= ((UiRect)Transform).Place;
        label.Text = message;
        Object.IsActive = true;
        Transform.Index = int.MaxValue;
        clock = 0;
        Apply();
    }

    public void Hide()
    {
        clock = -1;
        Object.IsActive = false;
    }

    protected override void OnUpdate()
    {
        if (clock < 0) return;
        clock += Clock.UnscaledDelta;
        Apply();
        // With the defaults it ends after 0.25 + 1.5 + 0.45 = 2.2 seconds.
        if (clock >= popTime + holdTime + moveTime) clock = -1;
    }

    void Apply()
    {
        // The move starts fast and slows down: halfway through its time, 1 - 0.5³ = 0.875 of the
        // way is done.
        float moved = 1 - MathF.Pow(1 - Num.Share(popTime + holdTime, popTime + holdTime + moveTime, clock), 3);
        float scale = clock < popTime ? centreScale * Pop(clock / popTime) : Num.Lerp(centreScale, 1, moved);
        var rect = (UiRect)Transform;
        rect.Scale = new(scale, scale, 1);
        // Back to home first, because ToCentre measures from where the rect is now.
        rect.Place = home!.Value;
        rect.Place += ToCentre(rect) * (1 - moved);
    }

    /// <summary>
    /// Grows from 0.3 to 1.08 in the first 70% of the time, then settles at 1, where the hold takes
    /// over without a jump.
    /// </summary>
    static float Pop(float share) => share < 0.7f ? 0.3f + 0.78f * share / 0.7f : 1.08f - 0.08f * (share - 0.7f) / 0.3f;

    Vector2 ToCentre(UiRect rect)
    {
        if (screen == null || rect.Parent is not { } parent) return default;
        return parent.ToLocal(screen.ToWorld(screen.Area.Center)) - parent.ToLocal(rect.ToWorld(rect.Area.Center));
    }
}
