using System.Text.RegularExpressions;
using Everglow.Core;
using Everglow.Entities;
using Everglow.Input;
using Everglow.Settings;
using Everglow.Social;
using Everglow.Ui;

namespace Everglow.Client.Tests.Social;

/// <summary>How the chat shows lines of other players.</summary>
public sealed class ChatHearingTests : IDisposable
{
    const string Wren = "<b><color=#FFFFFF><link=\"wren\">Wren</link>:</color> </b>";

    readonly ChatRoom room = new();

    public void Dispose() => room.Dispose();

    [Theory]
    [InlineData("zone", "wren", "hi", Wren + "<color=#9CCAFD>hi</color>")]
    [InlineData("zone", "rowan", "hi", "<b><color=#FFFFFF>Rowan:</color> </b><color=#9CCAFD>hi</color>")]
    [InlineData("Party", "wren", "hi",
        "<b><color=#00CCFF>[Party] </color><color=#FFFFFF><link=\"wren\">Wren</link>:</color> </b><color=#00CCFF>hi</color>")]
    [InlineData("server", "x", "two\nlines for wren", "<color=#00FFFF>two\nlines for Wren</color>")]
    [InlineData("nowhere", "wren", "hi", "<b><color=#FFFFFF>Wren:</color> </b><color=#9CCAFD>hi</color>")]
    [InlineData("zone", "wren", "&amp;lt;b&amp;gt;<size=99>", Wren + "<color=#9CCAFD><\u200Bb\u200B><\u200Bsize=99\u200B></color>")]
    [InlineData("zone", "wren", @"c:\games", Wren + "<color=#9CCAFD></color>")]
    [InlineData("zone", "wren", @"end\", Wren + "<color=#9CCAFD></color>")]
    [InlineData("zone", "rene\u0301", "Ele\u0302\u0323ve a\u0336b",
        "<b><color=#FFFFFF><link=\"ren\u00E9\">Ren\u00E9</link>:</color> </b><color=#9CCAFD>El\u1EC7ve ab</color>")]
    [InlineData("zone", "wren", "a\u202Eb\u200Fc\u0007d\ne⠿f", Wren + "<color=#9CCAFD>abcdef</color>")]
    [InlineData("zone", "wren", "ที่ ก\u0E49\u0E49\u0E49\u0E49\u0E49\u0E49",
        Wren + "<color=#9CCAFD>ที่ ก\u0E49\u0E49\u0E49\u0E49</color>")]
    [InlineData("zone", "wren", "👍🏽!", Wren + "<color=#9CCAFD>👍!</color>")]
    [InlineData("zone", "<size=99>\"x\n", "hi",
        "<b><color=#FFFFFF><link=\"size=99x\"><\u200BSize=99\u200B>\"X</link>:</color> </b><color=#9CCAFD>hi</color>")]
    public void Lines_have_their_channels_colour_and_cannot_contain_tags(string channel, string from, string text, string shown)
    {
        _ = new Player(new() { uid = 8, Name = "wren" });
        room.Hear(text, from, channel);
        Assert.Equal(shown, ChatLines.All.Last());
    }

    [Theory]
    [InlineData("write to me@lamp.example", false, 0)]
    [InlineData("write to me@lamp.example", true, 1)]
    [InlineData(" ", false, 0)]
    [InlineData("", false, 1)]
    public void Spam_and_invisible_texts_are_not_shown(string text, bool isStaff, int lines)
    {
        ChatLines.Clear();
        room.Hear(text, "wren", isStaff: isStaff);
        Assert.Equal(lines, ChatLines.Kept.Count);
    }

    [Theory]
    [InlineData("f,u,c,k", "f,u,c,*")]
    [InlineData("write to lamps dot,com,please", "write to lamps dot,please")]
    [InlineData("the boss,hits,hard")]
    [InlineData("let me pass,words fail me")]
    [InlineData("that sword was free,gold is not everything")]
    [InlineData("Yahoo!,Come here")]
    [InlineData("sh,it is asleep")]
    [InlineData("n1,gg")]
    public void What_is_spread_over_several_lines_is_read_together(string lines, string? shown = null)
    {
        ChatLines.Clear();
        foreach (string line in lines.Split(',')) room.Hear(line, "wren");
        Assert.Equal(shown ?? lines, string.Join(',', ChatLines.All.Select(static line =>
            Regex.Replace(line, "^.*<color=#9CCAFD>|</color>$", "") is [var one] && !char.IsLetter(one) ? "*"
                : Regex.Replace(line, "^.*<color=#9CCAFD>|</color>$", ""))));
    }

    [Fact]
    public void Whispers_show_the_other_players_name_and_warn_once_about_account_theft()
    {
        ChatLines.Clear();
        room.Hear("your login?", "wren", "whisper", "Rowan");
        room.Hear("the password", "wren", "whisper", "Rowan");
        room.Hear("no", "rowan", "whisper", "old oak");
        const string Pink = "<color=#FF00FF>";
        Assert.Equal([$"<b>{Pink}From <link=\"wren\">Wren</link>:</color></b>{Pink} your login?</color>",
            "<color=#FF0000>Wren is NOT a moderator. Do not give account information to other players.</color>",
            $"<b>{Pink}To <link=\"old oak\">Old Oak</link>:</color></b>{Pink} no</color>"], ChatLines.All);
        Assert.Equal("old oak", UIChatActions.previousWhisper);
    }

    [Fact]
    public void Lines_of_ignored_players_are_hidden_but_others_can_mention_them()
    {
        SettingsManager.Ignore("Wren");
        ChatLines.Clear();
        room.Hear("hi", "wren");
        room.Hear("hi", "wren", "whisper", "rowan");
        room.Hear("wren has left.", "", "server");
        Assert.Single(ChatLines.All);
    }

    [Theory]
    [InlineData("zone", "wren", false)]
    [InlineData("warning", "", true)]
    public void Only_the_game_can_report_a_map_that_does_not_exist(string channel, string from, bool isFree)
    {
        InputManager.DisableInput();
        room.Hear("Map: moon does not exist", from, channel);
        Assert.Equal(isFree, InputManager.InputEnabled);
        InputManager.EnableInput();
    }

    [Fact]
    public void The_servers_commands_are_added_until_the_player_leaves()
    {
        ChatCommandCatalog.AddServerCommands([null, new() { name = "W" },
            new() { name = "tfer", cat = "Travel", aliases = ["help", "tf"], prms = [null!, new() { name = "mapname", type = "Integer" }] },
            new() { name = "dbmapgen", prms = [new() { name = "sub", quote = true, src = "14", type = "odd" }] }]);
        var commands = ChatCommandCatalog.Commands;
        Assert.Equal(("whisper", "help", "tfer"), (commands["W"].Name, commands["help"].Name, commands["TF"].Name));
        Assert.Equal((ParamSource.KnownMap, ParamType.Integer), (commands["tfer"].Params.Single().Source, commands["tfer"].Params[0].Type));
        Assert.Equal((ParamSource.None, ParamType.Text, false),
            (commands["dbmapgen"].Params[0].Source, commands["dbmapgen"].Params[0].Type, commands["dbmapgen"].Params[0].SupportsQuoting));
        Visit.End();
        Assert.Equal(59, commands.Count);
        Assert.InRange(ChatCommandCatalog.CategoryRank("Travel"), 6, 99);
        Assert.True(ChatCommandCatalog.CategoryRank("Other") < ChatCommandCatalog.CategoryRank("Emotes"));
    }

    [Theory]
    [InlineData("a \"b c\"  d", 3, "a|b c|d")]
    [InlineData("x y z", 2, "x|y z")]
    [InlineData("\"open end", 2, "open end")]
    [InlineData("", 2, "")]
    public void Parameters_are_separated_by_spaces_outside_of_quotes(string text, int count, string values) =>
        Assert.Equal(values, string.Join('|', UIChatActions.TokenizeParamValues(text, count)));
}
