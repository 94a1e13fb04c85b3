namespace Everglow.Engine.Audio;

/// <summary>Sources that share a volume; groups form a tree.</summary>
public sealed class MixerGroup(string name)
{
    /// <summary>Where the mixing thread adds up its sounds, and how loud they may be together.</summary>
    internal readonly float[] Sum = new float[2 * Mixer.Longest];
    internal volatile float Loudest = 2;
    internal float FormerLoudest;
    /// <summary>The sample of the mix up to which it was heard.</summary>
    internal long HeardUntil;
    float snapshotFrom = 1, snapshotTo = 1, openFrom = 1, openTo = 1;

    public string Name { get; } = name;
    /// <summary>The group that contains this one.</summary>
    public MixerGroup? Parent { get; set; }
    public float Volume { get; set; } = 1;
    /// <summary>A temporary factor of the game, on top of the volume that the player chose.</summary>
    public float Gain { get; set; } = 1;

    public float Decibels
    {
        get => 20 * MathF.Log10(MathF.Max(Volume, 0.0001f));
        set => Volume = value <= -80 ? 0 : MathF.Pow(10, value / 20);
    }

    /// <summary>The volume including all parent groups.</summary>
    internal float Loudness => Volume * Gain * Between(snapshotFrom, snapshotTo) * (Parent?.Loudness ?? 1);

    /// <summary>The group that contains it and all its neighbours.</summary>
    internal MixerGroup Top => Parent?.Top ?? this;

    /// <summary>How many groups contain it.</summary>
    internal int Level => Parent == null ? 0 : Parent.Level + 1;

    /// <summary>How much of the high frequencies passes, including all parent groups: 1 is everything.</summary>
    internal float Openness => Math.Min(Between(openFrom, openTo), Parent?.Openness ?? 1);

    static float Between(float from, float to) => from + (to - from) * Mixer.SnapshotShare;

    internal void Aim(float volume, float cutoff)
    {
        (snapshotFrom, snapshotTo) = (Between(snapshotFrom, snapshotTo), volume);
        float open = cutoff <= 0 ? 1 : 1 - MathF.Exp(-MathF.Tau * cutoff / Mixer.Rate);
        (openFrom, openTo) = (Between(openFrom, openTo), open);
    }
}
