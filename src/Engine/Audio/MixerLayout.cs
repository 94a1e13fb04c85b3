namespace Everglow.Engine.Audio;

/// <summary>The tree of groups and the snapshots that a game uses.</summary>
public sealed class MixerLayout
{
    public List<MixerGroupEntry> Groups = [];
    public List<MixerSnapshot> Snapshots = [];
}

/// <summary>One group and its parent.</summary>
public sealed class MixerGroupEntry
{
    public string Name = "";
    public string Parent = "";
    public float Decibels;
}

/// <summary>Volumes and low-pass filters to fade to, by group; groups that are not named return to normal.</summary>
public sealed class MixerSnapshot
{
    public string Name = "";
    public List<MixerSnapshotEntry> Settings = [];
}

/// <summary>The values of one group in a snapshot.</summary>
public sealed class MixerSnapshotEntry
{
    public string Group = "";
    public float Decibels;
    /// <summary>The cut-off frequency in hertz; 0 turns the filter off.</summary>
    public float LowPass;
}
