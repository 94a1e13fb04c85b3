using Everglow.Core;
using Everglow.Engine.Input;
using Everglow.Engine.Resources;
using Everglow.Engine.Scene;
using Everglow.Engine.Ui;
using Everglow.Entities;
using Everglow.Settings;
using Everglow.Social;
using Everglow.Ui;

namespace Everglow.Client.Tests.Social;

/// <summary>The line that the player writes, and where it goes.</summary>
public sealed class ChatLineTests : IDisposable
{
    readonly ChatRoom room = new(100);

    public void Dispose() => room.Dispose();

    static void JoinParty(params string[] names) =>
        new ResponsePartyData
        {
            owner = "rowan",
            members = [.. names.Append("rowan").Select(name => new PartyMemberData { name = name })],
        }.Execute();

    [Fact]
    public void Enter_and_the_slash_open_the_line_wherever_the_player_is()
    {
        Entity.mainPlayer!.currentState = Entity.State.Dead;
        room.Key("leftShift");
        FakeDevices.Press("leftShift");
        room.Key("enter");
        Assert.False(room.Field.IsEditing);
        FakeDevices.Release("leftShift");
        room.Key("enter");
        room.Type("boo");
        room.Key("escape");
        Assert.Equal((false, "boo", null), (room.Field.IsEditing, room.Field.Text, UiEvents.Selected));
        room.Key("enter");
        room.Key("enter");
        Assert.Equal("message [boo,zone]", room.Told());
        Assert.False(room.Field.IsEditing);
        room.Type("/");
        Assert.Equal((true, "/"), (room.Field.IsEditing, room.Field.Text));
    }

    [Fact]
    public void The_line_does_not_open_while_another_control_needs_Enter()
    {
        UiEvents.Selected = new("Field");
        room.Key("enter");
        Assert.False(room.Field.IsEditing);
        // What was clicked with the mouse stays selected.
        var tick = new SceneObject("Tick");
        tick.Add<Toggle>();
        UiEvents.Selected = tick;
        room.Key("enter");
        Assert.True(room.Field.IsEditing);
    }

    [Fact]
    public void The_party_channel_stays_selected()
    {
        JoinParty("wren");
        Assert.Equal("server: You have entered Party Chat. Type /s or /say to leave.; message [hi there ,party]",
            room.Say("/Party hi there"));
        Assert.Equal("Party: ", room.Prompt);
        Assert.Equal("emotea [Em_Dance]", room.Say("/dance"));
        Assert.Equal("message [again ,party]", room.Say("again"));
        room.Key("enter");
        room.Key("backspace");
        Assert.Equal("server: You have entered Area chat. Use /p (party), /g (guild) or /w (whisper) to alternate between chats.",
            room.Told());
        Assert.Equal("message [all,zone]", room.Say("all"));

        room.Say("/p");
        new ResponsePartyClose().Execute();
        room.Frames();
        Assert.Equal("server: You left Party Chat.", room.Told());
        Assert.Equal("", room.Prompt);
    }

    [Theory]
    [InlineData("/p see you at the mill", "You are not in a party.")]
    [InlineData("/party see you at the mill", "You are not in a party.")]
    [InlineData("/g see you at the mill", "You are not in a guild.")]
    [InlineData("/r see you at the mill", "You have nobody to reply to.")]
    public void A_line_for_a_channel_that_is_not_there_goes_to_nobody_else(string line, string reason)
    {
        Assert.Equal("warning: " + reason, room.Say(line));
        Assert.Equal((line, true), (room.Field.Text, room.Field.IsEditing));
        room.Hear("psst", "wren", "whisper", "rowan");
        JoinParty("wren");
        Entity.myPlayerData.Info!.guild = new();
        room.Told();
        room.Key("enter");
        bool isReply = line.StartsWith("/r ", StringComparison.Ordinal);
        Assert.Equal(!isReply, room.Told().Contains("message [see you at the mill", StringComparison.Ordinal));
        Assert.Equal(isReply ? "To Wren: " : line[1] == 'p' ? "Party: " : "Guild: ", room.Prompt);
    }

    [Fact]
    public void A_line_for_a_party_that_ends_meanwhile_goes_to_nobody_else()
    {
        JoinParty("wren");
        room.Say("/p");
        room.Key("enter");
        room.Type("just between us");
        new ResponsePartyClose().Execute();
        room.Frames();
        room.Told();
        room.Key("enter");
        Assert.Equal(("warning: You are not in a party.", "just between us", "Party: "), (room.Told(), room.Field.Text, room.Prompt));
        JoinParty("a stranger");
        room.Frames();
        room.Key("enter");
        Assert.Equal("server: You have entered Party Chat. Type /s or /say to leave.", room.Told());
        room.Key("enter");
        Assert.Equal("message [just between us ,party]", room.Told());
        room.Key("enter");
        room.Type("secret");
        new ResponsePartyClose().Execute();
        room.Type("/");
        UIChat.CompleteWhisperTarget("marla");
        room.Frames();
        Assert.Equal(("To Marla: ", ""), (room.Prompt, room.Field.Text));
        room.Key("upArrow");
        room.Told();
        room.Key("enter");
        Assert.Equal(("", "secret/", "Party: "),
            (room.Told().Replace("warning: You are not in a party.", ""), room.Field.Text, room.Prompt));
    }

    [Fact]
    public void Without_its_party_an_empty_line_is_for_the_area_again()
    {
        JoinParty("wren");
        room.Say("/p");
        room.Key("enter");
        new ResponsePartyClose().Execute();
        room.Frames();
        room.Told();
        Assert.Equal(("", "message [anybody here,zone]"), (room.Prompt, room.Say("anybody here")));
    }

    [Fact]
    public void The_arrow_keys_walk_through_sent_lines_and_keep_one_that_is_changed()
    {
        room.Say("hello");
        room.Say("/dance");
        room.Key("enter");
        string Press(string key)
        {
            room.Key(key);
            return room.Field.Text;
        }
        Assert.Equal(["/dance", "hello"], [Press("upArrow"), Press("upArrow")]);
        room.Type(" there");
        Assert.Equal(["/dance", "hello there"], [Press("upArrow"), Press("downArrow")]);
        // Only a change brings back the suggestions, and they take the keys.
        Press("upArrow");
        room.Key("backspace");
        Assert.Equal("/danc", Press("upArrow"));
    }

    [Theory]
    [InlineData("/dan", "/dance ", "", "emotea [Em_Dance]")]
    [InlineData("/goto", "/goto ", "/goto ", "warning: Missing player.  Usage: /goto player")]
    public void The_button_sends_a_line_as_Enter_does(string typed, string completed, string left, string told)
    {
        room.Key("enter");
        room.Type(typed);
        var send = UIChat.Instance!.sendButton!;
        send.Click();
        room.Frames();
        Assert.Equal((completed, ""), (room.Field.Text, room.Told()));
        send.Click();
        room.Frames();
        Assert.Equal((left, told), (room.Field.Text, room.Told()));
    }

    [Theory]
    [InlineData("look at example.com", "You are not allowed to send URLs in chat!")]
    [InlineData("/p look", "You are not in a party.")]
    public void A_refused_line_can_be_changed_or_written_over(string line, string reason)
    {
        Assert.Equal("warning: " + reason, room.Say(line));
        Assert.Equal((line, true), (room.Field.Text, room.Field.IsEditing));
        room.Key("escape");                     // leaves it for a while
        Assert.Equal("message [look,zone]", room.Say("look"));
    }

    [Fact]
    public void A_loading_screen_does_not_stop_the_player_from_typing()
    {
        var isInGame = UILoader.IsInGame;
        UILoader.IsInGame = static () => true;
        room.Key("enter");
        room.Type("half a ");
        var loader = Library.Load<Template>("UI/UILoader")!.Instantiate(UIChat.Instance!.Transform.Parent!);
        room.Frames(3);
        room.Type("line");
        Assert.Equal(("half a line", true), (room.Field.Text, room.Field.IsEditing));
        loader.DestroyNow();
        UILoader.IsInGame = isInGame;
    }

    [Fact]
    public void The_guild_has_a_channel_too()
    {
        Assert.Equal("warning: You are not in a guild.", room.Say("/g"));
        Entity.myPlayerData.Info!.guild = new();
        Assert.EndsWith("message [hi ,guild]", room.Say("/g hi"));
        Assert.Equal("", room.Say("/s"));
        Assert.Equal("message [hi,zone]", room.Say("hi"));
    }

    [Fact]
    public void After_a_whisper_to_nobody_the_next_line_is_for_everybody()
    {
        void Refuse(string? nobody)
        {
            new ResponseChat("marlla cannot hear you.", "", "warning") { Cmd = "chatm", tName = nobody }.Execute();
            room.Frames();
            room.Told();
        }

        room.Say("/w marlla psst");
        Refuse(null);                           // somebody who is only away
        Assert.Equal("message [it is me,whisper,marlla]", room.Say("it is me"));
        room.Key("enter");
        Refuse("marlla");
        room.Type("I love you");                // the line was open already
        room.Key("enter");
        Assert.StartsWith("message [I love you,whisper,marlla]", room.Told());
        Assert.Equal(("message [hello,zone]", ""), (room.Say("hello"), room.Prompt));
    }

    [Fact]
    public void Whispers_find_their_player()
    {
        _ = new Player(new() { uid = 8, Name = "old oak" });
        Assert.Equal("warning: You have nobody to reply to.", room.Say("/r"));
        Assert.Equal("warning: You can't whisper yourself.", room.Say("/w Rowan"));
        room.Key("escape");             // closes the suggestions
        room.Key("escape");
        Assert.Equal("", room.Prompt);
        Assert.Equal("server: You are now whispering Old Oak. Type /s or /say to leave.; message [hello you,whisper,Old Oak]",
            room.Say("/w Old Oak hello you"));
        Assert.Equal("To Old Oak: ", room.Prompt);
        Assert.Equal("message [and more,whisper,Old Oak]", room.Say("and more"));
        Assert.EndsWith("message [hi,whisper,far away]", room.Say("/whisper \"far away\" hi"));
        Assert.EndsWith("message [are you there,whisper,marla]", room.Say("/w marla are you there"));
        Assert.EndsWith("Type /s or /say to leave.", room.Say("/w stranger"));
        Assert.Equal("message [hi,whisper,stranger]", room.Say("hi"));

        room.Hear("psst", "wren", "whisper", "rowan");
        room.Told();
        Assert.Equal("server: You are now whispering Wren. Type /s or /say to leave.; message [what,whisper,wren]", room.Say("/r what"));
        Visit.End();
        Assert.Equal("", UIChatActions.previousWhisper);
    }

    [Fact]
    public void Messages_sent_by_the_game_keep_the_line_that_is_being_written()
    {
        JoinParty("wren");
        room.Say("/p hi");
        room.Key("enter");
        room.Type("half a li");
        room.Told();
        UIChat.sendCommand("/jump");
        UIChat.sendCommand("/s Good day!");
        UIChat.sendCommand("/p Look there!");
        Assert.Equal("emotea [Em_Jump]; message [Good day!,zone]; message [Look there! ,party]", room.Told());
        Assert.Equal(("Party: ", "half a li", true), (room.Prompt, room.Field.Text, room.Field.IsEditing));
        room.Type("ne");
        room.Key("enter");
        Assert.Equal("message [half a line ,party]", room.Told());
        room.Key("enter");
        room.Key("upArrow");
        Assert.Equal("half a line", room.Field.Text);
    }

    [Fact]
    public void Guests_and_children_are_told_why_they_may_not_talk()
    {
        var info = Entity.myPlayerData.Info!;
        info.Age = 12;
        const string TooYoung = "warning: Chat is disabled for players under the age of 13.";
        Assert.Equal(TooYoung, room.Say("hi"));
        Assert.Equal(TooYoung, room.Say("/w wren"));
        room.Key("escape");
        room.Key("escape");
        Assert.Equal("emotea [Em_Dance]", room.Say("/dance"));
        (info.Age, info.IsGuest) = (30, true);
        Assert.Equal("warning: Guest Accounts are unable to use Chat features.  Please create an account to continue.", room.Say("hi"));
        UIChat.sendCommand("/jump");
        UIChat.sendCommand("/roll 6");
        Assert.Equal("emotea [Em_Jump]; cmd [roll,6]", room.Told());
        UIChat.sendCommand("/s hi");
        Assert.StartsWith("warning: Guest Accounts", room.Told());
    }

    [Fact]
    public void Names_are_suggested_as_long_as_one_is_asked_for()
    {
        var panel = UIChat.Instance!.suggestions!.suggestionPanel;
        room.Key("enter");
        room.Type("/w ");
        Assert.True(panel.IsActive);
        room.Key("backspace");
        Assert.Equal(("", false), (room.Prompt, panel.IsActive));
    }

    [Fact]
    public void Some_accounts_may_only_type_commands()
    {
        ResponseLogin.MainLogin = new() { CannedChat = true };
        room.Key("enter");
        Assert.NotNull(GameWindows.Find<QuickReplyMenu>());
        Assert.False(room.Field.IsEditing);
        GameWindows.Close<QuickReplyMenu>();
        room.Type("/");
        room.Type("dance");
        room.Key("enter");
        Assert.Equal("emotea [Em_Dance]", room.Told());
        Assert.False(room.Field.IsUsable);
    }

    [Theory]
    [InlineData("//say where do you live")]
    [InlineData("/s hello")]
    [InlineData("/w wren come to my house")]
    [InlineData("/w \"wren\" come to my house")]
    [InlineData("/r hello")]
    [InlineData("//p hello")]
    [InlineData("/gc Call me")]
    [InlineData("/yell hello")]
    [InlineData("/time for tea")]
    public void Accounts_for_phrases_send_no_words_of_their_own(string line)
    {
        ChatCommandCatalog.AddServerCommands([new() { name = "yell", prms = [new() { name = "text", var = true }] },
            new() { name = "time" }]);
        ResponseLogin.MainLogin = new() { CannedChat = true };
        room.Hear("hi", "wren", "whisper", "rowan");
        room.Told();
        room.Type("/");
        room.Type(line[1..]);
        UIChat.Instance!.SendingChat();
        room.Frames();
        room.Key("enter");
        room.Key("enter");
        UIChat.sendCommand(line);
        Assert.DoesNotContain("[", room.Told());
    }

    [Fact]
    public void Accounts_for_phrases_send_them_on_every_channel()
    {
        ResponseLogin.MainLogin = new() { CannedChat = true };
        Entity.myPlayerData.Info!.guild = new();
        JoinParty("wren");
        string Choose(string line)
        {
            GameWindows.Close<QuickReplyMenu>();
            if (line != "")
            {
                room.Type("/");
                room.Type(line[1..]);
                room.Key("enter");
            }
            room.Told();
            UIChat.Instance!.QuickReplySend("Well met!");
            return room.Told();
        }
        Assert.Equal("message [Well met!,zone]", Choose(""));
        Assert.Equal("message [Well met! ,party]", Choose("/p"));
        Assert.Equal("message [Well met! ,guild]", Choose("/g"));
        Assert.Equal("message [Well met!,whisper,old oak]", Choose("/w \"old oak\""));
        Assert.NotNull(GameWindows.Find<QuickReplyMenu>());
        Assert.Equal("message [Well met!,zone]", Choose("/s"));
        UIChat.CompleteWhisperTarget("wren");
        Assert.NotNull(GameWindows.Find<QuickReplyMenu>());
        Assert.Equal("message [Well met!,whisper,wren]", Choose(""));
    }

    [Theory]
    [InlineData("/dpass a[b]c")]
    [InlineData("/DPASS a[b]c")]
    [InlineData("/dp a[b]c")]
    public void A_secret_is_sent_unchanged_and_stored_nowhere(string line)
    {
        ChatCommandCatalog.ClearServerCommands();
        ChatCommandCatalog.AddServerCommands([new() { name = "dpass", aliases = ["dp"], prms = [new() { name = "word" }] }]);
        room.Say("hello");
        room.Secret = "a[b]c";
        room.Key("enter");
        room.Type(line);
        room.Key("upArrow");
        room.Key("downArrow");
        Assert.Equal("", room.Field.Text);
        Assert.Equal("server: DPass Set", room.Say(line));
        Assert.Equal("a[b]c", ServerStore.GetSecret("DPassword"));
        room.Key("enter");
        room.Key("upArrow");
        Assert.Equal("hello", room.Field.Text);
        Assert.DoesNotContain(ChatLines.All, shown => shown.Contains("a[b]c"));
        Assert.Equal("", room.Told());
    }

    [Fact]
    public void A_full_line_ends_with_a_whole_character()
    {
        room.Key("enter");
        room.Type(new string('a', UIChatActions.maxChatCharacters - 3));
        room.Type("👩‍🚀");
        room.Type("👍🏽");
        Assert.Equal('a', room.Field.Text[^1]);
        room.Type("👍");
        Assert.EndsWith("a👍", room.Field.Text);
    }

    [Fact]
    public void The_newest_hundred_lines_are_kept_and_the_log_starts_at_its_end()
    {
        for (int i = 0; i < 120; i++) room.Hear($"line {i}", "wren");
        Assert.Equal(ChatLines.maxMessages, ChatLines.Kept.Count);
        var chat = UIChat.Instance!;
        Assert.InRange(chat.scrollRect.Position.Y, 0, 0.001f);
        chat.scrollRect.Position = new(0, 0.5f);
        room.Frames();
        var read = (UiRect)chat.scrollRect.Content!.Children[50];
        float HeightOfRead() => chat.scrollRect.Viewport!.ToLocal(read.ToWorld(read.Area.Min)).Y;
        float height = HeightOfRead();
        for (int i = 0; i < 120; i++) room.Hear($"one more {i}", "wren");
        Assert.Equal(height, HeightOfRead(), 0.5f);
        Assert.True(chat.newer.IsActive);
        chat.GetOverHereNOW();
        room.Hear("the last", "wren");
        Assert.False(chat.newer.IsActive);
        Assert.InRange(chat.scrollRect.Position.Y, 0, 0.001f);
        SettingsManager.ShowChatTimestamps.Set(true, true, true, true);
        room.Frames();
        Assert.Matches(@"\[\d\d:\d\d (AM|PM)\]", chat.scrollRect.Content!.Children[^1].Object.Get<Everglow.Engine.Text.TextLabel>()!.Text);
    }
}
