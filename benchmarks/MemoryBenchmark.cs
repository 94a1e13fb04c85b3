using Everglow.Engine.Graphics;

namespace Everglow.Benchmarks;

/// <summary>Memory of the process while a player stands in the town. It includes the practice server, and with software rendering the textures too.</summary>
static class MemoryBenchmark
{
    const int Seconds = 30;                        // until memory that only loading needed has been freed

    public static void Run()
    {
        using var town = new Town();
        for (int i = 0; i < Seconds * 10; i++) town.Host.RunFrame(0.1f);
        Table.AddMemory("what the process holds in the town", Environment.WorkingSet, 370);
        Table.AddMemory("  of that, pictures", Texture.TotalBytes, 45);
        Table.AddMemory("  of that, objects", GC.GetTotalMemory(true), 50);
    }
}
