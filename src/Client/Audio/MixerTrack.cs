using Everglow.Engine.Audio;

namespace Everglow.Audio;

/// <summary>A sound as content describes it: its clips, how loud and how high it plays, and on which channel.</summary>
[ForArchives]
public sealed class MixerTrack
{
    public enum TagType { NONE, ATTACK, DEATH }

    public Sound? Clip;
    public string? Name;
    public string? DisplayName;
    public bool Loop;
    public float MinVolume = 0.3f, MaxVolume = 0.3f;
    public float Pan;
    /// <summary>Played when its <see cref="SFXPlayer"/> starts.</summary>
    public bool AutoPlay;
    public TagType Tag;
    public float MinPitch = 1, MaxPitch = 1;
    [PlayableChannel] public SoundChannel Channel;
    /// <summary>Clips that a play may pick instead of the first.</summary>
    public List<Sound> Variations = [];
    public ListSelectionMode Pick = ListSelectionMode.Shuffle;
    int lastPick = -1;

    /// <summary>A new random value each time.</summary>
    public float Volume => AudioManager.Between(MinVolume, MaxVolume);

    /// <summary>The clip of the next play.</summary>
    public Sound? PickClip()
    {
        if (Variations.Count == 0) return Clip;
        int pick = ListUtil.GetNextIndex(Variations.Count + 1, Pick, ref lastPick);
        return pick == 0 ? Clip : Variations[pick - 1] ?? Clip;
    }

    public bool IsNamed(string name) => name.Equals(Name, StringComparison.OrdinalIgnoreCase) || Clip.IsCalled(name);

    /// <summary>Ends every one-shot of its clips.</summary>
    public void Stop()
    {
        AudioManager.StopAll(Clip);
        Variations.ForEach(AudioManager.StopAll);
    }

    public bool Holds(Sound? clip) => clip != null && (clip == Clip || Variations.Contains(clip));
}

/// <summary>Looks sounds up by name.</summary>
public static class MixerTrackLists
{
    public static MixerTrack? Named(this List<MixerTrack>? tracks, string name) => tracks?.Find(track => track.IsNamed(name));

    /// <summary>Whether a clip has that name, which ignores case.</summary>
    public static bool IsCalled(this Sound? clip, string name) => name.Equals(clip?.Name, StringComparison.OrdinalIgnoreCase);
}
