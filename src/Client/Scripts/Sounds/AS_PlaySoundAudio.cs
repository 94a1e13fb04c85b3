using Everglow.Audio;
using Everglow.Engine.Audio;
using Everglow.World;

namespace Everglow.Scripts;

/// <summary>Plays a sound, a piece of music or a source of the map.</summary>
[ForArchives]
public class AS_PlaySoundAudio : LeavableSound
{
    public enum SourceType { Clip, EngineSound, Soundtrack, PlacedSource }

    public SourceType source;
    /// <summary>What is played; a source without any plays its own.</summary>
    public List<Sound> clips = [];
    public List<string> engineSounds = [];
    public List<int> soundtracks = [];
    /// <summary>Without one it is the source above the step.</summary>
    public AudioSource? audioSource;
    public ListSelectionMode selectionMode;
    [PlayableChannel] public SoundChannel clipChannel;
    [PlayableChannel] public SoundChannel streamChannel = SoundChannel.Music;
    public float volume = 1, minPitch = 1, maxPitch = 1;
    public float delay;
    /// <summary>How long it swells and fades, in seconds; below 0 as its channel does.</summary>
    public float fadeIn = -1, fadeOut = -1;
    public bool restart;
    public bool stopOnLeave = true;
    /// <summary>Whether music plays only while the player is here, and the map's own goes on afterwards.</summary>
    public bool revertOnLeave;
    int lastIndex = -1, heldTrack;

    AudioSource? Source => audioSource.OrNull() ?? Object.GetAbove<AudioSource>(true);
    static float? Fade(float seconds) => seconds < 0 ? null : seconds;

    public override string CustomInspectorName() => source switch
    {
        SourceType.Clip => clips is [{ } first, ..]
            ? $"Play Sound: <b>{(clips.Count > 1 ? Labels.Count(clips, selectionMode) : first.Name)}</b>" : "Play Sound ( NULL!! )",
        SourceType.EngineSound => Labels.CountOrFirst(engineSounds, selectionMode) is { } names ? $"Play Sound: <b>{names}</b>"
            : "Play Sound ( NONE SET! )",
        SourceType.Soundtrack => Labels.CountOrFirst(soundtracks, selectionMode) is { } tracks
            ? $"Play {streamChannel} Track{(revertOnLeave ? " While Here" : "")}: <b>{tracks}</b>" : "Play Track ( NONE SET! )",
        _ => $"Play Audio Source: <b>{Source?.Sound?.Name ?? ClipName ?? "( NULL!! )"}</b>",
    };

    string? ClipName => clips.Count > 1 ? Labels.Count(clips, selectionMode) : clips.FirstOrDefault()?.Name;

    public override void StartAction()
    {
        switch (source)
        {
            case SourceType.Clip:
                if (ListUtil.GetNext(clips, selectionMode, ref lastIndex) is { } clip)
                    AudioManager.Play(Fit(SoundRequest.For(clip, clipChannel), 1));
                break;
            case SourceType.EngineSound:
                if (AudioManager.FindEngineSound(ListUtil.GetNext(engineSounds, selectionMode, ref lastIndex)) is not { } track) break;
                var request = SoundRequest.For(track);
                AudioManager.Play(Fit(request, request.Volume));
                break;
            case SourceType.Soundtrack:
                if (soundtracks is not { Count: > 0 }) break;
                int id = ListUtil.GetNext(soundtracks, selectionMode, ref lastIndex);
                if (revertOnLeave) Music.PlayOver(heldTrack = id, streamChannel);
                else Music.Play(id, streamChannel, true);
                break;
            case SourceType.PlacedSource:
                PlacedSound.Play(Source, clips, selectionMode, ref lastIndex, delay, Fade(fadeIn), volume, minPitch, maxPitch, restart);
                break;
        }
    }

    SoundRequest Fit(SoundRequest request, float loudness)
    {
        if (minPitch != 1 || maxPitch != 1) (request.MinPitch, request.MaxPitch) = (minPitch, maxPitch);
        return request with { Volume = volume * loudness, Delay = delay };
    }

    protected override void OnPlayerLeaves()
    {
        if (source != SourceType.PlacedSource) Revert();
        else if (stopOnLeave) AudioManager.Stop(Source, Fade(fadeOut));
    }

    protected override void OnDisabled() => Revert();

    void Revert()
    {
        if (heldTrack != 0) Music.EndOver(heldTrack, streamChannel, Fade(fadeOut));
        heldTrack = 0;
    }
}

/// <summary>Stops music, a source of the map, or all that plays of a sound.</summary>
[ForArchives]
public class AS_StopSoundAudio : ActionScript
{
    public enum TargetType { Stream, PlacedSource, EngineSound }

    public TargetType target;
    [PlayableChannel] public SoundChannel streamChannel = SoundChannel.Music;
    /// <summary>Without one it is the source above the step.</summary>
    public AudioSource? audioSource;
    public string engineSound = "";
    /// <summary>How long it fades, in seconds; below 0 as its channel does.</summary>
    public float fadeOut = -1;

    AudioSource? Source => audioSource.OrNull() ?? Object.GetAbove<AudioSource>(true);

    public override string CustomInspectorName() => target switch
    {
        TargetType.EngineSound => $"Stop Sound: <b>{engineSound}</b>",
        TargetType.PlacedSource => $"Stop Audio Source: <b>{Source?.Sound?.Name ?? "( NULL!! )"}</b>",
        _ => $"Stop {streamChannel} Track",
    };

    public override void StartAction()
    {
        float? fade = fadeOut < 0 ? null : fadeOut;
        if (target == TargetType.EngineSound) AudioManager.StopAll(engineSound);
        else if (target == TargetType.PlacedSource) AudioManager.Stop(Source, fade);
        else Music.Stop(streamChannel, fade);
    }
}
