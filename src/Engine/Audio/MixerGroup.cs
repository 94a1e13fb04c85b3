namespace Everglow.Engine.Audio;

/// <summary>Sources that are turned up and down together; groups stand in a tree.</summary>
public sealed class MixerGroup(string name)
{
    float snapshotFrom = 1, snapshotTo = 1, openFrom = 1, openTo = 1;

    public string Name { get; } = name;
    /// <summary>The group that this one is part of.</summary>
    public MixerGroup? Parent { get; set; }
    public float Volume { get; set; } = 1;
    /// <summary>What the game adds for a while, beside the player's own choice.</summary>
    public float Gain { get; set; } = 1;

    public float Decibels
    {
        get => 20 * MathF.Log10(MathF.Max(Volume, 0.0001f));
        set => Volume = value <= -80 ? 0 : MathF.Pow(10, value / 20);
    }

    /// <summary>The loudness with all groups above.</summary>
    internal float Loudness => Volume * Gain * Between(snapshotFrom, snapshotTo) * (Parent?.Loudness ?? 1);

    /// <summary>How much of the high tones passes, with all groups above: 1 is everything.</summary>
    internal float Openness => Math.Min(Between(openFrom, openTo), Parent?.Openness ?? 1);

    static float Between(float from, float to) => from + (to - from) * Mixer.SnapshotShare;

    internal void Aim(float volume, float cutoff)
    {
        (snapshotFrom, snapshotTo) = (Between(snapshotFrom, snapshotTo), volume);
        float open = cutoff <= 0 ? 1 : 1 - MathF.Exp(-MathF.Tau * cutoff / Mixer.Rate);
        (openFrom, openTo) = (Between(openFrom, openTo), open);
    }
}
