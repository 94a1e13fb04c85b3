/*
 * Opens the cutscene editor against a practice server, casts 50 copies of one npc, makes pages,
 * and records the hardest frame of turning a page and of changing an actor's line. The archive
 * folder and the server address must be set before the editor's scene is loaded. Do carries out
 * each step as a posted action followed by five frames.
 */
using Everglow.Assets;
using Everglow.Core;
using Everglow.Engine.Core;
using Everglow.Engine.Resources;
using Everglow.Engine.Scene;
using Everglow.Films;
using Everglow.PracticeServer;
using Everglow.Start;
using Everglow.Story;

namespace Everglow.Benchmarks;

/// <summary>The cutscene editor with a crowd on its stage.</summary>
static class FilmBenchmark
{
    const int Actors = 50, Pages = 30, Times = 20;

    static Host host = null!;

    static Dialogger_EditorManager Editor => Dialogger_EditorManager.Instance!;

    public static void Run()
    {
        string archives = Directory.CreateTempSubdirectory("everglow-archives-").FullName, content = Library.MountGame()!;
        host = new(HostOptions.Offscreen);
        Log.ToConsole = false;
        Archives.Folder = archives;
        using var server = PracticeHost.Start(new PracticeOptions { ContentFolder = content });
        Launch.PointAt(server.Address.ToString(), server.Key);
        Scenes.Load(Launch.CutsceneEditor);
        // Five frames without work let the scene come up, because Editor must not be used before
        // its Instance exists.
        Do(static () => { });
        Do(static () => Editor.AddToCast("npc", Enumerable.Repeat("201", Actors)));
        for (; Editor.player.IsAssetLoadInProgress; Thread.Sleep(1)) host.RunFrame(0.02f);
        for (int i = 0; i < Pages; i++) Do(Editor.GeneratePage);

        GC.Collect();                              // what loading has left behind
        double turned = 0, recorded = 0;
        for (int i = 0; i < Times; i++)
        {
            // Alternates between pages 30 and 29, so that each call turns to a different page.
            int page = Pages - i % 2;
            turned = Math.Max(turned, Do(() => Editor.TurnTo(page)));
            // The value differs each time, so it is a real change: 300, then 291, then 302.
            recorded = Math.Max(recorded, Do(() => Editor.Set(Editor.player.actorList.First(), ActorLine.X, $"{page * 10 + i}")));
        }
        Table.Add($"the hardest frame of turning a page with {Actors} actors", turned, 7);
        Table.Add("the hardest frame of recording it", recorded, 8);
        Directory.Delete(archives, true);
    }

    /// <summary>Returns the slowest frame that follows, in milliseconds.</summary>
    static double Do(Action act)
    {
        // The maximum over five frames also catches work that the action leaves for later frames.
        double hardest = 0;
        host.Post(act);
        for (int i = 0; i < 5; i++)
        {
            double before = Town.Worked;
            host.RunFrame(0.02f);
            hardest = Math.Max(hardest, Town.Worked - before);
        }
        return hardest;
    }
}
