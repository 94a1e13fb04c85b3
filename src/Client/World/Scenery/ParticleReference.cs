using Everglow.Engine.Graphics;

namespace Everglow.World;

/// <summary>Lets clips and buttons play a particle system.</summary>
[ForArchives]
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
[ForArchives]
public sealed class ParticlePlayerAnimationEvent : Component
{
    public ParticleSystem? particleSystem;

    [Bindable] public void PlayParticle() => particleSystem.OrNull()?.Play();
}
