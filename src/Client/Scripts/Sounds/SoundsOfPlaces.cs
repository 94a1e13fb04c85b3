using System.Numerics;
using Everglow.Audio;
using Everglow.Engine.Audio;
using Everglow.World;

namespace Everglow.Scripts;

/// <summary>Plays a sound at a place of the map.</summary>
[ForArchives]
public sealed class AS_SFX_AudioClip3D : AS_SFX_AudioClip
{
    /// <summary>Where it comes from; without one it is what the step works on.</summary>
    public Transform? soundSource;
    public float volume = 1;
    public Rolloff rolloffMode = Rolloff.Linear;
    public float minDistance = 12, maxDistance = 35, spatialBlend = 1, pitch = 1;
    public SFXType type = SFXType.Ambient;

    public override string CustomInspectorName() =>
        audioClip == null ? "Play 3D Sound ( NULL!! )" : $"Play 3D Sound: <b>{audioClip.Name}</b>";
    public override void StartAction() => PlayAt((soundSource.OrNull() ?? TargetOfAction?.Transform ?? Transform).WorldPosition);
    public override void StartActionAt(Vector3 place) => PlayAt(place);

    public void PlayAt(Vector3 position)
    {
        if (audioClip == null) return;
        var request = SoundRequest.For(audioClip, channel).At(position, minDistance, maxDistance, rolloffMode, spatialBlend);
        AudioManager.Play(request with { Type = type, Volume = volume, MinPitch = pitch, MaxPitch = pitch });
    }
}

/// <summary>Changes how everything sounds, as in a cave.</summary>
[ForArchives]
public sealed class AS_MixerSnapshot : LeavableSound
{
    public string snapshot = "";
    public float fade = 1;
    public bool revertOnLeave = true;
    /// <summary>How fast the usual sound returns once the player is elsewhere.</summary>
    [PerVisit] static float? fadeBack;

    public override string CustomInspectorName() => $"Mixer Snapshot: <b>{(snapshot == "" ? "Default" : snapshot)}</b>";

    public override void StartAction()
    {
        AudioManager.TransitionTo(snapshot, fade);
        fadeBack = revertOnLeave && snapshot != "" ? fade : null;
        // Whoever is taken to another cell has left the cave too, and may never walk out of it.
        Area.changingMaps.Add(Revert);
    }

    protected override void OnPlayerLeaves()
    {
        if (revertOnLeave) Revert();
    }

    static void Revert()
    {
        Area.changingMaps.Remove(Revert);
        if (fadeBack is { } seconds) AudioManager.TransitionTo(null, seconds);
        fadeBack = null;
    }
}

/// <summary>Lets a source of the map swell and fade. Nothing else may play it meanwhile.</summary>
[ForArchives]
public sealed class AudioSourceFader : Component
{
    [Required] public AudioSource source = null!;
    Routine? fade;

    /// <summary>The one of a source, made if there is none.</summary>
    public static AudioSourceFader For(AudioSource source)
    {
        var fader = source.Object.Get<AudioSourceFader>() ?? source.Object.Add<AudioSourceFader>();
        fader.source = source;
        return fader;
    }

    public void Play(float delay, float fadeIn, float volume, float pitch, bool restart) =>
        Begin(PlayRoutine(delay, fadeIn, volume, pitch, restart));

    [Bindable]
    public void Stop(float fadeOut)
    {
        if (source.IsPlaying) Begin(StopRoutine(fadeOut));
    }

    void Begin(IEnumerator<Wait> steps)
    {
        fade?.Stop();
        fade = Run(steps);
    }

    IEnumerator<Wait> PlayRoutine(float delay, float fadeIn, float volume, float pitch, bool restart)
    {
        if (delay > 0) yield return Wait.Seconds(delay);
        source.Pitch = pitch;
        if (restart || !source.IsPlaying)
        {
            source.Volume = 0;
            source.Play();
        }
        yield return Wait.For(FadeTo(volume, fadeIn));
    }

    IEnumerator<Wait> StopRoutine(float fadeOut)
    {
        yield return Wait.For(FadeTo(0, fadeOut));
        source.Stop();
    }

    IEnumerator<Wait> FadeTo(float target, float duration)
    {
        float start = source.Volume;
        for (float passed = 0; passed < duration; passed += Clock.Delta)
        {
            source.Volume = Num.Lerp(start, target, passed / duration);
            yield return Wait.NextFrame;
        }
        source.Volume = target;
    }
}
