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
}
