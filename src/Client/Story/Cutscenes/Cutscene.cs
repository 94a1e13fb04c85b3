using Everglow.Ui;
using Everglow.World;

namespace Everglow.Story;

/// <summary>A cutscene of still pages, called cells, in which two people talk before the place where the player is.</summary>
public sealed class Cutscene : Component
{
    const float LongestWait = 10;
    static Cutscene? instance;

    [Required] public CutsceneScreen screen = null!;
    [Required] public UI_Dialogue_Controller panels = null!;
    [Required] public Dialogger_SkipButton skip = null!;

    List<CellInstance> cells = [];
    int id, idx = -1;

    /// <summary>The one that is shown, or null.</summary>
    public static Cutscene? Instance => instance.OrNull();

    public static void Play(CellData data)
    {
        if (Game.Instance is { } game && data.CellInstance is { Count: > 0 })
        {
            Cutscenes.End();
            Templates.Make("Prefab/cutscene-Cell", game.Transform)?.Get<Cutscene>()?.Begin(data);
        }
        else Cutscenes.DialogEnd.Raise(data.ID);
    }

    void Begin(CellData data)
    {
        (instance, id, cells) = (this, data.ID, [.. data.CellInstance!.OrderBy(static cell => cell.cellOrder)]);
        screen.Take(true);
        skip.SkipButtonSetup();
        panels.setMobAssets(data);
        Run(WaitForAvatars());
    }

    IEnumerator<Wait> WaitForAvatars()
    {
        for (float until = Clock.Unscaled + LongestWait; !panels.IsEveryoneLoaded && !panels.HasFailed && Clock.Unscaled < until;)
            yield return Wait.NextFrame;
        if (panels.IsEveryoneLoaded)
        {
            next();
            yield break;
        }
        TellFailure();
        end();
    }

    internal static void TellFailure() =>
        UIMessageBox.Show("Whoops!", "Error Loading Cutscene. Please Try Again Later.", "SFX_Error");

    protected override void OnEnabled()
    {
        Hear(skip.Skipped, end);
        Hear(panels.NextButton.Clicked, GoOn);
        Hear(panels.PrevButton.Clicked, prev);
    }

    protected override void OnUpdate()
    {
        if (Cutscenes.GoOnPressed()) GoOn();
        else if (Cutscenes.GoBackPressed()) prev();
    }

    /// <summary>While the speakers still load, a press is for nothing that the player has read.</summary>
    void GoOn()
    {
        if (idx >= 0) next();
    }

    /// <summary>Shows the next cell; after the last one it ends.</summary>
    public void next()
    {
        if (idx + 1 < cells.Count) panels.Show(cells[++idx], idx > 0);
        else end();
    }

    public void prev()
    {
        if (idx > 0) panels.Show(cells[--idx], idx > 0);
    }

    public void end()
    {
        if (!screen.IsOwn) return;
        screen.Leave();
        QuestDeeds.Watch(id);
        Cutscenes.DialogEnd.Raise(id);
    }
}
