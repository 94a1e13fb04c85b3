using Everglow.Engine.Ui;

namespace Everglow.Story;

/// <summary>Fades a cutscene to black and back.</summary>
public sealed class CutsceneFader : Component
{
    const float Usual = 1;

    [Required] public Image image = null!;

    float fadeSpeed, faderTarget;
    /// <summary>Whether the fade that opens the film holds all others back.</summary>
    bool masterFadeIn;

    /// <summary>Begins the film. No other fade disturbs that, unless the first page itself is to be black.</summary>
    public void Open(float seconds, bool toBlack)
    {
        masterFadeIn = false;
        if (toBlack) Cut(false);
        else FadeFromBlack(seconds, true);
    }

    public void FadeToBlack() => Fade(1, Usual);
    /// <param name="seconds">How long it takes.</param>
    /// <param name="holds">Whether other fades wait for its end.</param>
    public void FadeFromBlack(float seconds = Usual, bool holds = false)
    {
        if (faderTarget == 0) return;
        Fade(0, seconds);
        masterFadeIn = holds;
    }

    public void Cut(bool toBlack)
    {
        if (masterFadeIn) return;
        (faderTarget, fadeSpeed) = (toBlack ? 1 : 0, 0);
        Paint(faderTarget);
    }

    void Fade(float to, float seconds)
    {
        if (!masterFadeIn) (faderTarget, fadeSpeed) = (to, 1 / seconds);
    }

    void Paint(float alpha) => image.Color = Color.Black.WithAlpha(alpha);

    protected override void OnUpdate()
    {
        float alpha = image.Color.A;
        float step = Clock.Delta * fadeSpeed;
        if (alpha == faderTarget) masterFadeIn = false;
        else Paint(faderTarget > alpha ? MathF.Min(faderTarget, alpha + step) : MathF.Max(faderTarget, alpha - step));
    }
}
