using Everglow.Core;
using Everglow.Engine.Scene;
using Everglow.Engine.Ui;
using Everglow.Films;
using Everglow.Story;

namespace Everglow.Benchmarks;

/// <summary>The cutscene editor with a crowd on its stage.</summary>
static class FilmBenchmark
{
    const int Actors = 50, Pages = 30, Times = 10;

    public static void Run()
    {
        using var town = new Town();
        Do(town, static () =>
        {
            var canvas = new SceneObject("Canvas");
            canvas.Add<Canvas>();
            Templates.Make("UI/CutsceneEditor", canvas.Transform);
        });
        var editor = Dialogger_EditorManager.Instance!;
        Do(town, () => editor.AddToCast("npc", Enumerable.Repeat("201", Actors)));
        while (editor.player.IsAssetLoadInProgress) town.Host.RunFrame(0.02f);
        for (int i = 0; i < Pages; i++) Do(town, editor.GeneratePage);
        Do(town, () =>
        {
            foreach (var actor in editor.player.actorList) editor.Set(actor, ActorLine.Visible, "1");
        });

        double turned = 0, recorded = 0;
        for (int i = 0; i < Times; i++)
        {
            turned = Math.Max(turned, Do(town, () => editor.TurnTo(Pages - i % 2)));
            recorded = Math.Max(recorded, Do(town, () => editor.Set(editor.player.actorList.ElementAt(i), ActorLine.X, $"{i * 10}")));
        }
        Table.Add($"the hardest frame of turning a page with {Actors} actors", turned, 16);
        Table.Add("the hardest frame of recording it", recorded, 16);
    }

    /// <summary>Returns the slowest frame that follows, in milliseconds.</summary>
    static double Do(Town town, Action act)
    {
        double hardest = 0;
        town.Host.Post(act);
        for (int i = 0; i < 5; i++)
        {
            double before = Town.Worked;
            town.Host.RunFrame(0.02f);
            hardest = Math.Max(hardest, Town.Worked - before);
        }
        return hardest;
    }
}
