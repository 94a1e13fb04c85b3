using System.Numerics;
using Everglow.Core;
using Everglow.Engine.Core;
using Everglow.Engine.Graphics;
using Everglow.Engine.Physics;
using Everglow.Engine.Resources;
using Everglow.Engine.Scene;
using Everglow.Ui;
using Timer = Everglow.Core.Timer;

namespace Everglow.Client.Tests.Core;

public sealed class UtilTests
{
    readonly Host host = new(HostOptions.Headless);

    [Theory]
    [InlineData("""{"Cmd":"movement","x":1}""", "movement")]
    [InlineData("""{"x":1, "Cmd" : "mv" }""", "mv")]
    [InlineData("""{"sMsg":"Cmd","a":"b:c","Cmd":"chatm"}""", "Cmd")]
    [InlineData("""{"Cmd","Cmd":"a:b"}""", "a")]
    [InlineData("", "")]
    public void A_value_is_extracted_from_a_json_text(string text, string wanted) =>
        Assert.Equal(wanted, Util.extractValueFromJsonString("Cmd", text));

    [Theory]
    [InlineData("look at https://x.y/z", true)]
    [InlineData("www.x", true)]
    [InlineData("EXAMPLE.com", true)]
    [InlineData("on 10.0.0.1 now", true)]
    [InlineData("wait...what", false)]
    [InlineData("3.5 gold", false)]
    [InlineData("I went home.Then slept", false)]
    [InlineData("thanks.bye", false)]
    [InlineData("lol.no", false)]
    [InlineData("see short.no/x1", true)]
    [InlineData("see short.no/+AbCd", true)]
    [InlineData("see short.no:443//@rowan", true)]
    [InlineData("is that a yes.no/ maybe", false)]
    [InlineData(" ", false)]
    [InlineData("lamps.gg", true)]
    [InlineData("Join my.Server.GG!", true)]
    [InlineData("сайт.рф", true)]
    [InlineData("lamps.me/rowan", true)]
    [InlineData("hello.my name is Rowan", false)]
    [InlineData("ok.so", false)]
    [InlineData("gg.Next round?", false)]
    [InlineData("Ok.Free me.Target the boss.Fire!", false)]
    [InlineData("version 2.io1 or .com", false)]
    public void Links_are_found(string text, bool isLink)
    {
        Library.MountGame();
        Assert.Equal(isLink, Util.IsURL(text));
    }

    [Theory]
    [InlineData("<b>No</b> <Font color='red'>entry</FONT>.<br/>", "No entry.")]
    [InlineData("below level < 10, above level > 10", "below level < 10, above level > 10")]
    [InlineData("/join <name>, /dye <color>, 1 <2> 3", "/join <name>, /dye <color>, 1 <2> 3")]
    [InlineData("<si<b>ze=90>no< size =\n90 > tag</ size> <<i>b> is left", "no tag  is left")]
    public void Only_tags_are_removed_from_a_text(string text, string rest) => Assert.Equal(rest, Util.RemoveHtmlTags(text));

    [Fact]
    public void Texts_and_numbers_are_parsed_and_formatted()
    {
        Assert.Equal("a/b/file/3/file.png", Util.InsertVersion("a/b/file.png", 3));
        Assert.Throws<ArgumentException>(() => Util.InsertVersion("file", 3));
        Assert.Equal(("", "x", " "),
            (Util.PickRandomIfStringHasCommas(",,,"), Util.PickRandomIfStringHasCommas(", x ,"), Util.PickRandomIfStringHasCommas(" ")));
        Assert.Equal((0, 0, -7), (Util.ParseInt("99999999999"), Util.ParseInt(null), Util.ParseInt("-7")));
        Assert.Equal("", Util.RandomString(0));
        var today = DateTime.Now;
        Assert.Equal((20, 19), (Util.GetAge(today.AddYears(-20)), Util.GetAge(today.AddYears(-20).AddDays(1))));
        Assert.Equal(new Vector2(3, 1), new Vector3(1, 2, 3).zx);
    }

    [Fact]
    public void Colour_codes_give_the_right_colours()
    {
        Assert.Equal(0xff7f00, Util.ColorToInt(new Color(1, 0.5f, 0)));
        Assert.Equal(0x123456, Util.ColorToInt(Util.IntToColor(0x123456)));
        Assert.Equal([0x2e2e2e, 0x349bf2, 0x8e36d9, 0xffc22e],
            new[] { 25, 30, 35, 100 }.Select(code => Util.ColorToInt(Util.JustGetTheRarityColor(code))));
        Assert.Equal([0xfecb38, 0xffffff], new[] { 61, 0 }.Select(level => Util.ColorToInt(Util.GetAccessLevelColor(level, false))));
    }

    [Fact]
    public void A_timer_calls_once_when_its_time_is_up()
    {
        var timer = new SceneObject("Timer").Add<Timer>();
        int calls = 0;
        timer.addTimerEvent(0.05f, () => calls++);
        timer.addTimerEvent(0, () => calls += 10);
        host.RunFrame(0.03f);
        host.RunFrame(0.01f);
        Assert.Equal(0, calls);
        host.RunFrame(0.02f);
        host.RunFrame(0.1f);
        Assert.Equal(1, calls);
    }

    [Fact]
    public void Sprites_change_sorting_layers_and_are_masked()
    {
        var map = new SceneObject("Map");
        var plain = new SceneObject("Plain", map.Transform).Add<SpriteRenderer>();
        var solid = new SceneObject("Solid", map.Transform).Add<SpriteRenderer>();
        solid.Object.Add<BoxCollider>();
        var hidden = new SceneObject("Hidden", plain.Transform) { IsActive = false }.Add<SpriteRenderer>();
        plain.SortingLayer = solid.SortingLayer = hidden.SortingLayer = "UI";
        Util.ReplaceSortingLayerName(map, "UI", "Default");
        Assert.Equal(("Default", "UI", "Default"), (plain.SortingLayer, solid.SortingLayer, hidden.SortingLayer));
        Util.MaskChildren(map.Transform);
        Assert.Equal((MaskMode.Inside, MaskMode.None), (plain.Mask, hidden.Mask));
        Util.MaskSprites(map);
        Assert.Equal(MaskMode.Inside, hidden.Mask);
    }

    [Fact]
    public void No_value_makes_a_text_endless()
    {
        Assert.Equal("Rowan and Rowan", Util.Fill("@a and @a", "@a", "Rowan"));
        string text = Util.Fill(string.Concat(Enumerable.Repeat("@a ", 600)), "@a", new('x', 900_000));
        Assert.InRange(text.Length, 15_000, 20_000);
        ChatLines.Add(new string('x', 900_000) + "<b>");
        Assert.InRange(ChatLines.All.Last().Length, 1000, 10_000);
        ChatLines.Clear();
    }
}
