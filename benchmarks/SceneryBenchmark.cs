/*
 * Takes the player through four cells and, in each, compares the median frame with post-processing
 * and particles off and on. The largest difference is reported, along with the largest garbage of
 * the bright runs; the walks themselves give the hardest frame.
 */
using Everglow.Engine.Scene;
using Everglow.Settings;
using Everglow.World;

namespace Everglow.Benchmarks;

/// <summary>What lights, screen effects and particles cost, and walking from one bright cell into another.</summary>
static class SceneryBenchmark
{
    const int Frames = 600;
    static readonly string[] Cells = ["Lane", "Fair", "Lamp", "Enter"];

    public static void Run()
    {
        SettingsManager.ForcesEffects = true;
        using var town = new Town();
        double hardest = 0, most = 0;
        long garbage = 0;
        foreach (string cell in Cells)
        {
            town.Host.Post(() => Area.currentArea!.GoToCell(cell, "Spawn"));
            // The name is checked too, because the cell being left may itself be fully loaded and
            // would pass at once.
            bool IsThere() => Area.currentArea?.CurrentCell is { IsEveryoneLoaded: true } now && now.Object.Name == cell;
            hardest = Math.Max(hardest, town.Until(IsThere, cell));
            var (plain, _) = Measure(town, false);
            var (bright, dropped) = Measure(town, true);
            (most, garbage) = (Math.Max(most, bright - plain), Math.Max(garbage, dropped));
        }
        Table.Add("light, colour and particles in the busiest cell of the town", most, 0.25, 0, garbage);
        Table.Add("the hardest frame of walking into another bright cell", hardest, 16);
    }

    static (double Time, long Garbage) Measure(Town town, bool isBright)
    {
        town.Host.Post(() =>
        {
            SettingsManager.UsePostProcessing.Set(isBright, false, false, true);
            SettingsManager.Particles.Set(isBright, false, false, true);
        });
        // This run is thrown away, so the frames right after the switch do not count in the
        // median.
        town.Measure(Frames, static _ => { });
        return town.Measure(Frames, static _ => { });
    }
}
