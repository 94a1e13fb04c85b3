namespace Everglow.Fight;

/// <summary>What skills have left for one state of a figure.</summary>
public sealed class StateCues
{
    /// <summary>Begins as soon as the state is played, like the block.</summary>
    public CDTime? Cooldown;
    public RestrictTime? Block;

    public RestrictionReleaseTime? BlockEnd;
    public BoxTime? Box;
    /// <summary>The share of its length after which it may be interrupted.</summary>
    public float? Interrupt;
    /// <summary>Shares of its length.</summary>
    public readonly List<float> Hits = [];
    public readonly List<ParticleTime> Particles = [];
    public readonly List<SoundTime> Sounds = [];

    /// <summary>Drops hits, effects and the block. The cooldown begins all the same, and the server still waits for the hitbox.</summary>
    public void DropEffects()
    {
        DropBlock();
        Hits.Clear();
        Particles.Clear();
        Sounds.Clear();
    }

    public void DropBlock()
    {
        Block = null;
        BlockEnd = null;
    }
}
