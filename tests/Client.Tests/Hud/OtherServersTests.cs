using Everglow.Engine.Scene;
using Everglow.Entities;
using Everglow.Hud;
using Everglow.SignIn;
using Everglow.Ui;

namespace Everglow.Client.Tests.Hud;

/// <summary>The player's view with servers that say things at other times than the practice server.</summary>
public sealed class OtherServersTests : IDisposable
{
    readonly GameRun game = new();
    readonly BareServer server;

    public OtherServersTests() => server = new(game);

    public void Dispose()
    {
        game.Dispose();
        server.Dispose();
    }

    int Heard(string cmd) => server.Heard.Count(one => one.Cmd == cmd);

    [Fact]
    public void Only_the_first_answer_takes_a_dead_player_home()
    {
        const string Revived = """{"Cmd":"playerRes","unm":"Rowan","HP":300,"MaxHP":300}""";
        game.Enter();
        int walks = Heard("moveToCell");
        server.Send("""{"Cmd":"PlayerDeath","userID":5}""");
        game.Until(() => Scenes.First<UIRespawn>()?.respawnButton is { Object.IsActive: true }, "another try");
        game.Do(() => Scenes.First<UIRespawn>()!.respawnButton!.Click());
        game.Until(() => Heard("resPlayerTimed") == 2, "the second request");
        server.Send(Revived);
        game.Until(() => Heard("moveToCell") == walks + 1, "the way home");
        game.Until(() => Scenes.First<UIRespawn>() == null, "the light");
        game.Do(() => Entity.mainPlayer!.HP = 200);
        server.Send(Revived);
        game.Until(() => Entity.mainPlayer!.HP == 300, "the second answer");
        game.Frames(50);
        Assert.Equal(walks + 1, Heard("moveToCell"));
    }

    [Fact]
    public void A_question_from_somebody_else_waits_until_a_guest_has_finished_the_form()
    {
        server.Arrival = server.Arrival.Replace("\"Age\":30", "\"Age\":30,\"IsGuest\":true");
        game.Enter();
        game.Until(() => UIConfirmation.instance != null, "the warning");
        game.Do(UIConfirmation.instance!.ClickYes);
        game.Until(() => Scenes.First<UIGuestUpgrade>() != null, "the form");
        server.Send("""{"Cmd":"requestFriend","unm":"wren"}""", """{"Cmd":"chatm","msg":"asked","channel":"server"}""");
        game.Until(() => ChatLines.All.Any(static line => line.Contains("asked")), "the request");
        game.Frames(5);
        Assert.Null(UIConfirmation.instance);
        game.Do(Scenes.First<UIGuestUpgrade>()!.CloseClick);
        game.Until(() => UIConfirmation.instance?.textMessage.Text.Contains("wren") == true, "the question");
    }

    [Fact]
    public void Without_a_class_the_rank_bar_is_empty()
    {
        game.Enter();
        Assert.Equal("", UIXPManager.Instance!.rankString.Text);
    }
}
