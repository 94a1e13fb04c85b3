using Everglow.Engine.Input;
using Everglow.Engine.Scene;
using Everglow.Engine.Ui;
using Everglow.Entities;
using Everglow.Settings;
using Everglow.Social;
using Everglow.Story;
using Everglow.Ui;
using Everglow.World;

namespace Everglow.Client.Tests.Social;

/// <summary>Friends and guilds, when the server lists somebody twice or asks at a bad moment.</summary>
public sealed class CompanyAnswerTests : OnBareServer
{
    const string Wren = """{"Cmd":"requestFriend","unm":"Wren"}""",
        Order = """{"Cmd":"guildinvite","guildID":4,"owner":"Odo","gName":"The Order"}""";

    [Fact]
    public void One_friend_listed_twice_or_not_at_all_keeps_nobody_out()
    {
        server.Arrival = server.Arrival.Replace("\"playerInfo\":{", """
            "friends":[{"ID":8,"Name":"Wren"},{"ID":8,"Name":"Wren again"},null,{"ID":9,"Name":"Odo","Server":"Offline"}],
            "playerInfo":{"guild":{"ID":4,"Users":{"5":{"ID":5,"Rank":2},"8":{"ID":8,"userName":"Wren"},"9":null}},
            """, StringComparison.Ordinal);
        game.Expect("are empty and are left out");
        game.Enter();
        Assert.Equal(("Wren Odo", 2), (string.Join(' ', FriendsList.All.Select(static friend => friend.Name)), Guild.Mine!.Users.Count));
    }

    [Fact]
    public void A_question_of_the_players_own_declines_an_invitation_once()
    {
        game.Enter();
        server.Send(Wren);
        game.Until(() => UIConfirmation.instance != null, "the invitation");
        game.Do(() => UIConfirmation.Ask("Quit", "Really?", "Yes", null, "No"));
        game.Until(() => server.Times("declineFriend") > 0, "the refusal");
        game.Frames(50);
        Assert.Equal(("Quit", 1, true),
            (UIConfirmation.instance!.textHeader.Text, server.Times("declineFriend"), UIManager.IsShown("Confirm")));
    }

    [Theory, InlineData("", true), InlineData("""{"Cmd":"chatm","channel":"warning","msg":"That party is full."}""", false),
        InlineData("""{"Cmd":"pa","owner":"Odo","members":[{"name":"Odo"},{"name":"Rowan"}]}""", false)]
    public void Who_says_yes_to_a_party_is_told_when_no_answer_comes(string answer, bool isTold)
    {
        const string Party = """{"Cmd":"pi","leaderName":"Odo","ownerID":8}""";
        game.Enter();
        if (answer != "") server.Answer("pa", answer);
        for (int i = 1; i <= 2; i++)            // he is asked again at once
        {
            TellAndWait(Party);
            game.Do(static () => Scenes.First<UIPartyInvitePopup>()!.Accept());
            game.Until(() => server.Times("pa") == i, "his yes");
        }
        game.Frames(300);
        Assert.Equal(isTold, UINotify.messageText!.Text.Contains("another invitation", StringComparison.Ordinal));
    }

    [Fact]
    public void An_invitation_behind_a_window_takes_no_click_that_was_meant_for_the_window()
    {
        game.Enter();
        TellAndWait("""{"Cmd":"pi","leaderName":"Odo","ownerID":8}""");
        game.Frames(50);
        game.Do(static () => GameWindows.Open<UIMapManager>());
        game.Frames(10);
        game.Do(static () => GameWindows.CloseAll());
        game.Frames(2);
        FakeDevices.Move(((UiRect)Scenes.Find("PartyInvitePopup(Clone)/Panel/Buttons/Accept")!.Transform).AreaOnScreen().Center);
        Click();
        game.Frames(50);
        Assert.False(server.HasHeard("pa"));
        Click();
        game.Until(() => server.HasHeard("pa"), "the yes");

        void Click()
        {
            FakeDevices.Press("<Mouse>/leftButton");
            game.Frames(2);
            FakeDevices.Release("<Mouse>/leftButton");
            game.Frames(5);
        }
    }

    [Theory, InlineData(Wren, "addFriend"), InlineData(Order, "gia")]
    public void Who_says_yes_to_a_friend_or_a_guild_is_told_so_too(string invitation, string yes)
    {
        game.Enter();
        server.Send(invitation);
        game.Until(() => UIConfirmation.IsAsking, "the invitation");
        game.Frames(50);
        game.Do(static () => UIConfirmation.instance!.ClickYes());
        game.Until(() => server.Times(yes) == 1, "his yes");
        game.Until(static () => UINotify.messageText?.Text.Contains("another invitation", StringComparison.Ordinal) == true, "the news");
    }

    [Fact]
    public void An_invitation_waits_until_the_player_has_read_a_message()
    {
        game.Enter();
        game.Do(static () => UIMessageBox.Show("Map", "Not now."));
        TellAndWait(Wren);
        Assert.Equal((true, null), (UIMessageBox.instance?.IsOpen, UIConfirmation.instance));
        game.Do(static () => UIMessageBox.instance!.ClickOkay());
        game.Until(static () => UIConfirmation.instance != null, "the invitation");
    }

    [Fact]
    public void An_invitation_waits_for_the_end_of_a_fight_but_not_beyond_the_visit()
    {
        const string Fights = """{"Cmd":"ChangeState","unm":"Rowan","State":2}""";
        game.Enter();
        TellAndWait(Fights, Wren);
        Assert.Null(UIConfirmation.instance);
        Tell(Fights.Replace("2", "1", StringComparison.Ordinal));
        game.Until(static () => UIConfirmation.instance != null, "the invitation");
        game.Do(static () => UIConfirmation.instance!.ClickYes());
        TellAndWait(Fights, Order);
        game.Do(static () => Game.Instance!.Logout());
        game.Until(static () => GameRun.State == "Login", "the way out");
        game.Frames(50);
        Assert.Null(UIConfirmation.instance);
    }

    [Fact]
    public void A_question_keeps_the_keys_from_the_chat_and_an_invitation_waits_for_the_end_of_a_line()
    {
        game.Enter();
        var line = UIChat.Instance!.inputText;
        game.Do(line.Activate);
        FakeDevices.Type("Hello ");
        TellAndWait(Wren);
        Assert.Null(UIConfirmation.instance);
        game.Do(static () => UIConfirmation.Ask("Quit", "Really?", "Yes", null, "No"));
        FakeDevices.Type("behind");
        game.Frames(2);
        game.Do(static () => UIConfirmation.instance!.ClickNo());
        game.Frames(5);
        FakeDevices.Type("all");
        game.Frames(2);
        Assert.Equal(("Hello all", null), (line.Text, UIConfirmation.instance));
        game.Do(static () => UiEvents.Selected = null);
        game.Until(static () => UIConfirmation.instance != null, "the invitation");
    }

    [Fact]
    public void What_an_ignored_player_asks_is_declined_unseen()
    {
        game.Enter();
        game.Do(static () => SettingsManager.Ignore("thorne"));
        server.Send(Order.Replace("Odo", "Thorne", StringComparison.Ordinal),
            """{"Cmd":"requestFriend","unm":"Thorne"}""", """{"Cmd":"pi","leaderName":"Thorne","ownerID":8}""",
            """{"Cmd":"summonInvite","summonerName":"Thorne","summonerID":8}""");
        game.Until(() => server.Times("gid") + server.Times("declineFriend") + server.Times("pd") + server.Times("sd") == 4,
            "the refusals");
        Assert.Null(UIConfirmation.instance);
    }

    [Fact]
    public void Who_has_declined_three_times_is_asked_only_by_friends()
    {
        server.Arrival = server.Arrival.Replace("\"playerInfo\":{", "\"friends\":[{\"ID\":8,\"Name\":\"Wren\"}],\"playerInfo\":{",
            StringComparison.Ordinal);
        game.Enter();
        for (int i = 11; i <= 17; i++) server.Send($$"""{"Cmd":"pi","leaderName":"Thorne{{i}}","ownerID":{{i}}}""");
        game.Until(() => server.Times("pd") == 2, "those who find no place");
        for (int i = 1; i <= 5; i++) server.Send(Wren.Replace("Wren", $"Stranger{i}", StringComparison.Ordinal));
        for (int i = 1; i <= 3; i++)
        {
            game.Until(() => UIConfirmation.IsAsking, "a question");
            game.Do(static () => UIConfirmation.instance!.ClickNo());
        }
        game.Until(() => server.Times("declineFriend") + server.Times("pd") == 12, "the other refusals");
        server.Send(Wren.Replace("Wren", "Stranger6", StringComparison.Ordinal));
        for (int i = 1; i <= 2; i++)
        {
            server.Send(Order.Replace("Odo", "Wren", StringComparison.Ordinal));
            game.Until(() => UIConfirmation.IsAsking, "the friend's invitation");
            Assert.Equal("Join Guild", UIConfirmation.instance!.textHeader.Text);
            game.Do(static () => UIConfirmation.instance!.ClickNo());
        }
        Assert.Equal(6, server.Times("declineFriend"));
    }

    [Fact]
    public void A_guild_cannot_carry_a_message_that_the_chat_would_not_show()
    {
        game.Enter();
        foreach (string name in (string[])["visit lamps.gg", "visit la\u200Bmps.gg", "The shit"])
            server.Send(Order.Replace("The Order", name, StringComparison.Ordinal));
        game.Until(() => server.Times("gid") == 3, "the refusals");
        Assert.Null(UIConfirmation.instance);
    }

    [Fact]
    public void Who_is_asked_twice_while_the_map_loads_answers_one_after_the_other()
    {
        server.Answer("firstJoin", server.Square, Wren, Order);
        game.Enter();
        game.Until(() => UIConfirmation.instance != null, "the first question");
        game.Frames(50);
        Assert.Equal(("Request", 0), (UIConfirmation.instance!.textHeader.Text, server.Times("declineFriend")));
        game.Do(() => UIConfirmation.instance!.ClickYes());
        game.Until(() => UIConfirmation.instance is { } next && next.textHeader.Text == "Join Guild", "the second question");
        game.Until(() => server.Times("addFriend") == 1, "the first answer");
        Assert.Equal((0, 0), (server.Times("declineFriend"), server.Times("gid")));
    }
}
