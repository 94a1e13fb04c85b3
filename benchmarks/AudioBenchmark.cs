/*
 * Finds what mixing adds to a headless frame by subtracting the time of a silent frame from that
 * of a frame with music and 32 voices. A bare loop over buffers of the same length gives the
 * comparison. The silent measurement must come first, because the sources loop and are not
 * stopped.
 */
using System.Diagnostics;
using Everglow.Engine.Audio;
using Everglow.Engine.Resources;
using Everglow.Engine.Scene;

namespace Everglow.Benchmarks;

/// <summary>Thirty-two voices and music that is decoded while it plays, compared with a plain loop that adds up as many samples.</summary>
static class AudioBenchmark
{
    const int Voices = 32, Frames = 500;
    const float Moment = 0.02f;

    public static void Run()
    {
        Library.MountGame();
        var host = new Host(HostOptions.Headless);
        double still = Measure(() => host.RunFrame(Moment));
        Play(Library.Load<Sound>("Sounds/Music/town")!);
        var effect = Library.Load<Sound>("Sounds/SFX_Level_Up")!;
        // The pitches run from 0.9 to 1.21, so the voices do not play in step.
        for (int i = 0; i < Voices; i++) Play(effect, 0.9f + i * 0.01f);
        double mixed = Measure(() => host.RunFrame(Moment)) - still;

        // Two floats for each sample step: a rate of 48000 would give 960 steps and 1920 floats.
        float[] from = new float[(int)(Mixer.Rate * Moment) * 2];
        float[] into = new float[from.Length];
        double plain = Measure(() =>
        {
            // The bound is inclusive because the music counts as one more voice, which makes 33
            // passes.
            for (int voice = 0; voice <= Voices; voice++)
                for (int i = 0; i < into.Length; i++) into[i] += from[i] * 0.5f;
        });
        // Sound may use a tenth of one core.
        Table.Add($"{Voices} voices and music, {Moment * 1000:0} ms of sound", mixed, 0.2, plain);
    }

    static void Play(Sound sound, float pitch = 1)
    {
        var source = new SceneObject("Source").Add<AudioSource>();
        (source.Sound, source.Loop, source.Pitch, source.Volume) = (sound, true, pitch, 0.1f);
        source.Play();
    }

    static double Measure(Action work)
    {
        double best = double.MaxValue;
        for (int round = 0; round < 3; round++)
        {
            long start = Stopwatch.GetTimestamp();
            for (int i = 0; i < Frames; i++) work();
            best = Math.Min(best, Stopwatch.GetElapsedTime(start).TotalMilliseconds / Frames);
        }
        return best;
    }
}
