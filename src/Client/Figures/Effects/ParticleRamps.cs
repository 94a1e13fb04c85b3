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
public sealed class ParticleAccelerator : ParticleRamp
{
    public Curve rateCurve = Curve.Linear;
    public float startRate, endRate = 50;

    protected override void Apply(float share)
    {
        if (particleSystem != null) particleSystem.Rate = MathF.Max(startRate + (endRate - startRate) * rateCurve.At(share), 0);
    }
}

/// <summary>Changes how fast particles spin, or at which angle they are emitted.</summary>
public sealed class ParticleRotator : ParticleRamp
{
    public enum RotationProperty { Spin, StartRotation }

    public RotationProperty property;
    public Curve rotationCurve = Curve.Linear;
    /// <summary>Degrees, or degrees a second.</summary>
    public float startRotation, endRotation = 180;

    protected override void Apply(float share)
    {
        if (particleSystem == null) return;
        var value = new System.Numerics.Vector2(startRotation + (endRotation - startRotation) * rotationCurve.At(share));
        if (property == RotationProperty.Spin) particleSystem.Spin = value;
        else particleSystem.Turn = value;
    }
}

/// <summary>Lets clips and buttons play a particle system.</summary>
public sealed class ParticleReference : Component
{
    public ParticleSystem? particleSystem;
    public bool AutoPlay = true;

    protected override void OnEnabled()
    {
        particleSystem ??= Object.Get<ParticleSystem>();
        if (AutoPlay) PlayParticle();
    }

    protected override void OnDisabled() => StopParticle();

    [Bindable] public void PlayParticle() => particleSystem.OrNull()?.Play();
    [Bindable] public void StopParticle() => particleSystem.OrNull()?.Stop();
    [Bindable] public void EmmitParticle(int amount) => particleSystem.OrNull()?.Emit(amount);
    [Bindable] public void PauseParticle() => particleSystem.OrNull()?.Pause();
    [Bindable] public void DisableEmission() => SetEmission(false);
    [Bindable] public void EnableEmission() => SetEmission(true);

    void SetEmission(bool on)
    {
        if (particleSystem.IsAlive()) particleSystem.Emits = on;
    }
}

/// <summary>Lets a clip play a particle system.</summary>
public sealed class ParticlePlayerAnimationEvent : Component
{
    public ParticleSystem? particleSystem;

    [Bindable] public void PlayParticle() => particleSystem.OrNull()?.Play();
}
