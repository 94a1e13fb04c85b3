/*
 * Times host frames in three states: with 200 animators posing their bones, with those animators
 * disabled, and with a loop that writes the same transforms by hand. Subtracting the disabled time
 * from the other two leaves the cost of the writing alone. The order of the measurements matters,
 * because the animators are switched off after the first and stay off.
 */
using System.Diagnostics;
using System.Numerics;
using Everglow.Engine.Animation;
using Everglow.Engine.Core;
using Everglow.Engine.Scene;

namespace Everglow.Benchmarks;

/// <summary>Two hundred animated figures of 25 parts, compared with a plain loop that writes as many transforms.</summary>
static class AnimationBenchmark
{
    const int Figures = 200, Parts = 25, Frames = 300;

    public static void Run()
    {
        var host = new Host(HostOptions.Headless);
        var tracks = new List<Track>();
        for (int i = 0; i < Parts; i++)
        {
            tracks.Add(new($"Bones/{i}", "Turn", Curve.Parse("0,0 0.2,-70 0.35,45 0.6,0")));
            tracks.Add(new($"Bones/{i}", "Y", Curve.Parse("0,0 0.3,0.4,0,0 0.6,0")));
        }
        var set = new AnimatorSet("Figure", new AnimatorState("Idle", new Clip("Idle", 0.6f) { Tracks = tracks }, true));
        var parts = new List<Transform>();
        var animators = new List<Animator>();
        for (int i = 0; i < Figures; i++)
        {
            var figure = new SceneObject($"Figure{i}");
            var bones = new SceneObject("Bones", figure.Transform);
            for (int part = 0; part < Parts; part++) parts.Add(new SceneObject($"{part}", bones.Transform).Transform);
            animators.Add(figure.Add<Animator>());
            animators[^1].Set = set;
        }

        double Measure(Action<int> before)
        {
            double best = double.MaxValue;
            for (int round = 0; round < 5; round++)
            {
                long start = Stopwatch.GetTimestamp();
                for (int frame = 0; frame < Frames; frame++)
                {
                    before(frame);
                    host.RunFrame(0.016f);
                }
                best = Math.Min(best, Stopwatch.GetElapsedTime(start).TotalMilliseconds / Frames);
            }
            return best;
        }

        // The result is dropped. This pass lets code compile and buffers grow before allocations
        // are counted.
        Measure(_ => { });
        long garbage = GC.GetAllocatedBytesForCurrentThread();
        double posed = Measure(_ => { });
        // Measure runs 5 rounds of 300 frames, so the bytes are divided by 1500; the 5 must match
        // its round count.
        garbage = (GC.GetAllocatedBytesForCurrentThread() - garbage) / (5 * Frames);
        foreach (var animator in animators) animator.Enabled = false;
        double still = Measure(_ => { });
        // Both properties are written on 5000 transforms per frame, as the two tracks per bone do.
        // RunFrame is included here too, hence the subtraction of still below.
        double plain = Measure(frame =>
        {
            foreach (var part in parts)
            {
                part.Angles = new Vector3(0, 0, frame);
                part.Position = new Vector3(0, frame, 0);
            }
        });
        Table.Add($"{Figures} figures of {Parts} moving parts", posed - still, 0.18, plain - still, garbage);
    }
}
