using Everglow.Assets;
using Everglow.Audio;
using Everglow.Engine.Audio;
using Everglow.Ui;

namespace Everglow.World;

/// <summary>Plays music by its number. Each map, and the login screen, has its own component; without one there is no music.</summary>
[ForArchives]
public sealed class Music : Component
{
    /// <summary>A loaded piece of music.</summary>
    public sealed class Track
    {
        public int ID;
        public Sound? Audio;
        public bool IsReady;
        public string name = "changeMe";
        public int SoundtrackID;
        public AssetBundleLoader? Loader;
    }

    static Music? instance;

    readonly Dictionary<int, Track> tracks = [];
    readonly List<SoundtrackLoader> loaders = [];
    readonly Dictionary<SoundChannel, int> overs = [];
    /// <summary>What was asked for last; a piece that has loaded later than the next one does not replace it.</summary>
    readonly Dictionary<SoundChannel, int> latest = [];

    public static Music? Instance => instance.OrNull();
    public IReadOnlyDictionary<int, Track> Tracks => tracks;

    protected override void OnCreated() => instance = this;

    protected override void OnDestroyed()
    {
        Forget();
        // The component of the next map may exist already.
        if (instance == this) instance = null;
    }

    /// <summary>Plays a piece on a channel. As music of the map it waits beneath other music over the channel.</summary>
    public static void Play(int soundtrackID, SoundChannel channel = SoundChannel.Music, bool asAreaMusic = false, float? delay = null)
    {
        if (Instance is not { } music) return;
        music.latest[channel] = soundtrackID;
        // If the same piece plays over the map's music, it is still to follow.
        if (AudioManager.IsPlaying(channel, soundtrackID) && !(asAreaMusic && AudioManager.IsHeld(channel))) return;
        music.WithTrack(soundtrackID, track =>
        {
            if (music.latest.GetValueOrDefault(channel) != soundtrackID) return;
            if (asAreaMusic)
            {
                if (Area.currentArea.OrNull() is { } area
                    && AudioChannelSettings.StreamsOf(channel).onAreaChange == AreaChange.KeepSameTrack)
                    area.SoundtrackID = track.SoundtrackID;
                if (AudioManager.IsHeld(channel))
                {
                    AudioManager.PlayUnder(channel, track.Audio, track.Loader, track.SoundtrackID);
                    if (music.overs.TryGetValue(channel, out int over)) PlayOver(over, channel);
                    return;
                }
            }
            AudioManager.Play(channel, track.Audio, track.Loader, track.SoundtrackID, delay);
        });
    }

    /// <summary>Plays a piece over the music of a channel, until <see cref="EndOver"/>.</summary>
    public static void PlayOver(int soundtrackID, SoundChannel channel = SoundChannel.Music)
    {
        if (soundtrackID <= 0 || Instance is not { } music) return;
        music.overs[channel] = soundtrackID;
        music.WithTrack(soundtrackID, track =>
        {
            // Another piece may have been requested, or this one ended, while it loaded.
            if (music.overs.GetValueOrDefault(channel) == track.SoundtrackID)
                AudioManager.PlayOver(channel, track.Audio, track.Loader, track.SoundtrackID);
        });
    }

    /// <summary>Ends a piece that plays over a channel, unless another one has replaced it.</summary>
    public static void EndOver(int soundtrackID, SoundChannel channel = SoundChannel.Music, float? fade = null)
    {
        if (Instance is not { } music || !music.overs.TryGetValue(channel, out int over) || over != soundtrackID) return;
        music.overs.Remove(channel);
        AudioManager.EndOver(channel, fade);
    }

    /// <summary>Plays a piece after the present one.</summary>
    public static void Queue(int soundtrackID, SoundChannel channel = SoundChannel.Music) =>
        Instance?.WithTrack(soundtrackID, track => AudioManager.Queue(channel, track.Audio, track.Loader, track.SoundtrackID));

    public static void Stop(SoundChannel channel = SoundChannel.Music, float? fadeOut = null)
    {
        Instance?.latest.Remove(channel);
        AudioManager.Stop(channel, fadeOut);
    }

    [ChatCommand("music", ForArchives = true)]
    static void HandleMusic(string word)
    {
        if (!int.TryParse(word, out int id)) return;
        if (AudioManager.IsPlaying(SoundChannel.Music, id)) ChatLines.Warn("Area is already playing this music.");
        else Play(id);
    }

    [ChatCommand("stopmusic", ForArchives = true)] static void HandleStopMusic() => Stop();

    /// <summary>Releases every piece, also those that are still loading; music that plays goes on.</summary>
    public static void Clear() => Instance?.Forget();

    void Forget()
    {
        tracks.Clear();
        foreach (var loader in loaders) loader.Dispose();
        loaders.Clear();
    }

    void WithTrack(int soundtrackID, Action<Track> use)
    {
        if (tracks.TryGetValue(soundtrackID, out var track) && track.IsReady && track.SoundtrackID == soundtrackID) use(track);
        else Load(soundtrackID, soundtrackID, use);
    }

    /// <summary>Loads a piece and stores it under a key that the caller chooses.</summary>
    public SoundtrackLoader Load(int key, int soundtrackID, Action<Track>? onLoaded, Action<string>? onFailed = null)
    {
        var loader = new SoundtrackLoader();
        loaders.Add(loader);
        loader.OnAssetLoaded += (name, clip) => onLoaded?.Invoke(AddTrack(key, clip, name, soundtrackID, loader));
        loader.LoadFailed += error =>
        {
            Log.Error(error);
            onFailed?.Invoke(error);
        };
        loader.LoadSoundtrackByID(soundtrackID);
        return loader;
    }

    public Track AddTrack(int key, Sound clip, string name, int soundtrackID, SoundtrackLoader? loader)
    {
        if (!tracks.TryGetValue(key, out var track)) tracks[key] = track = new();
        track.ID = key;
        track.Audio = clip;
        track.IsReady = true;
        track.name = name;
        track.SoundtrackID = soundtrackID;
        track.Loader = loader?.Loader;
        return track;
    }

    /// <summary>Plays a piece that was loaded under a key.</summary>
    public void PlayTrack(int key, bool withDelay = true, SoundChannel channel = SoundChannel.Music)
    {
        if (tracks.TryGetValue(key, out var track))
            AudioManager.Play(channel, track.Audio, track.Loader, track.SoundtrackID, withDelay ? null : 0);
    }

    public string? GetTrackName(int key) => tracks.GetValueOrDefault(key)?.name;
}
