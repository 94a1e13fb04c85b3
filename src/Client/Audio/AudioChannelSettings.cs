using System.Reflection;
using Everglow.Engine.Audio;

namespace Everglow.Audio;

/// <summary>How each channel of sounds behaves. Channels form a tree: the limits of one hold for all beneath it together.</summary>
public sealed class AudioChannelSettings
{
    public const string ResourcesPath = "Audio Objects/AudioChannels";

    static readonly Channel Missing = new();
    static readonly bool[] volumeOnly = [.. Enum.GetValues<SoundChannel>()
        .Select(it => typeof(SoundChannel).GetField(it.ToString())!.IsDefined(typeof(VolumeOnlyAttribute)))];
    static AudioChannelSettings? instance, fallback;

    /// <summary>The groups and snapshots that the channels play through.</summary>
    public MixerLayout? mixer;
    /// <summary>The mix that the game returns to when a map is left.</summary>
    public string defaultSnapshot = "";
    /// <summary>The channel whose entry is used for channels that have none.</summary>
    public SoundChannel fallbackChannel = SoundChannel.SFX;
    public StreamSettings defaultStreams = new();
    public List<Channel> channels = [];
    public List<LegacyType> legacyTypes = [];

    Dictionary<SoundChannel, Channel>? lookup;
    Dictionary<SFXType, SoundChannel>? typeLookup;
    readonly SoundChannel[]?[] lineages = new SoundChannel[]?[volumeOnly.Length];

    public static AudioChannelSettings Current
    {
        get
        {
            if (instance == null && Library.Has<AudioChannelSettings>(ResourcesPath))
                instance = Library.Load<AudioChannelSettings>(ResourcesPath);
            return instance ?? (fallback ??= new());
        }
        internal set => instance = value == fallback ? null : value;
    }

    /// <summary>The entry of a channel, or null.</summary>
    public Channel? Find(SoundChannel channel)
    {
        if (lookup == null)
        {
            lookup = [];
            foreach (var entry in channels) lookup[entry.channel] = entry;
        }
        return lookup.GetValueOrDefault(channel);
    }

    /// <summary>The entry that a channel uses.</summary>
    public static Channel Get(SoundChannel channel) => Current.Find(channel) ?? Current.Find(Current.fallbackChannel) ?? Missing;

    /// <summary>The channel and all above it, the top one last.</summary>
    public static ReadOnlySpan<SoundChannel> Lineage(SoundChannel channel)
    {
        var settings = Current;
        return settings.lineages[(int)channel] ??= settings.Trace(channel);
    }

    SoundChannel[] Trace(SoundChannel channel)
    {
        List<SoundChannel> line = [channel];
        for (var entry = Find(channel); entry != null && !line.Contains(entry.parent); entry = Find(entry.parent)) line.Add(entry.parent);
        return [.. line];
    }

    /// <summary>Whether a channel is the other one or lies beneath it.</summary>
    public static bool IsWithin(SoundChannel channel, SoundChannel ancestor) => Lineage(channel).Contains(ancestor);

    /// <summary>The channel of a sound of that type: one beneath the given channel, or that itself.</summary>
    public static SoundChannel Refine(SoundChannel channel, SFXType? type = null)
    {
        if (type is not { } kind) return channel;
        var settings = Current;
        if (settings.typeLookup == null)
        {
            settings.typeLookup = [];
            foreach (var row in settings.legacyTypes) settings.typeLookup[row.type] = row.channel;
        }
        return settings.typeLookup.TryGetValue(kind, out var refined) && IsWithin(refined, channel) ? refined : channel;
    }

    public static bool IsVolumeOnly(SoundChannel channel) => volumeOnly[(int)channel];

    /// <summary>How tracks and placed sounds behave on a channel.</summary>
    public static StreamSettings StreamsOf(SoundChannel channel)
    {
        foreach (var above in Lineage(channel))
            if (Current.Find(above) is { overrideStreams: true } entry) return entry.streams;
        return Current.defaultStreams;
    }

    /// <summary>The group of the mixer that a channel's sounds play through.</summary>
    public static MixerGroup? GroupOf(SoundChannel channel)
    {
        foreach (var above in Lineage(channel))
            if (Get(above).Group is { } group) return group;
        return null;
    }

    /// <summary>The entry whose sounds play through a group.</summary>
    public static Channel ForGroup(MixerGroup? group)
    {
        if (group != null)
            foreach (var entry in Current.channels)
                if (entry.mixerGroup.Equals(group.Name, StringComparison.OrdinalIgnoreCase) && !IsVolumeOnly(entry.channel)) return entry;
        return Get(Current.fallbackChannel);
    }

    /// <summary>The key under which the player's volume is stored.</summary>
    public static string VolumeKey(SoundChannel channel) =>
        Current.Find(channel)?.settingsKey is { Length: > 0 } key ? key : $"{channel}Volume";

    /// <summary>One channel's entry.</summary>
    public sealed class Channel
    {
        public SoundChannel channel;
        /// <summary>The one that this is part of; the top channel names itself.</summary>
        public SoundChannel parent;
        /// <summary>Its volume is multiplied with its parents'. Without one the sounds play through the nearest group above.</summary>
        public string mixerGroup = "";
        public string settingsKey = "";
        /// <summary>Until the player moves the slider.</summary>
        public float defaultVolume = 0.5f;
        /// <summary>How many sounds play at once; 0 is no limit, like in <see cref="maxPerClip"/>.</summary>
        public int voices = 1;
        public StealMode steal = StealMode.Oldest;
        /// <summary>How many of the voices one clip may take.</summary>
        public int maxPerClip;
        /// <summary>Seconds between the starts of two sounds; a sound that comes sooner is not played.</summary>
        public float minGap;
        /// <summary>0 is the most important, 256 the least.</summary>
        public int priority = 128;
        public bool ignoreReverb;
        public bool muteDuringCutscene;
        /// <summary>Whether <see cref="streams"/> replaces the parent's settings here and beneath.</summary>
        public bool overrideStreams;
        public StreamSettings streams = new();

        /// <summary>Its own group, if it has one.</summary>
        public MixerGroup? Group => mixerGroup == "" ? null : Mixer.Group(mixerGroup);
    }

    /// <summary>How tracks and placed sounds behave.</summary>
    public sealed class StreamSettings
    {
        public bool loop = true;
        public float startDelay;
        public float fadeIn = 1.5f, fadeOut = 1.5f;
        public AreaChange onAreaChange = AreaChange.Stop;
    }

    /// <summary>Where sounds of a type belong.</summary>
    public sealed class LegacyType
    {
        public SFXType type;
        public SoundChannel channel;
    }
}
