using Everglow.Core;
using Everglow.Engine.Scene;
using Everglow.Entities;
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
}
