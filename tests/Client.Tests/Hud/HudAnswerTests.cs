using Everglow.Engine.Scene;
using Everglow.Entities;
using Everglow.Hud;
using Everglow.SignIn;
using Everglow.Social;
using Everglow.Ui;

namespace Everglow.Client.Tests.Hud;

/// <summary>What lies over the game, when the server says things late, twice or at a bad moment.</summary>
public sealed class HudAnswerTests : OnBareServer
{
    [Fact]
    public void Only_the_first_answer_takes_a_dead_player_home()
    {
        const string Revived = """{"Cmd":"playerRes","unm":"Rowan","HP":300,"MaxHP":300}""";
        game.Enter();
        int walks = server.Times("moveToCell");
        server.Send("""{"Cmd":"PlayerDeath","userID":5}""");
        game.Until(() => Scenes.First<UIRespawn>()?.respawnButton is { Object.IsActive: true }, "another try");
        game.Do(() => Scenes.First<UIRespawn>()!.respawnButton!.Click());
        game.Until(() => server.Times("resPlayerTimed") == 2, "the second request");
        server.Send(Revived);
        game.Until(() => server.Times("moveToCell") == walks + 1, "the way home");
        game.Until(() => Scenes.First<UIRespawn>() == null, "the light");
        game.Do(() => Entity.mainPlayer!.HP = 200);
        server.Send(Revived);
        game.Until(() => Entity.mainPlayer!.HP == 300, "the second answer");
        game.Frames(50);
        Assert.Equal(walks + 1, server.Times("moveToCell"));
    }

    /// <summary>For the server he may be there already.</summary>
    [Theory]
    [InlineData("/house", "house")]
    [InlineData("/goto wren", "GoToPlayer")]
    public void Whoever_visits_somebody_is_announced_again_when_no_answer_comes(string command, string request)
    {
        game.Enter();
        game.Do(() => UIChat.sendCommand(command));
        game.Until(() => server.Times(request) == 2, "the second request");
    }

    [Fact]
    public void A_question_from_somebody_else_waits_until_a_guest_has_finished_the_form()
    {
        game.Enter();
        game.Do(static () => UIManager.ChangeState("GuestUpgrade"));
        game.Until(() => Scenes.First<UIGuestUpgrade>() != null, "the form");
        TellAndWait("""{"Cmd":"requestFriend","unm":"wren"}""");
        Assert.Null(UIConfirmation.instance);
        game.Do(Scenes.First<UIGuestUpgrade>()!.CloseClick);
        game.Until(() => UIConfirmation.instance?.textMessage.Text.Contains("wren") == true, "the question");
        game.Do(UIConfirmation.instance!.ConfirmDefaultSelection);
        Assert.NotNull(UIConfirmation.instance);
    }

    [Fact]
    public void The_okay_below_one_message_never_does_what_another_one_was_for()
    {
        static string? Shown() => UIMessageBox.instance is { IsOpen: true } box ? box.TextMessage.Text : null;
        const string Promoted = "You have been promoted.";
        game.Enter();
        game.Do(UIMiniMenu.Instance!.OpenHouse);               // this okay leads to the houses for sale
        TellAndWait($$"""{"Cmd":"buyItem","Message":"{{Promoted}}"}""");
        Assert.Contains("house", Shown());
        // Somebody else takes the player away before he has read them.
        server.Send(server.Square);
        game.Until(() => Shown() == Promoted, "the next message");
        game.Do(UIMessageBox.instance!.ClickOkay);
        game.Until(() => Shown()?.Contains("house") == true, "the first message again");
        Assert.False(server.HasHeard("tfer"));
        game.Do(UIMessageBox.instance!.ClickOkay);
        game.Until(() => server.HasHeard("tfer"), "the way to the houses");
    }

    [Fact]
    public void A_guest_who_wants_to_chat_is_led_to_the_form()
    {
        server.Arrival = server.Arrival.Replace("\"Age\":30", "\"Age\":30,\"IsGuest\":true");
        game.Enter();
        game.Do(static () => UIChatActions.SendChatMessage("Hello", ""));
        Assert.Equal("Guest Restricted", UIConfirmation.instance!.textHeader.Text);
        game.Do(UIConfirmation.instance.ClickYes);
        game.Until(() => Scenes.First<UIGuestUpgrade>() != null, "the form");
    }

    /// <summary>One has not loaded yet, and of the other the server tells no values.</summary>
    [Fact]
    public void The_target_panel_shows_nothing_of_the_target_before()
    {
        game.Enter();
        Tell(BareServer.Guest(8, "Pim", 0, -10));
        var panel = Scenes.Find("TargetPanel")!.Get<UIPlayerPanel>()!;
        var head = panel.npcQuesthead!.Transform;
        game.Until(() => Entity.getPlayer(8)!.avt is { isLoading: false }, "Pim");
        game.Do(static () => Entity.mainPlayer!.setTarget(Entity.getPlayer(8)));
        game.Until(() => head.Children.Count > 1, "his head");
        Assert.Equal(("3", "300"), (panel.levelText.Text, panel.sliderHPText.Text));

        game.Trouble("archives=slow");
        Tell(BareServer.Guest(9, "Late", 2, -10).Replace("wayfarer", "dawnplate").Replace("\"ID\":20", "\"ID\":22")
            .Replace("\"intLevel\":3,", "").Replace("\"intHP\":300,\"intHPMax\":300,", ""));
        game.Do(static () => Entity.mainPlayer!.setTarget(Entity.getPlayer(9)));
        game.Frames(2);
        Assert.Equal(("Late", "0", "0", 0), (panel.nameText.Text, panel.levelText.Text, panel.sliderHPText.Text, head.Children.Count));
    }

    [Fact]
    public void Whoever_wears_armour_that_nobody_sees_can_be_inspected()
    {
        game.Enter();
        Tell(BareServer.Guest(8, "Pim", 0, -10));
        server.Answer("inspectPlayer",
            """{"Cmd":"inspectPlayer","items":[{"ID":1022,"Name":"Mail","ItemType":22,"EquipSpot":7,"CharItemID":9,"Quantity":1,"Equipped":true}]}""");
        game.Do(static () => UICharacterCanvas.InspectOtherPlayer(Entity.getPlayer(8)!));
        game.Until(static () => GameWindows.Find<UICharacterCanvas>()?.container_armor.text.Text == "Mail", "the sheet");
    }

    [Theory, InlineData(true), InlineData(false)]
    public void A_red_line_refuses_a_look_at_somebody_unless_the_answer_follows(bool follows)
    {
        game.Enter();
        Tell(BareServer.Guest(8, "Pim", 0, -10));
        server.Answer("inspectPlayer", """{"Cmd":"chatm","channel":"warning","msg":"Not now."}""",
            follows ? """{"Cmd":"inspectPlayer","items":[]}""" : """{"Cmd":"chatm","msg":"Really."}""");
        game.Do(static () => UICharacterCanvas.InspectOtherPlayer(Entity.getPlayer(8)!));
        game.Frames(400);
        Assert.Equal((follows, false), (GameWindows.Find<UICharacterCanvas>() != null,
            UINotify.messageText?.Text.Contains("not answered", StringComparison.Ordinal) == true));
    }

    [Fact]
    public void Who_may_not_be_looked_at_is_asked_about_once()
    {
        game.Enter();
        Tell(BareServer.Guest(8, "Pim", 0, -10), BareServer.Guest(9, "Late", 2, -10));
        server.Answer("inspectPlayer", static words => [words[0] == "9" ? """{"Cmd":"chatm","channel":"warning","msg":"Late is busy."}"""
            : """{"Cmd":"inspectPlayer","items":[]}"""]);
        foreach (int player in (int[])[8, 9])
        {
            game.Do(() => UICharacterCanvas.InspectOtherPlayer(Entity.getPlayer(player)!));
            game.Frames(100);
        }
        game.Do(static () => Player.Dressed.Raise(Entity.getPlayer(8)!));
        game.Frames(100);
        Assert.Equal("8 9 8", string.Join(' ', server.Heard.Where(static one => one.Cmd == "inspectPlayer").Select(static one => one.Words[0])));
    }

    [Fact]
    public void Without_a_class_the_rank_bar_is_empty()
    {
        game.Enter();
        Assert.Equal("", UIXPManager.Instance!.rankString.Text);
    }
}
