/*
 * Brings 400 more players into the town and adds up the time until the last is dressed, then
 * measures frames in which some of them talk. Arrive must run first, because Run picks the
 * speakers from the players present afterwards.
 */
using Everglow.Engine.Graphics;
using Everglow.Engine.Scene;
using Everglow.Entities;
using Everglow.Social;

namespace Everglow.Benchmarks;

/// <summary>Hundreds of players who arrive in the town together, and then talk.</summary>
static class CrowdBenchmark
{
    const int Crowd = 400, Frames = 300, Pause = 20;
    const double Frame = 1000 / 60.0;

    public static void Run()
    {
        using var town = new Town();
        Arrive(town);
        List<Player> people = [.. Entity.playersByID.Values.Where(static player => !player.isMainPlayer)];
        void Talk(int frame)
        {
            // One player speaks every 20 frames, and the next one follows: frame 40 belongs to
            // people[2].
            if (frame % Pause == 0) new ResponseChat($"Has anybody seen a chair? {frame}", people[frame / Pause % people.Count].Name!, "zone").Execute();
        }
        for (int i = 0; i < 3; i++) town.Measure(Frames, Talk);     // until unused memory has been freed
        Table.Add($"{Crowd} players who talk", town.Measure(Frames, Talk).Time, 12);
    }

    /// <summary>Measures how long the last one waits for clothes, at 60 frames a second or fewer where frames take longer.</summary>
    static void Arrive(Town town)
    {
        double waited = 0, time = 0, stopped = 0;
        long pictures = 0;
        // Counted before the request, so that players already there are not taken for new ones.
        int all = Entity.playersByID.Count + Crowd;
        _ = town.Trouble($"crowd={Crowd}");
        while (Entity.playersByID.Count < all || Scenes.Find("LoadingFlame(Clone)") != null)
        {
            double start = Town.Worked;
            var before = GC.GetTotalPauseDuration();
            // The game advances by the length of the previous frame, but at least by 1/60 s: after
            // a frame of 25 ms it gets 0.025.
            town.Host.RunFrame((float)Math.Max(time, Frame) / 1000);
            time = Town.Worked - start;
            waited += Math.Max(time, Frame);
            // The runtime reports pauses as a running total, so the difference belongs to this
            // frame.
            stopped = Math.Max(stopped, (GC.GetTotalPauseDuration() - before).TotalMilliseconds);
            pictures = Math.Max(pictures, Texture.TotalBytes);
            Thread.Sleep(1);
        }
        Table.Add($"until {Crowd} players who arrive together are dressed", waited, 2200);
        Table.Add("  the longest that the garbage collector stops a frame", stopped);
        Table.AddMemory("  most pictures meanwhile", pictures, 600);
    }
}
