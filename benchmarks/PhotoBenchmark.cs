/*
 * Enters photo mode in a crowded town, hides and shows the players, takes a picture, then measures
 * ordinary frames. The order matters: the layers are looked up only after the frames that enter
 * the mode, and the later steps act on the mode opened first.
 */
using Everglow.Engine.Platform;
using Everglow.Photos;

namespace Everglow.Benchmarks;

/// <summary>Photo mode among a hundred players.</summary>
static class PhotoBenchmark
{
    const int Crowd = 100, Frames = 600;

    public static void Run()
    {
        using var town = new Town(Crowd);
        Screen.Request(1920, 1080);
        for (int i = 0; i < 20; i++) town.Host.RunFrame(0.02f);
        Table.Add("the hardest frame of opening photo mode", Hardest(town, ScreenshotModeManager.EnterScreenshotMode), 44);
        var layers = ScreenshotModeManager.Instance!.Object.Get<PhotoLayers>()!;
        Table.Add($"hiding {Crowd} players", Hardest(town, layers.HideCharactersLayer), 2.2);
        Table.Add("showing them again", Hardest(town, layers.ShowCharactersLayer), 4.6);
        Table.Add("a picture of 1920 x 1080", Hardest(town, ScreenshotModeManager.Instance.TakeScreenShot), 17);
        // Three unreported runs go first. The reported time is then at index 0.9 * 600 = 540 of
        // the sorted frames.
        for (int i = 0; i < 3; i++) town.Measure(Frames, static _ => { });
        var (time, garbage) = town.Measure(Frames, static _ => { }, 0.9);
        Table.Add($"photo mode among {Crowd} players", time, 3.3, 0, garbage);
    }

    /// <summary>
    /// Returns the slowest of 60 frames, not their sum, so work spread over several frames counts
    /// by its worst one.
    /// </summary>
    static double Hardest(Town town, Action act)
    {
        double hardest = 0;
        town.Host.Post(act);
        for (int i = 0; i < 60; i++)
        {
            double before = Town.Worked;
            town.Host.RunFrame(0.02f);
            hardest = Math.Max(hardest, Town.Worked - before);
        }
        return hardest;
    }
}
