using Everglow.Engine.Platform;
using Everglow.Engine.Scene;

namespace Everglow.Benchmarks;

/// <summary>A fight as it is drawn without a graphics card, while new players join it with their clothes and effects.</summary>
static class DrawnBenchmark
{
    const int Wolf = 103, Group = 10, People = 40, Frames = 200;

    public static void Run()
    {
        string what = $"drawn without a graphics card: {People} people join a fight";
        _ = new Host(HostOptions.Offscreen);
        if (GlContext.Current is not { IsSoftware: true })
        {
            Table.Skip(what, "needs Mesa's software driver");
            return;
        }
        using var town = new Town(0, 320, 180);
        _ = town.Trouble($"spar={Wolf}&player=Rowan");
        double start = Town.Worked;
        for (int people = Group; people <= People; people += Group)
        {
            _ = town.Trouble($"help={people}&player=Rowan");
            for (int i = 0; i < Frames; i++) town.Host.RunFrame(0.03f);
        }
        // Not the median: a shader that the driver compiles delays a single frame.
        Table.Add(what, (Town.Worked - start) / (Frames * People / Group), 20);
    }
}
