using System.Diagnostics;

namespace Everglow.Benchmarks;

/// <summary>The town with a hundred other players, monsters and the HUD.</summary>
static class TownBenchmark
{
    const int Arriving = 60, Group = 30, Crowd = 100, Monsters = 40, Frames = 600;

    public static void Run()
    {
        using (var first = new Town(Arriving)) Table.Add($"the hardest frame of joining {Arriving} dressed players", first.HardestArrival, 33);
        using (var quiet = new Town()) Table.Add($"the hardest frame while {Group} dressed players arrive together", quiet.Receive(Group), 33);
        using var town = new Town(Crowd);
        town.BringMonsters(Monsters);
        for (int i = 0; i < 2; i++) Measure(town);     // until unused memory has been freed
        long garbage = GC.GetAllocatedBytesForCurrentThread();
        double usual = Measure(town);
        garbage = (GC.GetAllocatedBytesForCurrentThread() - garbage) / Frames;
        Table.Add($"a frame in the town with {Crowd} players and {Monsters} monsters", usual, 4, 0, garbage);
    }

    static double Measure(Town town)
    {
        Times.Clear();
        for (int i = 0; i < Frames; i++)
        {
            long start = Stopwatch.GetTimestamp();
            town.Host.RunFrame(0.016f);
            Times.Add(Stopwatch.GetElapsedTime(start).TotalMilliseconds);
        }
        Times.Sort();
        return Times[Frames / 2];
    }

    static readonly List<double> Times = new(Frames);
}
