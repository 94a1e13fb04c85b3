using System.Numerics;
using Everglow.Engine.Core;
using Everglow.Engine.Resources;
using Everglow.Engine.Scene;

namespace Everglow.Engine.Audio;

public enum Rolloff { Log, Linear, Curve }

/// <summary>Plays a sound, equally loud everywhere or from a position in the world.</summary>
[ForArchives]
public sealed class AudioSource : Component
{
    const float MostPitch = 8;
    Voice? voice;
    long from;

    public Sound? Sound { get; set; }
    /// <summary>Without one it belongs to <see cref="Mixer.Usual"/>.</summary>
    public MixerGroup? Group { get; set; }
    /// <summary>From 0 to 1.</summary>
    public float Volume { get; set; } = 1;
    public float Pitch { get; set; } = 1;
    /// <summary>-1 is left, 1 is right.</summary>
    public float Pan { get; set; }
    public bool Loop { get; set; }
    /// <summary>Whether it plays whenever it is enabled.</summary>
    public bool PlaysByItself { get; set; }
    /// <summary>0 to 256; when too many sounds play, those with the highest number are muted first.</summary>
    public int Priority { get; set; } = 128;
    /// <summary>0 ignores the distance to the listener, 1 fades with it.</summary>
    public float SpatialBlend { get; set; }
    public float MinDistance { get; set; } = 1;
    public float MaxDistance { get; set; } = 500;
    public Rolloff Rolloff { get; set; }
    /// <summary>Volume over distance as a share of <see cref="MaxDistance"/>, for <see cref="Rolloff.Curve"/>.</summary>
    public Curve? RolloffCurve { get; set; }

    /// <summary>Kept for content only: there is no reverb.</summary>
    public float ReverbMix { get; set; } = 1;
    /// <summary>Kept for content only: there is no Doppler effect.</summary>
    public float Doppler { get; set; } = 1;
    /// <summary>Kept for content only: sounds are points.</summary>
    public float Spread { get; set; }

    public bool IsPlaying => voice is { IsDone: false, IsStopping: false, IsPaused: false };

    /// <summary>When the sound ends on <see cref="Mixer.Now"/>, exact to the sample.</summary>
    /// <remarks>Null while that is unknown: in a loop, and until a long sound has been read to its end.</remarks>
    public double? EndsAt => IsPlaying && !Loop && voice!.End is >= 0 and var end ? end / (double)Mixer.Rate : null;

    /// <summary>The playback position, in samples of the sound.</summary>
    public int Sample
    {
        get
        {
            if (voice == null || Sound == null) return (int)from;
            long at = (long)voice.Position + (voice.Stream == null ? 0 : from);
            return Sound.Samples == 0 ? 0 : Loop ? (int)(at % Sound.Samples) : (int)Math.Min(at, Sound.Samples);
        }
        set
        {
            long to = Math.Clamp(value, 0, Math.Max(0, (Sound?.Samples ?? 0) - 1));
            bool plays = IsPlaying;
            if (voice is { Stream: null }) voice.Seek(to);
            else
            {
                Stop();
                from = to;
                if (plays) Begin(0);
            }
        }
    }

    /// <summary>Plays from the start, or from the sample that was set.</summary>
    public void Play()
    {
        if (voice != null) Stop();
        Begin(0);
    }

    /// <summary>Plays from a time of <see cref="Mixer.Now"/> on, exact to the sample.</summary>
    public void PlayAt(double audioTime)
    {
        if (voice != null) Stop();
        Begin((long)Math.Round(audioTime * Mixer.Rate));
    }

    public void Pause()
    {
        if (voice != null) voice.IsPaused = true;
    }

    public void Resume()
    {
        if (voice != null) voice.IsPaused = false;
    }

    public void Stop()
    {
        from = 0;
        if (voice == null) return;
        voice.IsStopping = true;
        Mixer.Release(this, voice);
        voice = null;
    }

    void Begin(long startAt)
    {
        if (Sound == null || !IsRunning) return;
        voice = Mixer.Take(this, Sound, startAt, from);
        if (voice == null) return;
        Refresh();
        Mixer.Start(voice);
    }

    /// <summary>Passes the present volume to the mixer.</summary>
    internal void Refresh()
    {
        if (voice == null) return;
        var group = Group ?? Mixer.Usual;
        float loudness = Within(Volume, 0, 1) * Within(Num.Lerp(1, Fade(), SpatialBlend), 0, 1) * Mixer.Volume * (group?.Loudness ?? 1);
        float pan = Within(Pan, -1, 1);
        voice.Group = group;
        voice.LeftGain = loudness * Math.Min(1, 1 - pan);
        voice.RightGain = loudness * Math.Min(1, 1 + pan);
        voice.Pitch = Within(Pitch, 0, MostPitch);
        voice.Loops = Loop;
        voice.LowPass = group?.Openness ?? 1;
        if (voice.Stream != null) voice.Stream.Loops = Loop;
    }

    /// <summary>Maps can set any number, also none at all, which counts as the least.</summary>
    static float Within(float value, float least, float most) => value > least ? Math.Min(value, most) : least;

    float Fade()
    {
        if (SpatialBlend <= 0 || AudioListener.Current is not { } listener) return 1;
        float distance = Vector3.Distance(listener.Transform.WorldPosition, Transform.WorldPosition);
        return Rolloff switch
        {
            Rolloff.Linear => 1 - Num.Share(MinDistance, MaxDistance, distance),
            Rolloff.Curve when RolloffCurve != null => RolloffCurve.At(distance / Math.Max(MaxDistance, 1e-6f)),
            _ => distance <= MinDistance ? 1 : MinDistance / Math.Min(distance, MaxDistance),
        };
    }

    /// <summary>Releases a voice that has ended.</summary>
    internal void Forget()
    {
        (voice, from) = (null, 0);
    }

    protected override void OnEnabled()
    {
        if (PlaysByItself) Play();
    }

    protected override void OnDisabled() => Stop();
}
