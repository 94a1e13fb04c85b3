using Everglow.Engine.Graphics;

namespace Everglow.Benchmarks;

/// <summary>What the process holds once a player stands in the town, the practice server in it and the pictures too when the processor draws.</summary>
static class MemoryBenchmark
{
    const int Seconds = 30;                        // until what only the way there needed has been let go

    public static void Run()
    {
        using var town = new Town();
        for (int i = 0; i < Seconds * 10; i++) town.Host.RunFrame(0.1f);
        Table.AddMemory("what the process holds in the town", Environment.WorkingSet, 370);
        Table.AddMemory("  of that, pictures", Texture.TotalBytes, 45);
        Table.AddMemory("  of that, objects", GC.GetTotalMemory(true), 50);
    }
}
