using System.Text;
using Everglow.Engine.Core;
using Everglow.Engine.Platform;
using Everglow.Engine.Resources;
using Everglow.Engine.Scene;
using Everglow.Engine.Text;
using Everglow.Engine.Ui;
using SkiaSharp;

namespace Everglow.Engine.Tests;

/// <summary>Letters that the game's fonts lack, on a machine whose only font has four Arabic letters.</summary>
public sealed class SystemFontTests
{
    readonly Host host = new(HostOptions.Headless);
    readonly List<int> searched = [];

    public SystemFontTests()
    {
        Library.MountGame();
        SystemFonts.SearchWith(rune =>
        {
            lock (searched) searched.Add(rune);
            return [null, SKTypeface.FromStream(typeof(SystemFontTests).Assembly.GetManifestResourceStream("FourLetters")!)];
        });
    }

    static TextLabel Label(string text, float width = 1000)
    {
        var it = new SceneObject("Label");
        it.Add<UiRect>().SizeDelta = new(width, 300);
        var label = it.Add<TextLabel>();
        label.Text = text;
        return label;
    }

    void Wait(Func<bool> isDone)
    {
        for (int i = 0; i < 1000 && !isDone(); i++)
        {
            host.RunFrame(0.02f);
            Thread.Sleep(5);
        }
        Assert.True(isDone());
    }

    /// <summary>The letters of each line as one sees them, from left to right.</summary>
    static string Seen(TextLabel label) => string.Join('|', label.Layout.Lines.ToArray().Select(line =>
        string.Concat(label.Layout.Glyphs.Slice(line.FirstGlyph, line.GlyphCount).ToArray()
            .OrderBy(static glyph => glyph.Box.X).Select(glyph => label.Text[glyph.Source]))));

    [Fact]
    public void Letters_that_the_game_lacks_draw_nothing_until_the_font_of_the_system_is_there()
    {
        var label = Label("سلام");
        Assert.Equal(4, label.Layout.GlyphCount);
        Assert.All(label.Layout.Glyphs.ToArray(), static glyph => Assert.Equal(TextGlyph.Nothing, glyph.Id));
        float before = label.PreferredWidth;
        Wait(() => label.Layout.Glyphs[0].Font.IsOfSystem);
        // Two of them join in one sign, and all have another form than alone.
        Assert.Equal("مل" + "س", Seen(label));
        Assert.NotEqual(before, label.PreferredWidth);
        Assert.NotEqual(label.Layout.Glyphs[0].Id, Label("س").Layout.Glyphs[0].Id);
    }

    [Fact]
    public void Letters_that_no_font_has_are_boxes_and_are_looked_for_once()
    {
        var label = Label("中中\uE000\u0378 中");
        Wait(() => label.Layout.Glyphs[0].Id == Font.Box);
        Assert.Equal(Font.Box, Label("中").Layout.Glyphs[0].Id);
        host.RunFrame(0.02f);
        Assert.Equal(['中'], searched);

        SystemFonts.SearchWith(static _ => throw new DllNotFoundException("fonts"));
        Wait(() => label.Layout.Glyphs[0].Id == Font.Box);
    }

    [Theory]
    [InlineData("abc אבג", "abc גבא")]
    [InlineData("אבג abc", "abc גבא")]
    [InlineData("אבג 12.5, abc!", "!abc ,12.5 גבא")]
    [InlineData("(אב) ג", "ג )בא(")]
    [InlineData("one אב (גד)", "one )דג( בא")]
    [InlineData("one (אב) [גד two]", "one (בא) [דג two]")]
    [InlineData("one אב גד two", "one דג בא two")]
    [InlineData("<link=a>אב</link>: גד!", "בא: !דג")]
    [InlineData("a\u202Ebc\u2067d", "abcd")]
    [InlineData("אב\ncd", "בא|cd")]
    public void Parts_run_in_the_direction_of_their_script_and_turn_nothing_else(string text, string seen) =>
        Assert.Equal(seen, Seen(Label(text)));

    [Fact]
    public void Chinese_lines_end_between_letters_but_not_before_a_full_stop()
    {
        SystemFonts.SearchWith(null);
        float width = 3 * Label("中").PreferredWidth + 1;
        Assert.Equal("中中中|中中|中。|ab ", Seen(Label("中中中中中中。ab ", width)));
    }

    [Fact]
    public void No_text_of_another_player_can_flood_the_screen_or_the_game()
    {
        Assert.InRange(Label("e" + new string('\u0316', 40_000)).Layout.GlyphCount, 1, 5);
        var odd = new StringBuilder("\uDC00\uD800x\u0301\u200F");
        for (int rune = 0x300; rune < 0x30000; rune += 7)
            if (Rune.IsValid(rune)) odd.Append(new Rune(rune));
        double before = ProcessorTime.Now;
        Assert.True(Label(odd.ToString(), 300).Layout.GlyphCount > 10_000);
        Assert.InRange(ProcessorTime.Now - before, 0, 2);
    }

    [Fact]
    public void The_caret_follows_letters_from_right_to_left()
    {
        SystemFonts.SearchWith(null);
        var layout = Label("אבג de").Layout;
        for (int i = 0; i < 3; i++) Assert.True(layout.CaretAt(i).X > layout.CaretAt(i + 1).X);
        Assert.True(layout.CaretAt(4).X < layout.CaretAt(5).X);
        for (int i = 0; i < 6; i++)
        {
            var box = layout.Glyphs[i].Box;
            float near = layout.Glyphs[i].Begin < box.Center.X ? -0.25f : 0.25f;
            Assert.Equal(i, layout.CharacterAt(new(box.Center.X + near * box.Width, box.Center.Y)));
        }
    }
}
