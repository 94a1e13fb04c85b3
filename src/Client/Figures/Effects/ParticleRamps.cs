using Everglow.Engine.Graphics;

namespace Everglow.Figures;

/// <summary>Changes a value of a particle system evenly after it was enabled.</summary>
public abstract class ParticleRamp : Component
{
    public ParticleSystem? particleSystem;
    /// <summary>Seconds until the change begins, and how long it takes.</summary>
    public float delay, duration = 3;
    /// <summary>Stops emitting particles afterwards.</summary>
    public bool stopWhenDone;

    float elapsed;
    bool finished;

    protected abstract void Apply(float share);

    protected override void OnEnabled()
    {
        (elapsed, finished) = (0, false);
        Apply(0);
    }

    protected override void OnUpdate()
    {
        if (finished || particleSystem == null) return;
        elapsed += Clock.Delta;
        if (elapsed < delay) return;
        float share = Math.Clamp((elapsed - delay) / MathF.Max(duration, 0.01f), 0, 1);
        Apply(share);
        if (share < 1) return;
        finished = true;
        if (stopWhenDone) particleSystem.Stop();
    }
}

/// <summary>Changes how many particles are emitted.</summary>
[ForArchives]
public sealed class ParticleAccelerator : ParticleRamp
{
    public Curve rateCurve = Curve.Linear;
    public float startRate, endRate = 50;

    protected override void Apply(float share)
    {
        if (particleSystem != null) particleSystem.Rate = MathF.Max(startRate + (endRate - startRate) * rateCurve.At(share), 0);
    }
}
