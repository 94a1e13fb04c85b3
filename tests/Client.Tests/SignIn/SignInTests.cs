using System.Numerics;
using Everglow.Core;
using Everglow.Engine.Input;
using Everglow.Engine.Platform;
using Everglow.Engine.Scene;
using Everglow.Engine.Ui;
using Everglow.Options;
using Everglow.SignIn;
using Everglow.Start;
using Everglow.Ui;
using Everglow.World;

namespace Everglow.Client.Tests.SignIn;

/// <summary>From the login screen to the town, with every answer that the servers may give.</summary>
public sealed class SignInTests : IDisposable
{
    readonly GameRun game = new();

    public void Dispose() => game.Dispose();

    static string? Shown => UIMessageBox.instance is { IsOpen: true } box ? box.TextMessage.Text : null;

    static UILogin Screen => Scenes.First<UILogin>()!;

    void Press(string name = "Rowan", string password = "lantern")
    {
        game.Until(() => Scenes.First<UILogin>() != null, "the login");
        game.Do(() =>
        {
            (Screen.InputUserName.Text, Screen.InputPassword.Text) = (name, password);
            Screen.OnLoginPressed();
        });
    }

    void ExpectMessage(string text) => game.Until(() => Shown?.Contains(text) == true, $"'{text}'");

    void Change(string what, string members) => game.Trouble("change=" + Uri.EscapeDataString($$"""{"{{what}}":{{members}}}"""));

    [Theory]
    [InlineData("""{"account":{"chars":[null]}}""")]
    [InlineData("""{"account":{"unm":{"a":1}}}""")]
    [InlineData("""{"account":null}""")]
    [InlineData("""{"servers":[{"Port":123456789012345678901234567890}]}""")]
    [InlineData("""{"servers":"x"}""")]
    [InlineData("""{"bundles":{"Characters":7}}""")]
    public void An_invalid_answer_shows_an_error(string answer)
    {
        game.Expect("left out", "cannot be read");
        Change("signin", answer);
        Press();
        ExpectMessage("Error Parsing Login Data");
        Assert.Equal("Login", GameRun.State);
    }

    [Theory]
    [InlineData("""{"servers":[{},null,{"Name":5},{"Port":"x"}]}""")]
    [InlineData("""{"account":{"chars":[{"eqp":{"Armor":7,"Weapon":null},"customization":{"HairBundle":{"FileName":null}}}]}}""")]
    [InlineData("""{"account":{"chars":[{"intLevel":"word","showHelm":7.5,"stats":{"STR":{}},"customization":{"HairColor":[]}}]}}""")]
    [InlineData("""{"account":{"iGold":123456789012345678901234567890,"iUpgDays":[5]},"bundles":null}""")]
    public void A_partly_broken_answer_still_leads_into_the_game(string answer)
    {
        game.Expect("left out", "names no file");
        Change("signin", answer);
        Press();
        game.Until(() => GameRun.State == "CharSelect" && !UIManager.IsAnyShown, "the character");
        game.Do(() => Scenes.First<CharacterSelect>()!.GoPlay());
        game.Until(() => Scenes.Find("FootprintRing") != null, "the town");
    }

    [Fact]
    public void The_address_of_a_page_that_does_not_open_is_shown_without_secrets()
    {
        game.Until(() => Scenes.First<UILogin>() != null, "the login");
        game.Do(() => Desktop.NotOpened.Raise(new("https://me:lantern@example.org/Login/Forgot?name=Rowan&sToken=abc#key=d")));
        ExpectMessage("https://example.org/Login/Forgot?name=Rowan&sToken=...#key=...");
    }

    [Fact]
    public void A_server_that_does_not_encrypt_is_refused_when_the_player_wants_it()
    {
        game.Expect("no secure connection", "Could not connect");
        SecureLine.IsWanted = true;
        Press();
        game.Until(() => GameRun.State == "CharSelect" && !UIManager.IsAnyShown, "the character");
        game.Do(() => Scenes.First<CharacterSelect>()!.GoPlay());
        ExpectMessage("This server offers no secure connection.");
        SecureLine.IsWanted = false;
        Assert.False(Tellum.Instance!.HasSocket);
    }

    [Fact]
    public void An_account_without_a_character_can_still_go_back()
    {
        Change("signin", """{"account":{"chars":null,"iGold":7,"iCoins":8}}""");
        Press();
        game.Until(() => GameRun.State == "CharSelect" && !UIManager.IsAnyShown, "the screen");
        var screen = Scenes.First<CharacterSelect>()!;
        Assert.Equal(("Rowan", "7", "8", "-"), (screen.NameText.Text, screen.GoldText.Text, screen.CoinText.Text, screen.LevelCircleText.Text));
        Assert.False(screen.LoadingFlame!.IsActiveInScene);
    }

    [Fact]
    public void Each_failure_is_shown_and_no_password_is_logged()
    {
        game.Trouble("status=500");
        Press();
        ExpectMessage("500");
        Assert.DoesNotContain(game.TakeErrors(), line => line.Contains("lantern"));
        game.Trouble("off=1&refuse=Wrong");
        game.Frames(60);
        Press();
        // The first message is still open, and the next one waits behind it.
        game.Do(() => UIMessageBox.instance!.ClickOkay());
        ExpectMessage("Wrong");
        game.Do(() => UIMessageBox.instance!.ClickOkay());
        game.Frames(60);
        Assert.Null(Shown);
        // This request fails before it has listeners.
        game.Expect("not encrypted");
        foreach (var environment in Enum.GetValues<BuildEnvironment>()) Main.Hosts[environment] = "http://198.51.100.1/game/";
        Press();
        ExpectMessage("not encrypted");
    }

    [Theory, InlineData("Pippa"), InlineData("Rowan")]
    public void A_remembered_password_stays_until_another_one_is_accepted_whoever_played_last(string last)
    {
        game.Until(() => Scenes.First<UILogin>() != null, "the login");
        UILogin.Remember("Pippa", "only the game knows");
        ServerStore.KeepGuestKey("Pippa", "only the game knows");
        game.Do(static () => Screen.nameToggle.IsOn = true);
        game.Trouble("refuse=Wrong");
        Press("Pippa", "lantren");
        ExpectMessage("Wrong");
        game.Do(static () => UIMessageBox.instance!.ClickOkay());
        game.Do(static () => Screen.setText());
        Assert.Equal("only the game knows", Screen.InputPassword.Text);
        game.Trouble("off=1");
        game.Frames(60);
        ServerStore.SetText("login_user", last);
        Press("Pippa", "lantern");
        game.Until(() => GameRun.State == "CharSelect", "the character");
        Assert.Equal(("lantern", ""), (ServerStore.GetSecret("login_pass"), ServerStore.GuestKey("Pippa")));
        UILogin.Remember("", "");
    }

    [Fact]
    public void A_late_answer_to_an_earlier_press_changes_nothing()
    {
        game.Until(() => Scenes.First<UILogin>() != null, "the login");
        game.Trouble("delay=8000");
        WebCom? late = null;
        game.Do(() => late = Screen.actions.Login("Rowan", ""));
        for (int i = 0; i < 5; i++) game.Trouble("delay=8000");        // the server has the first request before it answers these
        game.Trouble("off=1");
        game.Do(() => Screen.actions.Login("Rowan", ""));
        game.Until(() => Scenes.First<CharacterSelect>() != null, "the character");
        game.Do(() => Scenes.First<CharacterSelect>()!.GoServerSelect());
        Assert.True(late!.IsRunning);
        game.Until(() => !late.IsRunning, "the late answer");
        Assert.Equal(("ServerSelect", null, null), (GameRun.State, Shown, late.Error));
    }

    [Fact]
    public void Who_presses_again_during_a_slow_sign_in_still_gets_in_with_the_first_answer()
    {
        game.Until(() => Scenes.First<UILogin>() != null, "the login");
        game.Trouble("delay=5000");
        Press();
        for (int seconds = 0; seconds < 4; seconds++)
        {
            game.Frames(51);
            Assert.Equal("One moment ...", Screen.enterText!.Text);
            game.Do(Screen.OnLoginPressed);
        }
        game.Trouble("off=1");
        game.Frames(60);
        game.Until(() => GameRun.State == "CharSelect", "the character");
    }

    [Fact]
    public void Without_a_known_required_version_nobody_can_sign_in_until_the_server_names_one()
    {
        game.Until(() => Scenes.First<UILogin>() != null, "the login");
        game.Trouble("version=none");
        game.Do(() => StateManager.ChangeState("ServerSelect"));
        game.Do(() => StateManager.ChangeState("Login"));
        ExpectMessage("out of date");
        game.Do(static () => UIMessageBox.instance!.ClickOkay());
        game.Trouble("off=1");
        game.Do(static () => Game.ReleaseName = "");
        Press();                                        // which asks again
        ExpectMessage("out of date");
        game.Until(static () => Game.ReleaseName != "", "the server's answer");
        Press();
        game.Until(() => GameRun.State == "CharSelect", "the character");
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void An_old_game_is_refused_however_quickly_it_signs_in(bool changesServer)
    {
        if (changesServer)
        {
            Press();
            game.Until(() => GameRun.State == "CharSelect" && !UIManager.IsAnyShown, "the character");
            game.Do(() => Scenes.First<CharacterSelect>()!.GoPlay());
            game.Until(() => Scenes.Find("FootprintRing") != null && !UIManager.IsShown("Loader"), "the town");
            game.Trouble("version=9.9.9&delay=300");
            game.Do(static () => Game.Instance!.ChangeServer());
        }
        else
        {
            game.Until(() => Scenes.First<UILogin>() != null, "the login");
            game.Trouble("version=9.9.9&delay=300");
            game.Do(() => StateManager.ChangeState("ServerSelect"));
            game.Do(() => StateManager.ChangeState("Login"));
            Press();
        }
        ExpectMessage("out of date");
        game.Frames(100);
        Assert.Equal("Login", GameRun.State);
        UILoginActions.JumpServer = false;
    }

    [Fact]
    public void A_server_that_hardly_answers_which_version_it_needs_keeps_nobody_waiting_for_long()
    {
        game.Until(() => Scenes.First<UILogin>() != null, "the login");
        game.Trouble("delay=60000");
        game.Do(() => StateManager.ChangeState("ServerSelect"));
        game.Do(() => StateManager.ChangeState("Login"));
        for (int i = 0; i < 5; i++) game.Trouble("delay=60000");        // the server has the question before it answers these
        game.Trouble("off=1");
        float began = game.Host.Clock.Unscaled;
        Press();
        game.Until(() => GameRun.State == "CharSelect", "the character");
        Assert.InRange(game.Host.Clock.Unscaled - began, 1, 20);
    }

    [Fact]
    public void After_a_lost_connection_the_fields_are_filled_as_they_were()
    {
        Press();
        game.Until(() => GameRun.State == "CharSelect" && !UIManager.IsAnyShown, "the character");
        game.Do(() => Scenes.First<CharacterSelect>()!.GoPlay());
        game.Until(() => Scenes.Find("FootprintRing") != null && !UIManager.IsShown("Loader"), "the town");
        game.Trouble("close=Rowan");
        ExpectMessage("Connection closed");
        Assert.Equal(("Rowan", "lantern", false), (Screen.InputUserName.Text, Screen.InputPassword.Text, Screen.nameToggle.IsOn));
    }

    [Fact]
    public void Windows_over_the_login_screen_get_the_keys()
    {
        game.Until(() => Scenes.First<UILogin>() != null, "the login");
        game.Trouble("refuse=Signed");
        game.Do(Screen.OpenMiniOptions);
        Tap("tab");
        Assert.False(Screen.InputUserName.IsEditing || Screen.InputPassword.IsEditing);
        Tap("enter");
        game.Frames(60);
        Assert.Null(Shown);
        game.Do(Scenes.First<UIOptionsManager>()!.CloseOptionsWindow);       // opened by Enter
        game.Do(() => Scenes.Find("OptionsMini(Clone)")!.Get<UIOptionsMini>()!.Close());
        Tap("enter");
        ExpectMessage("Signed");
    }

    [Fact]
    public void After_another_name_a_controller_leads_to_the_password()
    {
        UILogin.Remember("Rowan", "lantern");
        game.Until(() => Scenes.First<UILogin>() != null, "the login");
        game.Frames(5);
        game.Do(() => Screen.InputUserName.Text = "Marla");
        Tap("<Gamepad>/dpad/down");
        Assert.True(Screen.InputPassword.IsEditing);
    }

    [Theory]
    [InlineData("enter")]
    [InlineData("escape")]
    [InlineData("<Gamepad>/buttonSouth")]
    [InlineData("<Mouse>/leftButton")]
    [InlineData("finger")]
    public void After_a_message_the_field_behind_it_has_the_keys_again(string closes)
    {
        game.Enter();
        UILogin.Remember("", "");
        game.Do(static () => Game.HandleDisconnect("Time for tea.", false));
        ExpectMessage("Time for tea.");
        game.Frames(20);
        FakeDevices.Type("behind");
        game.Frames(2);
        if (closes == "finger")
        {
            FakeDevices.Touch(1, Middle(UIMessageBox.instance!.ButtonOkay), true);
            game.Frames(2);
            FakeDevices.Touch(1, Middle(UIMessageBox.instance!.ButtonOkay), false);
        }
        else
        {
            FakeDevices.Move(Middle(UIMessageBox.instance!.ButtonOkay));
            Tap(closes);
        }
        game.Frames(30);
        Assert.Equal((null, true), (Shown, Screen.InputUserName.IsEditing));
        FakeDevices.Type("Marla");
        Tap("tab");
        FakeDevices.Type("lantern");
        game.Frames(2);
        Assert.Equal(("Marla", "lantern"), (Screen.InputUserName.Text, Screen.InputPassword.Text));
    }

    [Theory]
    [InlineData("", "", "Marla")]
    [InlineData("Rowan", "", "Rowan")]
    [InlineData("Rowan", "lantern", "Marla")]
    [InlineData("Rowan", "lantern", "Marla", "Connection lost")]
    [InlineData("Rowan", "lantern", "Rowan", null, true)]
    public void Who_types_name_Tab_and_password_never_writes_the_password_readably(string name, string password, string seen,
        string? lost = null, bool hasPressed = false)
    {
        game.Until(() => Scenes.First<UILogin>() != null, "the login");
        UILogin.Remember(name, password);
        game.Do(static () => StateManager.ChangeState("ServerSelect"));
        Game.PendingDisconnectReason = lost;
        game.Do(static () => StateManager.ChangeState("Login"));
        game.Frames(5);
        if (lost != null)
        {
            ExpectMessage(lost);
            Tap("enter");
            game.Frames(5);
        }
        if (hasPressed) game.Do(static () => UiEvents.Selected = Screen.enterButton!.Object);
        FakeDevices.Type("Marla");
        game.Frames(1);
        Tap("tab");
        FakeDevices.Type("soup");
        game.Frames(2);
        UILogin.Remember("", "");
        Assert.Equal(seen, Screen.InputUserName.Text);
    }

    [Theory]
    [InlineData("", "Marla", "soup")]
    [InlineData("Rowan", "Rowan", "Marla")]
    public void After_a_message_letters_reach_a_field_although_a_button_was_pressed(string typed, string name, string password)
    {
        game.Until(() => Scenes.First<UILogin>() != null, "the login");
        game.Trouble("version=none");
        game.Do(static () => StateManager.ChangeState("ServerSelect"));
        game.Do(static () => StateManager.ChangeState("Login"));
        ExpectMessage("out of date");
        Tap("enter");
        game.Frames(5);
        game.Do(() =>
        {
            Screen.InputUserName.Text = typed;
            UiEvents.Selected = Screen.enterButton!.Object;
            Screen.CreatePressed();
        });
        ExpectMessage("out of date");
        Tap("enter");
        game.Frames(5);
        FakeDevices.Type("Marla");
        game.Frames(1);
        Tap("tab");
        FakeDevices.Type("soup");
        game.Frames(2);
        Assert.Equal((name, password), (Screen.InputUserName.Text, Screen.InputPassword.Text));
    }

    [Theory]
    [InlineData("enter", true)]
    [InlineData("<Gamepad>/buttonSouth", true)]
    [InlineData("escape", false)]
    public void Whoever_has_started_the_game_twice_is_told_and_answers_with_one_press(string press, bool quits)
    {
        game.Until(() => Scenes.First<UILogin>() is { } login && login.InputUserName.IsEditing, "the login");
        game.Do(static () => Launch.OfferToQuit("It is open already."));
        game.Until(static () => UIConfirmation.instance is { ShortcutsArmed: true }, "the question");
        Tap(press);
        game.Frames(2);
        Assert.Equal((quits, false), (game.Host.IsQuitting, UIConfirmation.IsAsking));
    }

    [Fact]
    public void What_follows_Tab_in_a_slow_frame_is_typed_into_the_next_field()
    {
        game.Until(() => Scenes.First<UILogin>() is { } login && login.InputUserName.IsEditing, "the login");
        game.Do(static () => Scenes.First<UILogin>()!.InputUserName.Text = "");
        FakeDevices.Type("Marla");
        FakeDevices.Press("tab");
        FakeDevices.Type("lantern");
        game.Frames(1);
        FakeDevices.Release("tab");
        game.Frames(2);
        Assert.Equal(("Marla", "lantern"), (Screen.InputUserName.Text, Screen.InputPassword.Text));
    }

    static Vector2 Middle(Control it) => ((UiRect)it.Transform).AreaOnScreen().Center;

    void Tap(string key)
    {
        FakeDevices.Press(key);
        game.Frames(1);
        FakeDevices.Release(key);
        game.Frames(1);
    }
}
