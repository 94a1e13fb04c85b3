/*
 * Fits the plate's width to the longer of its two lines, after other updates, and only when a text
 * has changed since the last measuring.
 */
using Everglow.Engine.Text;
using Everglow.Engine.Ui;

namespace Everglow.Entities;

/// <summary>Makes a name plate with two lines as wide as they need.</summary>
public sealed class UINameplateAutoWidth : Component
{
    public TextLabel? title, subtitle;
    /// <summary>A decoration that only fits beside short names.</summary>
    public SceneObject? hideWhenWidened;
    public float minWidth = 460, maxWidth = 580;

    string? lastTitle, lastSubtitle;

    /// <summary>
    /// Forgets the measured texts, so that a plate shown again is measured afresh.
    /// </summary>
    protected override void OnEnabled() => (lastTitle, lastSubtitle) = (null, null);

    protected override void OnLateUpdate()
    {
        if (title?.Text == lastTitle && subtitle?.Text == lastSubtitle || Transform is not UiRect rect) return;
        (lastTitle, lastSubtitle) = (title?.Text, subtitle?.Text);
        // A need of 300 gives 460, 500 stays 500, and 700 gives 580.
        float width = Math.Clamp(MathF.Max(WidthToFit(rect, title), WidthToFit(rect, subtitle)), minWidth, maxWidth);
        rect.SetSize(0, width);
        if (hideWhenWidened.IsAlive()) hideWhenWidened.IsActive = width <= minWidth;
    }

    /// <summary>
    /// The plate's margin around the label plus the text: 460 - 420 + 450 + 1 = 491. A missing,
    /// hidden or empty line asks for 0.
    /// </summary>
    static float WidthToFit(UiRect rect, TextLabel? text) =>
        text is not { Object.IsActiveInScene: true, Text: not "" } ? 0 : rect.Size.X - text.Rect.Size.X + text.Measure().X + 1;
}
