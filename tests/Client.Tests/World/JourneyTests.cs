using System.Numerics;
using Everglow.Client.Tests.Assets;
using Everglow.Core;
using Everglow.Engine.Input;
using Everglow.Social;
using Everglow.Ui;
using Everglow.World;

namespace Everglow.Client.Tests.World;

/// <summary>Where the player goes by windows, commands and questions.</summary>
public sealed class JourneyTests : OnBareServer
{
    const string Fights = """{"Cmd":"ChangeState","unm":"Rowan","State":2}""", Rests = """{"Cmd":"ChangeState","unm":"Rowan","State":1}""";

    [Fact]
    public void A_fight_is_left_on_foot_only()
    {
        game.Enter();
        Tell("""{"Cmd":"summonInvite","summonerName":"Marla","summonerID":8}""");
        game.Until(static () => UIConfirmation.IsAsking, "the summons");
        TellAndWait(Fights);
        int cells = server.Times("moveToCell");
        game.Do(static () => UIConfirmation.instance!.ClickYes());
        game.Do(static () => UISimpleMap.GoTo("mumblewood,Enter,Spawn"));
        game.Do(static () => UISimpleMap.GoTo("tallowby,Lane,Spawn"));
        game.Do(static () => Area.TravelTo("tallowby", "Lane", "Spawn"));
        game.Do(static () => UIChat.sendCommand("/house"));
        game.Frames(20);
        Assert.Equal((false, false, false, cells),
            (server.HasHeard("sa"), server.HasHeard("tfer"), server.HasHeard("house"), server.Times("moveToCell")));

        // Marla has not given up.
        Tell(Rests);
        game.Until(static () => UIConfirmation.IsAsking, "the summons");
        game.Do(static () => UIConfirmation.instance!.ClickYes());
        game.Until(() => server.HasHeard("sa"), "the journey");
        game.Do(static () => Area.TravelTo("Tallowby", "Lane", "Spawn"));
        game.Until(() => server.Times("moveToCell") > cells, "the lane");
    }

    [Fact]
    public void Who_travels_to_a_friend_is_asked_on_arrival_what_has_waited()
    {
        game.Enter();
        Tell("""{"Cmd":"summonInvite","summonerName":"Marla","summonerID":8}""");
        game.Until(static () => UIConfirmation.IsAsking, "the summons");
        TellAndWait("""{"Cmd":"requestFriend","unm":"Wren"}""");
        game.Do(static () => UIConfirmation.instance!.ClickYes());
        game.Until(() => server.HasHeard("sa"), "the journey");
        game.Frames(20);
        Tell(server.Square);
        game.Until(static () => UIManager.IsShown("Loader"), "the way");
        game.Until(static () => UIConfirmation.instance?.textMessage.Text.Contains("Wren") == true, "the other question");
        Assert.False(server.HasHeard("declineFriend"));
    }

    [Fact]
    public void Who_is_sent_on_and_on_can_go_back()
    {
        game.Enter();
        string home = server.Square;
        server.Answer("MoveOK", _ => [home]);
        Tell(home);
        static bool CanGoBack() => UILoader.Instance is { IsSeen: true, resetButton.IsActive: true };
        game.Until(CanGoBack, "the way back");
        int without = 0;
        for (int i = 0; i < 300; i++)
        {
            game.Frames(1);
            if (!CanGoBack()) without++;
        }
        Assert.InRange(without, 0, 30);
        server.Answer("MoveOK");
        game.Until(static () => !UIManager.IsShown("Loader"), "the square");
    }

    [Theory]
    [InlineData(1000, true)]
    [InlineData(2, false)]
    public void Whoever_is_thrown_to_and_fro_with_a_key_held_can_go_back_and_who_runs_there_is_left_alone(int width, bool isThrown)
    {
        game.Enter();
        game.Frames(100);
        game.Do(() =>
        {
            foreach (var (from, to) in new[] { ("Enter", "Fair"), ("Fair", "Enter") })
            {
                ArchiveRightsTests.Bring($"""
                    <Object active="false"><BoxCollider Size="{width} 1000" IsTrigger="true"/><MapGoToCell TargetCell="{to}" TargetSpawnPad="Spawn"/></Object>
                    """);
                var (exit, cell) = (Area.currentAreaGO!.Find("Thing")!, Area.currentArea!.Cells[from]);
                exit.Name = "Exit";
                exit.Transform.SetParent(cell.Transform);
                exit.Transform.WorldPosition = cell.GetSpawn("Spawn")!.WorldPosition + new Vector3(4, 0, 0);
                exit.IsActive = true;
            }
        });
        FakeDevices.Press("<Keyboard>/d");
        bool couldGoBack = false;
        for (int i = 0; i < 1000; i++)
        {
            game.Frames(1);
            couldGoBack |= UILoader.Instance is { IsSeen: true, resetButton.IsActive: true };
        }
        FakeDevices.Release("<Keyboard>/d");
        Assert.Equal(isThrown, couldGoBack);
        Assert.InRange(server.Times("moveToCell"), 8, 1000);
    }

    [Fact]
    public void After_a_start_that_did_not_get_into_a_map_the_next_one_leads_to_the_first_map()
    {
        ServerStore.SetText("Landing", "905 tallowby");
        server.Answer("tfer", _ => [server.Square.Replace("\"strMapName\":\"tallowby\"", "\"strMapName\":\"kessford\"")]);
        game.Enter();
        Assert.Equal("kessford", Assert.Single(server.Heard, static one => one.Cmd == "tfer").Words[1]);
        Assert.Contains(ChatLines.All, static line => line.Contains("did not get into Tallowby"));
        game.Until(static () => ServerStore.GetText("Landing") == "", "the player to be at home there");
    }

    [Fact]
    public void Who_only_ends_the_game_while_a_map_loads_or_shows_something_comes_back_to_it()
    {
        const string Way = "905 tallowby", Doubt = Way + " ?";
        game.Enter();
        game.Until(static () => ServerStore.GetText("Landing") == "", "the player to be at home there");
        game.Do(() => Area.setupMap(Area.areaData!));
        Assert.Equal(Way, ServerStore.GetText("Landing"));
        game.Do(static () => UIManager.ChangeState("Loader"));
        game.Frames(250);
        Assert.Equal("", AfterTheEnd());

        // A film or a talk; whoever ends the game there twice may have no other way out.
        Assert.Equal((Doubt, Doubt), HeldFor(200));
        Assert.Equal((Way, Way), HeldFor(200));

        // What the next start finds if the game is killed, and if he ends it.
        (string, string) HeldFor(int frames)
        {
            game.Do(() => Area.setupMap(Area.areaData!));
            game.Do(static () => Game.Instance!.Hold(Held.Keys));
            game.Until(static () => !UIManager.IsShown("Loader"), "the view of the town");
            game.Frames(frames);
            return (ServerStore.GetText("Landing"), AfterTheEnd());
        }
        string AfterTheEnd()
        {
            game.Do(Landing.Leave);
            return ServerStore.GetText("Landing");
        }
    }
}
