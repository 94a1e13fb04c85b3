/*
 * Fills a headless host with 140 box colliders on a small grid and times frames with everything at
 * rest, then with some bodies walking. The third measurement tests the bounds of each pair
 * directly, 140 * 139 / 2 = 9730 checks, and serves as the plain loop for both rows.
 */
using System.Diagnostics;
using System.Numerics;
using Everglow.Engine.Physics;
using Everglow.Engine.Scene;

namespace Everglow.Benchmarks;

/// <summary>Fixed steps with 140 colliders, compared with a plain loop over all pairs of them.</summary>
static class PhysicsBenchmark
{
    /// <summary>
    /// Bodies is half the number of colliders; only 60 objects get a rigid body.
    /// </summary>
    const int Bodies = 70, Steps = 2000;

    sealed class Listener : Component, ITrigger
    {
        public void Enter(Collider other) { }
        public void Stay(Collider other) { }
        public void Exit(Collider other) { }
    }

    public static void Run()
    {
        var host = new Host(HostOptions.Headless);
        var colliders = new List<Collider>();
        var bodies = new List<RigidBody>();
        for (int i = 0; i < 2 * Bodies; i++)
        {
            var it = new SceneObject($"{i}") { Layer = i % 7 == 0 ? 6 : 9 };
            it.Transform.Position = new(i * 7 % 44, i * 3 % 10, 0);
            var box = it.Add<BoxCollider>();
            colliders.Add(box);
            // Odd ones are triggers. Even ones get a body unless i is a multiple of 7, and 1, 11,
            // 21 and so on get a listener, which makes 14 listeners, all on triggers.
            box.IsTrigger = i % 2 == 1;
            if (i % 2 == 0 && i % 7 != 0) bodies.Add(it.Add<RigidBody>());
            else if (i % 10 == 1) it.Add<Listener>();
        }

        double Measure(Action work)
        {
            double best = double.MaxValue;
            for (int round = 0; round < 5; round++)
            {
                long start = Stopwatch.GetTimestamp();
                for (int step = 0; step < Steps; step++) work();
                best = Math.Min(best, Stopwatch.GetElapsedTime(start).TotalMilliseconds / Steps);
            }
            return best;
        }

        double still = Measure(() => host.RunFrame(0.02f));
        int at = 0;
        double walking = Measure(() =>
        {
            // Walks 100 steps one way and 100 back, so each round of 2000 steps begins at the same
            // point of the cycle.
            float way = at++ / 100 % 2 == 0 ? 0.28f : -0.28f;
            for (int i = 0; i < bodies.Count; i += 4)
                bodies[i].MoveTo(new Vector2(bodies[i].Transform.Position.X + way, bodies[i].Transform.Position.Y));
            host.RunFrame(0.02f);
        });
        int overlaps = 0;
        double plain = Measure(() =>
        {
            for (int i = 0; i < colliders.Count; i++)
                for (int j = i + 1; j < colliders.Count; j++)
                    if (colliders[i].Bounds.Overlaps(colliders[j].Bounds)) overlaps++;
        });
        Table.Add($"a step with {colliders.Count} colliders at rest", still, 0, plain);
        Table.Add("the same with a quarter of the bodies walking", walking, 0, plain);
    }
}
