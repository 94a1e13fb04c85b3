/*
 * Tries out the mixer with sources that OnCreated builds: a row of voices with a plucked tone
 * each, and a pair for the music queue. The setters for volume, pan and pitch only store a value,
 * which OnUpdate gives to the voices in each frame, while group levels and snapshots go straight
 * to the mixer. PlayVoices and PlayQueue plan their starts on the mixer's clock, so frame times
 * don't shift them. Dragging in the view moves the listener, and with it the distance to Band.
 */
using System.Numerics;
using Everglow.Engine.Audio;
using Everglow.Engine.Graphics;
using Everglow.Engine.Input;
using Everglow.Engine.Text;
using Everglow.Engine.Ui;

namespace Everglow.Staff;

/// <summary>Plays many voices, music, a queue of two clips and a sound at a position.</summary>
public sealed class SoundPage : Component
{
    const int VoiceCount = 32;
    const float Beat = 0.12f;
    /// <summary>
    /// Semitones above 220 Hz: 12 doubles it to 440 Hz. The 16 entries serve 32 voices, so voice 16
    /// has the same tone as voice 0.
    /// </summary>
    static readonly int[] Steps = [0, 2, 4, 7, 9, 12, 14, 16, 19, 21, 24, 21, 19, 16, 14, 12];

    [Required] public MixerLayout? Layout;
    [Required] public UiRect? View;
    [Required] public WaveGraphic? Wave;
    [Required] public Transform? Listener;
    [Required] public AudioSource? Band;
    [Required] public TextLabel? Output;
    [Required] public TextLabel? Distance;
    [Required] public PageNotes? Notes;
    public Sound? First, Second;

    readonly List<AudioSource> voices = [];
    readonly List<Sound> tones = [];
    AudioSource? music, next;
    float volume = 0.5f, pan, pitch = 1;

    protected override void OnCreated()
    {
        // Comes first, because the sources below look up their groups by name.
        Mixer.Use(Layout!);
        for (int i = 0; i < VoiceCount; i++)
        {
            voices.Add(NewSource("Effects"));
            tones.Add(Tone(220 * MathF.Pow(2, Steps[i % Steps.Length] / 12f)));
        }
        (music, next) = (NewSource("Music"), NewSource("Music"));
        Band!.Group = Mixer.Group("Places");
    }

    AudioSource NewSource(string group)
    {
        var source = new SceneObject("Voice", Transform).Add<AudioSource>();
        source.Group = Mixer.Group(group);
        return source;
    }

    /// <summary>A plucked string.</summary>
    static Sound Tone(float height)
    {
        float[] samples = new float[Mixer.Rate * 2];
        for (int i = 0; i < samples.Length; i++)
        {
            float time = i / (float)Mixer.Rate, turn = time * height * MathF.Tau;
            // A base tone and two weaker overtones, at most 0.45 in sum, die away exponentially.
            // The last factor raises the sound from zero within 5 ms, so that it doesn't begin
            // with a click.
            samples[i] = (MathF.Sin(turn) + MathF.Sin(turn * 2) / 3 + MathF.Sin(turn * 3) / 6) * 0.3f * MathF.Exp(-time * 3)
                * MathF.Min(time * 200, 1);
        }
        return new("pluck", Mixer.Rate, samples);
    }

    protected override void OnUpdate()
    {
        if (Devices.Mouse.Left.IsDown && View!.Contains(Devices.Mouse.Position))
        {
            var at = Camera.Main!.ScreenToWorld(new(Devices.Mouse.Position, 0));
            // Keeps the listener's depth and moves it only across the view.
            Listener!.WorldPosition = at with { Z = Listener.WorldPosition.Z };
        }
        for (int i = 0; i < voices.Count; i++)
        {
            voices[i].Volume = volume;
            voices[i].Pitch = pitch;
            // Even and odd voices lean to opposite sides. A pan of 0.9 gives 0.6 and, after
            // clamping, 1.
            voices[i].Pan = Math.Clamp(pan + (i % 2 == 0 ? -0.3f : 0.3f), -1, 1);
        }
        int playing = voices.Count(voice => voice.IsPlaying) + (music!.IsPlaying ? 1 : 0) + (next!.IsPlaying ? 1 : 0)
            + (Band!.IsPlaying ? 1 : 0);
        // The lower limit of 0.0001 makes silence read -80 dB; the logarithm of zero would be
        // minus infinity.
        Output!.Text = $"{playing} voices · peak {20 * MathF.Log10(MathF.Max(Wave!.Peak, 0.0001f)):0} dB · clock {Mixer.Now:0.0} s";
        Distance!.Text = $"{Vector3.Distance(Listener!.WorldPosition, Band.Transform.WorldPosition):0.0} away";
    }

    [Bindable] public void SetVolume(float value) => volume = value;
    [Bindable] public void SetPan(float value) => pan = value;
    [Bindable] public void SetPitch(float value) => pitch = value;
    [Bindable] public void SetMaster(float decibels) => Mixer.Group("Master").Decibels = decibels;
    [Bindable] public void SetMusic(float decibels) => Mixer.Group("Music").Decibels = decibels;

    [Bindable]
    public void PlayVoices()
    {
        // The lead of 0.1 s leaves time to set up all voices before the first one is due. The last
        // of the 32 begins 31 * 0.12 = 3.72 s after it.
        double start = Mixer.Now + 0.1;
        for (int i = 0; i < voices.Count; i++)
        {
            voices[i].Sound = tones[i];
            voices[i].PlayAt(start + i * Beat);
        }
        Notes!.Say($"{VoiceCount} voices, one each {Beat} s");
    }

    /// <summary>The second clip begins with the sample after the first one's last.</summary>
    [Bindable]
    public void PlayQueue()
    {
        if (First == null || Second == null) return;
        // The length is counted in samples: 96000 at a rate of 48000 put the end 2 s after the
        // start. The cast avoids a division of whole numbers, which would drop the fraction.
        double start = Mixer.Now + 0.1, end = start + First.Samples / (double)First.Rate;
        (music!.Sound, next!.Sound, next.Loop) = (First, Second, true);
        music.PlayAt(start);
        next.PlayAt(end);
        Notes!.Say($"{First.Name} at {start:0.000} s");
        Notes.Say($"{Second.Name} at {end:0.000} s");
    }

    [Bindable]
    public void StopMusic()
    {
        // Stops both sources, as the call can come during either clip.
        music!.Stop();
        next!.Stop();
    }

    [Bindable]
    public void SetBand(bool plays)
    {
        if (plays) Band!.Play();
        else Band!.Stop();
    }

    [Bindable]
    public void UseSnapshot(string name)
    {
        Mixer.Snapshot(name, 0.8f);
        Notes!.Say($"snapshot {name}");
    }
}
