using Everglow.Client.Tests.Assets;
using Everglow.Core;
using Everglow.Engine.Input;
using Everglow.Engine.Physics;
using Everglow.Engine.Platform;
using Everglow.Engine.Scene;
using Everglow.Entities;
using Everglow.Hud;
using Everglow.Input;
using Everglow.Scripts;
using Everglow.Story;
using Everglow.Ui;
using Everglow.World;

namespace Everglow.Client.Tests.Scripts;

public sealed class PortalTests
{
    const int Film = 1;

    [Theory, InlineData(true), InlineData(false)]
    public void A_portal_that_asks_while_the_map_loads_takes_its_question_back_when_the_player_walks_away(bool hasAsked)
    {
        using var run = new GameRun();
        run.Enter();
        var portal = new SceneObject("portal", Area.currentArea!.CurrentCell!.Transform).Add<AS_JoinMap>();
        var body = Entity.mainPlayer!.eGO!.Get<Collider>()!;
        run.Do(() =>
        {
            UIManager.ChangeState("Loader");
            portal.StartAction();
        });
        run.Frames(5);
        Assert.Null(UIConfirmation.instance);
        if (hasAsked)
        {
            run.Do(UIManager.Exit);
            run.Until(static () => UIConfirmation.IsAsking, "the question");
        }
        run.Do(() => ((ITrigger)portal).Exit(body));
        if (!hasAsked) run.Do(UIManager.Exit);
        run.Frames(60);
        Assert.Null(UIConfirmation.instance);
    }

    [Fact]
    public void A_map_neither_asks_again_at_once_nor_in_place_of_the_players_own_question()
    {
        using var run = new GameRun();
        run.Enter();
        var portal = new SceneObject("portal", Area.currentArea!.CurrentCell!.Transform).Add<AS_JoinMap>();
        string? Asked()
        {
            run.Do(portal.StartAction);
            run.Frames(20);
            return UIConfirmation.instance?.textHeader.Text;
        }
        Assert.Equal("Change Map", Asked());
        run.Do(static () => UIConfirmation.instance!.ClickNo());
        Assert.Null(Asked());
        run.Do(static () => UIConfirmation.Ask("Log Out", "Are you sure?", "Yes", null, "No"));
        run.Frames(200);
        Assert.Equal("Log Out", Asked());
        run.Do(static () => UIConfirmation.instance!.ClickNo());
        run.Frames(5);
        Assert.True(UIConfirmation.IsAsking, "a no to something else keeps nobody waiting");
    }

    [Theory]
    [InlineData("Automatic", "TransferToMap", "wickworks")]
    [InlineData("OnStandOn", "TransferToMap", "wickworks")]
    [InlineData("OnStandOn", "OpenApop", "201")]
    [InlineData("OnStandOn", "ShowQuests", "1,2")]
    [InlineData("OnStandOn", "OpenShop", "2744")]
    public void A_machine_that_works_by_itself_lets_the_player_do_something_in_between_and_does_not_follow_him(string type, string action,
        string value)
    {
        static bool IsShown() => UIConfirmation.IsAsking || GameInput.Instance!.AnyWindowOpen();
        using var run = new GameRun();
        run.Enter();
        run.Do(() =>
        {
            ArchiveRightsTests.Bring($"""
                <Object active="false">
                  <BoxCollider Size="1000 1000" IsTrigger="true"/>
                  <MapMachine InteractType="{type}"><Respawn minTime="0.1" maxTime="0.1"/><Actions><MapMachineAction ActionType="{action}" Value="{value}"/></Actions></MapMachine>
                  <Object name="NotReady"/><Object name="Ready"/><Object name="Using"><TransitionalState/></Object><Object name="Used"/>
                </Object>
                """);
            var machine = Area.currentAreaGO!.Find("Thing")!;
            machine.Transform.SetParent(Area.currentArea!.CurrentCell!.Transform);
            machine.IsActive = true;
        });
        void Decline()
        {
            run.Until(IsShown, "what the machine shows");
            run.Frames(50);
            run.Do(static () =>
            {
                UIConfirmation.instance?.ClickNo();
                GameWindows.CloseAll();
            });
            run.Frames(20);
            Assert.False(IsShown());
        }
        Decline();
        run.Do(UIMiniMenu.Instance!.OpenYourHero);
        run.Frames(200);
        Assert.NotNull(GameWindows.Find<UICharacterCanvas>());
        Assert.False(UIConfirmation.IsAsking);
        run.Do(static () => UIConfirmation.Ask("Log Out", "Are you sure?", "Yes", null, "No"));
        run.Frames(200);
        Assert.Equal("Log Out", UIConfirmation.instance?.textHeader.Text);

        Decline();
        run.Do(static () => Area.currentArea!.GoToCell("Fair", "Spawn"));
        run.Until(static () => MapCell.CurrentCell == "Fair", "the fairground");
        run.Frames(200);
        Assert.False(IsShown());
    }

    [Theory, InlineData("AutoStart", false), InlineData("OnWalkEnter", true)]
    public void Who_runs_in_a_fight_is_asked_only_by_what_he_has_run_to(string type, bool isAsked)
    {
        using var run = new GameRun();
        run.Enter();
        run.Do(static () => Entity.mainPlayer!.changeState(Entity.State.Combat));
        FakeDevices.Press("<Keyboard>/a");
        run.Frames(5);
        run.Do(() => ArchiveRightsTests.Bring(
            $"""<Object><BoxCollider Size="1000 1000" IsTrigger="true"/><ActionState interactionType="{type}"/><AS_JoinMap/></Object>"""));
        run.Frames(20);
        FakeDevices.Release("<Keyboard>/a");
        Assert.Equal(isAsked, UIConfirmation.IsAsking);
    }

    [Fact]
    public void Whoever_presses_a_sign_again_is_asked_at_once_but_only_once()
    {
        using var run = new GameRun();
        run.Enter();
        run.Do(static () => ArchiveRightsTests.Bring("""<Object><ActionState interactionType="OnClick"/><AS_JoinMap/><AS_JoinMap/></Object>"""));
        for (int times = 0; times < 2; times++)
        {
            run.Do(static () =>
            {
                using (PlayerPress.Handle()) Scenes.Find("Thing")!.Get<ActionState>()!.OnWorldPress(default);
            });
            Assert.True(UIConfirmation.IsAsking);
            run.Do(static () => UIConfirmation.instance!.ClickNo());
            run.Frames(20);
            Assert.False(UIConfirmation.IsAsking);
        }
    }

    [Fact]
    public void A_portal_travels_after_its_film_but_not_when_either_is_gone_or_the_player_elsewhere()
    {
        using var run = new GameRun();
        run.Enter();
        var sent = new List<string>();
        Tellum.RawRequestSent.Add(sent.Add);
        try
        {
            var portal = new SceneObject("portal").Add<AS_JoinMap>();
            int Journeys(Action meanwhile, string? cell = null)
            {
                run.Do(() =>
                {
                    portal = new SceneObject("portal").Add<AS_JoinMap>();
                    (portal.AskFirst, portal.mapName, portal.OptionalCutsceneID) = (false, "mumblewood", Film);
                    portal.StartAction();
                    portal.StartAction();
                });
                run.Until(static () => CutscenePlayer.Instance is { Page: > 0 }, "the film");
                run.Do(meanwhile);
                if (cell != null) run.Until(() => MapCell.CurrentCell == cell, "the cell");
                run.Frames(20);
                run.Do(static () => CutscenePlayer.Instance?.EndPressed());
                run.Frames(20);
                return sent.RemoveAll(static request => request.Contains("\"tfer\"", StringComparison.Ordinal));
            }
            Assert.Equal(0, Journeys(() => portal.Object.DestroyNow()));
            Assert.Equal(0, Journeys(static () => Area.currentArea!.GoToCell("Lane", "Spawn"), "Lane"));
            Assert.Equal(1, Journeys(static () => { }));
            run.Until(static () => Area.currentArea is { mapName: "mumblewood", CurrentCell: not null }, "the wood");
            Assert.Equal(0, Journeys(static () => Entity.mainPlayer!.Die(0)));
        }
        finally { Tellum.RawRequestSent.Remove(sent.Add); }
    }
}
