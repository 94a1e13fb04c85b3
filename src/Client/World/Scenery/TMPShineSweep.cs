using System.Numerics;
using Everglow.Engine.Text;

namespace Everglow.World;

/// <summary>Sends a slanted band of light over the text beside it, again and again.</summary>
[LooksOnly, ForArchives]
public sealed class TMPShineSweep : Component
{
    public Color shineColor = new(1, 1, 0.9f);
    /// <summary>How much of the letters' colour the band replaces.</summary>
    public float strength = 0.9f;
    /// <summary>In the units of the text; the slant is its way to the side for each unit of height.</summary>
    public float bandWidth = 70, slant = 0.4f;
    public float sweepDuration = 0.6f, interval = 2.4f, startDelay = 0.6f;
    public bool playOnEnable = true;

    IText? label;
    float timer, bottom, band;

    protected override void OnCreated() => label = Object.Get<IText>();

    protected override void OnEnabled()
    {
        if (playOnEnable) Restart();
    }

    protected override void OnDisabled() => Clear();

    /// <summary>Begins anew, with the delay before the first band.</summary>
    [Bindable] public void Restart() => timer = -startDelay;

    protected override void OnLateUpdate()
    {
        timer += Clock.Delta;
        float phase = timer < 0 ? -1 : timer % (sweepDuration + interval);
        if (phase >= 0 && phase <= sweepDuration) Apply(phase / sweepDuration);
        else Clear();
    }

    void Clear()
    {
        if (label != null) label.Shade = null;
    }

    // The band begins beyond the left edge, and ends where also its slanted upper end has left the text.
    void Apply(float progress)
    {
        if (label == null) return;
        var area = label.Layout.Bounds;
        float start = area.X - bandWidth / 2, end = area.X + area.Width + area.Height * slant + bandWidth / 2;
        (bottom, band) = (area.Y, Num.Lerp(start, end, progress));
        label.Shade ??= Shine;
    }

    Color Shine(Vector2 at, Color own)
    {
        float near = 1 - MathF.Abs(at.X + (at.Y - bottom) * slant - band) / (bandWidth / 2);
        return near > 0 ? Color.Lerp(own, shineColor, near * strength).WithAlpha(own.A) : own;
    }
}
