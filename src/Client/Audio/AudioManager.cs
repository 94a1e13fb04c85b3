using System.Numerics;
using Everglow.Engine.Audio;

namespace Everglow.Audio;

/// <summary>Plays the game's sounds: once, by name or by request. Every start asks its channel for room.</summary>
public static partial class AudioManager
{
    static readonly float[] lastStarts = new float[Enum.GetValues<SoundChannel>().Length];
    static SceneObject? audioSources;

    /// <summary>Set while a cutscene loads, whose own sounds have to wait.</summary>
    public static bool MuteForCutsceneLoad { get; set; }
    /// <summary>Raised when a track has come to its end by itself.</summary>
    public static Signal<(SoundChannel Channel, Sound? Clip)> TrackEnded { get; } = new();
    /// <summary>The parent of all sound players; it stays when the scene changes.</summary>
    public static Transform? Parent => audioSources.OrNull()?.Transform;

    /// <summary>Prepares the mixer and the players. Music that is fading out goes on in the new scene.</summary>
    public static void Init()
    {
        MuteForCutsceneLoad = false;
        Array.Fill(lastStarts, float.NegativeInfinity);
        if (audioSources.IsAlive()) return;
        audioSources = new("Audio Sources");
        Scenes.Keep(audioSources);
        ChannelPlayer.Reset(audioSources.Transform);
        holds.Clear();
        if (AudioChannelSettings.Current.mixer is { } mixer) Mixer.Use(mixer);
        Mixer.Usual = ChannelGroup(AudioChannelSettings.Current.fallbackChannel);
        ReadEngineSounds(Host.Current);
    }

    /// <summary>Plays a sound, if its channel has room for it.</summary>
    public static SoundHandle Play(SoundRequest request)
    {
        var channel = request.Channel = AudioChannelSettings.Refine(request.Channel, request.Type);
        if (request.Clip == null || Parent is not { } parent || !CanPlay(channel) || !GapElapsed(channel)) return default;
        if (!MakeRoom(channel, AudioChannelSettings.Get(channel).priority, request.Loop, request.Clip)) return default;
        MarkStart(channel);
        var player = ChannelPlayer.OneShot(request, parent);
        player.Play(request.Clip, 0, request.Volume, request.PickPitch(), request.Delay);
        return new(player);
    }

    /// <summary>Plays a sound of the library by its name.</summary>
    public static SoundHandle Play(string? soundName) => FindEngineSound(soundName) is { } track ? Play(SoundRequest.For(track)) : default;

    /// <summary>The first sound of these names that exists is played.</summary>
    public static SoundHandle PlayFirst(params string[] soundNames) => Play(FirstEngineSound(soundNames));

    /// <summary>Plays a sound at an object of the world, fainter and more to one side the further away it is.</summary>
    public static void PlayPanned(Transform target, Transform listener, SFXType type = SFXType.NotMe, string soundName = "",
        SFXPlayer? customMixer = null,
                                  MixerTrack.TagType tag = MixerTrack.TagType.NONE, float minPitch = -1, float maxPitch = -1)
    {
        var track = customMixer.IsAlive() ? customMixer.FindTrack(tag) : FindEngineSound(soundName);
        if (track?.Clip == null) return;
        var request = SoundRequest.For(track) with { Type = type };
        if (minPitch >= 0 && maxPitch >= 0) (request.MinPitch, request.MaxPitch) = (minPitch, maxPitch);
        if (request.PanBetween(target, listener)) Play(request);
    }

    /// <summary>Ends every one-shot of that name.</summary>
    public static void StopAll(string soundName)
    {
        var track = Audible(soundName, out _);
        foreach (var player in ChannelPlayer.Live)
            if (player.IsOneShot && (player.Clip.IsCalled(soundName) || track != null && track.Holds(player.Clip))) player.Stop(0);
    }

    /// <summary>Ends every one-shot of a clip.</summary>
    public static void StopAll(Sound? clip)
    {
        if (clip == null) return;
        foreach (var player in ChannelPlayer.Live)
            if (player.IsOneShot && player.Clip == clip) player.Stop(0);
    }

    public static MixerGroup? ChannelGroup(SoundChannel channel) => AudioChannelSettings.GroupOf(channel);

    /// <summary>Makes a channel as loud as its slider says, from 0 to 1.</summary>
    public static void SetMixerVolume(SoundChannel channel, float volume)
    {
        if (AudioChannelSettings.Get(channel).Group is { } group) group.Decibels = 20 * MathF.Log10(MathF.Max(volume, 0.0001f));
    }

    public static float GetMixerVolume(SoundChannel channel) =>
        AudioChannelSettings.Get(channel).Group is { } group ? MathF.Pow(10, group.Decibels / 20) : 1;

    internal static float Between(float min, float max) => min == max ? min : Num.Lerp(min, max, Random.Shared.NextSingle());

    internal static void EndTrack(SoundChannel channel, Sound? clip)
    {
        if (TrackEnded.IsHeard) TrackEnded.Raise((channel, clip));
    }

    /// <summary>While a cutscene runs, only its own sounds play.</summary>
    [field: PerVisit] public static bool IsCutsceneRunning { get; set; }

    /// <summary>Whether a channel may play at all now.</summary>
    public static bool CanPlay(SoundChannel channel)
    {
        if (AudioChannelSettings.IsVolumeOnly(channel))
        {
            Log.Warning($"Nothing plays on the {channel} channel: it only sets a volume.");
            return false;
        }
        if (MuteForCutsceneLoad && AudioChannelSettings.IsWithin(channel, SoundChannel.Cinematic)) return false;
        if (!IsCutsceneRunning) return true;
        foreach (var above in AudioChannelSettings.Lineage(channel))
            if (AudioChannelSettings.Get(above).muteDuringCutscene) return false;
        return true;
    }

    static bool GapElapsed(SoundChannel channel)
    {
        float now = Host.Current.Clock.Unscaled;
        foreach (var above in AudioChannelSettings.Lineage(channel))
            if (now - lastStarts[(int)above] < AudioChannelSettings.Get(above).minGap) return false;
        return true;
    }

    static void MarkStart(SoundChannel channel)
    {
        foreach (var above in AudioChannelSettings.Lineage(channel)) lastStarts[(int)above] = Host.Current.Clock.Unscaled;
    }

    /// <summary>How many voices a channel uses, or how many of them for one clip.</summary>
    public static int Count(SoundChannel channel, Sound? clip = null)
    {
        int count = 0;
        foreach (var player in ChannelPlayer.Live)
            if (player.IsVoice && (clip == null || player.Clip == clip) && AudioChannelSettings.IsWithin(player.Channel, channel)) count++;
        return count;
    }

    /// <summary>Stops other sounds where the channel, or one above it, is full.</summary>
    /// <returns>Whether there is room now.</returns>
    static bool MakeRoom(SoundChannel channel, int priority, bool loops, Sound? clip)
    {
        foreach (var above in AudioChannelSettings.Lineage(channel))
        {
            var entry = AudioChannelSettings.Get(above);
            if (entry.maxPerClip > 0 && clip != null && Count(above, clip) >= entry.maxPerClip
                && !Cut(above, entry.steal, priority, loops, clip))
                return false;
            while (entry.voices > 0 && Count(above) >= entry.voices)
                if (!Cut(above, entry.steal, priority, loops, null)) return false;
        }
        return true;
    }

    static bool Cut(SoundChannel channel, StealMode steal, int priority, bool loops, Sound? onlyClip)
    {
        if (steal == StealMode.None) return false;
        var ear = ListenerPosition;
        ChannelPlayer? victim = null;
        foreach (var player in ChannelPlayer.Live)
        {
            if (!player.IsVoice || onlyClip != null && player.Clip != onlyClip || !AudioChannelSettings.IsWithin(player.Channel, channel))
                continue;
            if (steal == StealMode.Priority && (player.Source.Priority < priority || player.Source.Loop && !loops)) continue;
            if (victim == null || CutsFirst(steal, player, victim, ear)) victim = player;
        }
        if (victim == null) return false;
        victim.Stop(victim.IsOneShot ? 0 : null);
        return true;
    }

    /// <summary>Whether a is stopped before b.</summary>
    static bool CutsFirst(StealMode steal, ChannelPlayer a, ChannelPlayer b, Vector3 ear)
    {
        if (steal == StealMode.Priority && a.Source.Priority != b.Source.Priority) return a.Source.Priority > b.Source.Priority;
        if (steal != StealMode.Oldest && a.SqrDistanceTo(ear) is var near && b.SqrDistanceTo(ear) is var other && near != other)
            return near > other;
        return a.StartTime < b.StartTime;
    }

    static Vector3 ListenerPosition => AudioListener.Current?.Transform.WorldPosition ?? default;
}
