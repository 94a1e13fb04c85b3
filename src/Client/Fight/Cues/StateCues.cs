namespace Everglow.Fight;

/// <summary>What skills have left for one state of a figure.</summary>
public sealed class StateCues
{
    /// <summary>Begins as soon as the state is played, like the block.</summary>
    public CDTime? queuedCooldown;
    public RestrictTime? queuedInitRestriction;

    public RestrictionReleaseTime? queuedRestriction;
    public BoxTime? queuedBox;
    /// <summary>The share of its length after which it may be interrupted.</summary>
    public float? queuedInterrupt;
    /// <summary>Shares of its length.</summary>
    public readonly List<float> queuedHit = [];
    public readonly List<ParticleTime> queuedParticles = [];
    public readonly List<SoundTime> queuedSound = [];

    /// <summary>Drops hits, effects and the block. The cooldown begins all the same, and the server still waits for the hitbox.</summary>
    public void DropEffects()
    {
        DropBlock();
        queuedHit.Clear();
        queuedParticles.Clear();
        queuedSound.Clear();
    }

    public void DropBlock()
    {
        queuedInitRestriction = null;
        queuedRestriction = null;
    }
}
