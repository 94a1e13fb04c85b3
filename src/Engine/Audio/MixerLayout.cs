namespace Everglow.Engine.Audio;

/// <summary>The tree of groups and the snapshots that a game uses.</summary>
public sealed class MixerLayout
{
    public List<MixerGroupEntry> Groups = [];
    public List<MixerSnapshot> Snapshots = [];
}

/// <summary>One group and the one it is part of.</summary>
public sealed class MixerGroupEntry
{
    public string Name = "";
    public string Parent = "";
    public float Decibels;
}

/// <summary>Volumes and low-passes to move to, by group; groups not named go back to normal.</summary>
public sealed class MixerSnapshot
{
    public string Name = "";
    public List<MixerSnapshotEntry> Settings = [];
}

/// <summary>What a snapshot does to one group.</summary>
public sealed class MixerSnapshotEntry
{
    public string Group = "";
    public float Decibels;
    /// <summary>The highest tone that passes, in hertz; 0 lets everything through.</summary>
    public float LowPass;
}
