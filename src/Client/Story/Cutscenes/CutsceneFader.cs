using Everglow.Engine.Ui;

namespace Everglow.Story;

/// <summary>Fades a cutscene to black and back.</summary>
public sealed class CutsceneFader : Component
{
    const float Usual = 1;

    [Required] public Image image = null!;

    float speed, wanted;
    bool isProtected;

    public void ToBlack() => Fade(1, Usual);
    /// <param name="seconds">How long it takes.</param>
    /// <param name="holds">Whether other fades wait for its end.</param>
    public void FromBlack(float seconds = Usual, bool holds = false)
    {
        if (wanted == 0) return;
        Fade(0, seconds);
        isProtected = holds;
    }

    public void Cut(bool toBlack)
    {
        if (isProtected) return;
        (wanted, speed) = (toBlack ? 1 : 0, 0);
        Paint(wanted);
    }

    void Fade(float to, float seconds)
    {
        if (!isProtected) (wanted, speed) = (to, 1 / seconds);
    }

    void Paint(float alpha) => image.Color = Color.Black.WithAlpha(alpha);

    protected override void OnUpdate()
    {
        float alpha = image.Color.A;
        if (alpha == wanted) isProtected = false;
        else Paint(wanted > alpha ? MathF.Min(wanted, alpha + Clock.Delta * speed) : MathF.Max(wanted, alpha - Clock.Delta * speed));
    }
}
