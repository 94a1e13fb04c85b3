using Everglow.Core;
using Everglow.Engine.Audio;
using Everglow.Engine.Scene;
using Everglow.Entities;
using Everglow.Input;
using Everglow.Scripts;
using Everglow.World;

namespace Everglow.Client.Tests.Scripts;

public sealed class RaceTests
{
    [Fact]
    public void Who_leaves_the_fair_or_dies_has_given_up_its_race_but_others_lead_through_many_cells()
    {
        using var run = new GameRun();
        run.Enter();
        bool Lasts(Action start, Action meanwhile)
        {
            run.Do(static () => Area.currentArea!.GoToCell("Fair", "Start"));
            run.Until(static () => MapCell.CurrentCell == "Fair" && Scenes.Find("race-start") != null, "the fair");
            run.Do(start);
            run.Frames(10);
            Assert.True(TimeTrialManager.IsRunning);
            run.Do(meanwhile);
            run.Frames(60);
            Assert.Equal(TimeTrialManager.IsRunning, Scenes.Find("TimeTrial/Visible") != null);
            return TimeTrialManager.IsRunning;
        }
        static void Race() => Scenes.Find("race-start")!.Get<ActionState>()!.StartActions();
        static void Leave() => Area.currentArea!.GoToCell("Lane", "Spawn");
        Assert.True(Lasts(static () => TimeTrialManager.StartTrial("far", 60, null), Leave));
        Assert.False(Lasts(Race, Leave));
        Assert.False(Lasts(Race, static () => Entity.mainPlayer!.Die(0)));
        Assert.Equal(0, TimeTrialManager.GetBestTime("sign"));
    }

    [Fact]
    public void What_a_cell_begins_by_itself_goes_on_until_the_player_leaves_it()
    {
        using var run = new GameRun();
        run.Enter();
        run.Do(static () =>
        {
            var start = new SceneObject("start", Area.currentArea!.Cells["Lane"].Transform);
            start.Add<ActionState>().interactionType = ActionStateInteractionTypes.AutoStart;
            start.Add<AS_StartTimeTrial>().endsOnLeave = true;
            var mix = start.Add<AS_MixerSnapshot>();
            (mix.snapshot, mix.fade) = ("Cave", 0);
        });
        foreach (string cell in (string[])["Lane", "Fair", "Lane", "Lane"])
        {
            run.Do(() => Area.currentArea!.GoToCell(cell, "Spawn"));
            run.Until(() => MapCell.CurrentCell == cell && InputManager.InputEnabled, cell);
            run.Frames(10);
            bool isMuffled = Mixer.Group("Ambient").Openness < 0.9f;
            Assert.Equal((cell, cell == "Lane", cell == "Lane"), (cell, TimeTrialManager.IsRunning, isMuffled));
        }
    }
}
