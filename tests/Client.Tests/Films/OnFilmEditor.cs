using Everglow.Core;
using Everglow.Engine.Scene;
using Everglow.Engine.Ui;
using Everglow.Films;
using Everglow.Story;

namespace Everglow.Client.Tests.Films;

/// <summary>Opens the editor for cutscenes in a game, and presses its buttons.</summary>
public abstract class OnFilmEditor(GameRun run) : IDisposable
{
    protected readonly GameRun run = run;

    protected static Dialogger_EditorManager Editor => Dialogger_EditorManager.Instance!;
    protected static string Page => string.Join('\n', Editor.Page);
    protected static IStaged Box(int id) => Editor.player.GetBoxFromID(id)!;

    protected void Begin()
    {
        run.Do(static () =>
        {
            var canvas = new SceneObject("Canvas");
            canvas.Add<Canvas>();
            Templates.Make("UI/CutsceneEditor", canvas.Transform);
        });
        run.Frames(5);
    }

    /// <summary>Does something as one press of a button would, and lets the cast arrive.</summary>
    protected void Press(Action action)
    {
        run.Do(action);
        Wait();
    }

    protected void Wait()
    {
        run.Until(static () => !Editor.player.IsAssetLoadInProgress, "the cast");
        run.Frames(3);
    }

    public virtual void Dispose() => run.Dispose();
}
