/*
 * Paints the start colour in OnStart, then runs a routine that waits out the delay and blends to
 * the end colour frame by frame. Show does the painting for each step and prefers a living sprite
 * to the graphic. With neither alive, the routine does not run.
 */
using Everglow.Engine.Graphics;
using Everglow.Engine.Ui;

namespace Everglow.Ui;

/// <summary>Changes a sprite or image from one colour to another when it appears.</summary>
[LooksOnly, ForArchives]
public sealed class ImageFader : Component
{
    public Graphic? targetGraphic;
    /// <summary>Used instead of <see cref="targetGraphic"/>.</summary>
    public SpriteRenderer? spriteRenderer;
    public Color fromColor = Color.White, toColor = Color.Black;
    /// <summary>Seconds that it takes, after <see cref="fadeDelay"/>.</summary>
    public float fadeTimer = 1;
    public float fadeDelay;
    public bool useUnscaledTime;

    protected override void OnStart()
    {
        Show(fromColor);
        if (spriteRenderer.IsAlive() || targetGraphic.IsAlive()) Run(Fade());
    }

    IEnumerator<Wait> Fade()
    {
        if (fadeDelay > 0) yield return useUnscaledTime ? Wait.RealSeconds(fadeDelay) : Wait.Seconds(fadeDelay);
        // A duration of zero or less skips the loop, and with it the division, so the last Show
        // jumps straight to the end colour.
        for (float timer = 0; timer < fadeTimer;)
        {
            timer += useUnscaledTime ? Clock.UnscaledDelta : Clock.Delta;
            Show(Color.Lerp(fromColor, toColor, MathF.Min(1, timer / fadeTimer)));
            yield return Wait.NextFrame;
        }
        Show(toColor);
    }

    void Show(Color color)
    {
        if (spriteRenderer.IsAlive()) spriteRenderer.Color = color;
        else if (targetGraphic.IsAlive()) targetGraphic.Color = color;
    }
}
