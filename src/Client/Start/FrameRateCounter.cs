using Everglow.Engine.Text;

namespace Everglow.Start;

/// <summary>Shows the frames per second, and the duration of the slowest frame.</summary>
public sealed class FrameRateCounter : Component
{
    const float Interval = 0.5f;

    public TextLabel? Label;

    int frames;
    float time, slowest;

    protected override void OnEnabled() => (frames, time, slowest) = (0, 0, 0);

    protected override void OnUpdate()
    {
        frames++;
        time += Clock.UnscaledDelta;
        slowest = MathF.Max(slowest, Clock.UnscaledDelta);
        if (time < Interval) return;
        if (Label.IsAlive()) Label.Text = $"{frames / time:0} fps   {slowest * 1000:0.0} ms";
        OnEnabled();
    }
}
