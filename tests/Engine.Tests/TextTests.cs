/*
 * Checks how text is parsed, broken into lines and measured, without drawing a picture. A test
 * makes a label with Label and reads its Layout, whose glyphs each carry in Source the index of
 * their character in the label's Text. Shown and Runs use that index to turn a layout back into a
 * short string, the first split by lines and the second by style, so that expectations can be
 * written as plain text. The remaining tests look at fonts, the order of names, positions, sizes,
 * and the time and memory that a layout costs.
 */
using System.Text;
using Everglow.Engine.Core;
using Everglow.Engine.Platform;
using Everglow.Engine.Resources;
using Everglow.Engine.Scene;
using Everglow.Engine.Text;
using Everglow.Engine.Ui;

namespace Everglow.Engine.Tests;

public sealed class TextTests
{
    readonly Host host = new(HostOptions.Headless);

    public TextTests() => Library.MountGame();

    /// <summary>
    /// The box is centred on the origin, so its left edge is at -width / 2, which the tests of
    /// positions count on. A width of 1000 keeps short texts on one line.
    /// </summary>
    static TextLabel Label(string text, float width = 1000, float height = 300, float size = 20)
    {
        var it = new SceneObject("Label");
        var rect = it.Add<UiRect>();
        rect.SizeDelta = new(width, height);
        var label = it.Add<TextLabel>();
        (label.Text, label.Size) = (text, size);
        return label;
    }

    /// <summary>The visible text, line by line.</summary>
    static string Shown(TextLabel label)
    {
        var all = new StringBuilder();
        var glyphs = label.Layout.Glyphs;
        foreach (var line in label.Layout.Lines)
        {
            // Lines without glyphs still get their separator, which is why "one\ntwo\n" ends in a
            // bar. An empty first line would leave no trace.
            if (all.Length > 0) all.Append('|');
            // An ellipsis that the layout has put in stands for no character of its own in the
            // text, so it is recognised by its glyph id instead of its Source.
            for (int i = line.FirstGlyph; i < line.FirstGlyph + line.GlyphCount; i++)
                all.Append(glyphs[i].Id == Font.Default.Get('…').Id ? '…' : label.Text[glyphs[i].Source]);
        }
        return all.ToString();
    }

    [Fact]
    public void Missing_characters_come_from_the_fallback_fonts()
    {
        var text = Library.Load<Font>("Fonts/Text")!;
        Assert.True(text.Has(new('Ж')) && text.Has(new('Ω')));
        // Has asks the font itself and HasAny its fallbacks too, so the emoji is missing in the
        // first and found by the second. The next character is in none of them and gets a fixed
        // advance of 0.6.
        Assert.True(!text.Has(new(0x1F600)) && text.HasAny(new(0x1F600)));
        Assert.False(text.HasAny(new(0x13000)));
        Assert.Equal(0.6f, text.Advance(new(0x13000)));
        Assert.InRange(text.Advance(new('m')), 0.7f, 0.95f);
        // The combining accent joins its letter, so three characters make two glyphs.
        Assert.Equal(2, Label("e\u0301a").Layout.Glyphs.Length);
        // The zero-width space has no width but separates the pair, so the difference that is left
        // is the kerning of A and V.
        Assert.True(Label("AV").Measure().X < Label("A\u200BV").Measure().X);
    }

    [Fact]
    public void Names_are_in_the_order_that_people_expect()
    {
        string[] names =
        [
            "apple", "Apple pie", "Apples", "elan", "\u00C9lan", "\u00E9lan", "e\u0301lan vital", "Elder", "iron ring", "\u00D6l", "Olga",
            "Zinc ring", "\u0416\u0443\u043A", "\u732B"
        ];
        // Order is stable, so two names that the comparer held to be equal would stay in reversed
        // order and fail. Accents and case must therefore decide ties, but only after the letters:
        // "élan" stands before "Elder".
        Assert.Equal(names, names.Reverse().Order(NameComparer.Default));
    }

    /// <summary>Stretches of characters with the same style, as "text{differences from the default style}".</summary>
    static string Runs(TextLabel label)
    {
        var all = new StringBuilder();
        string last = "";
        // NaN means that no glyph has been seen yet. The first line is read only once there is a
        // glyph, so an empty label needs no line.
        float foot = float.NaN;
        foreach (ref readonly var glyph in label.Layout.Glyphs)
        {
            if (float.IsNaN(foot)) foot = label.Layout.Lines[0].Baseline;
            var look = new StringBuilder();
            // The range [6..] cuts off "Fonts/".
            if (glyph.Font.Name != "Fonts/Text") look.Append(glyph.Font.Name[6..]).Append(' ');
            if (glyph.Look != GlyphLook.Plain) look.Append(glyph.Look).Append(' ');
            if (glyph.IsStruck) look.Append("struck ");
            // Must stay the same as the default size in Label, or each run would name its size.
            if (glyph.Size != 20) look.Append($"{glyph.Size:0.#} ");
            if (glyph.Color != Color.White) look.Append(glyph.Color).Append(' ');
            // Glyphs of later lines lie away from the first baseline anyway, so a raised position
            // is reported for single lines only.
            if (label.Layout.LineCount == 1 && MathF.Abs(glyph.Origin.Y - foot) > 0.01f) look.Append($"up {glyph.Origin.Y - foot:0.#} ");
            if (glyph.Link >= 0) look.Append('@').Append(label.Layout.Links[glyph.Link]);
            string now = look.ToString().TrimEnd();
            // A style is written behind its run, when the next glyph differs. For "a<b>b</b>c" the
            // b closes the plain run with a bar, and the c adds "{TextSemiBold}" and a bar for the
            // b. The last run is closed after the loop.
            if (all.Length > 0 && now != last) all.Append(last == "" ? "|" : $"{{{last}}}|");
            last = now;
            all.Append(label.Text[glyph.Source]);
        }
        return all.Append(last == "" ? "" : $"{{{last}}}").ToString();
    }

    /// <summary>
    /// Known tags vanish even if they close nothing or name no colour, while unknown or unfinished
    /// ones stay as text. Tags may overlap without nesting. Sizes start from 20: 50% is 10 and 2em
    /// is 40. A zero-width space inside a tag shows no glyph, but keeps it from being read as a
    /// tag.
    /// </summary>
    [Theory]
    [InlineData("a<b>b</b>c", "a|b{TextSemiBold}|c")]
    [InlineData("<i>a<b>b</i>c</b>", "a{TextItalic}|b{TextSemiBold Slanted}|c{TextSemiBold}")]
    [InlineData("<s>ab</s>c", "ab{struck}|c")]
    [InlineData("<color=#f00>a<color=\"#00FF0080\">b</color>c</color>d", "a{#FF0000FF}|b{#00FF0080}|c{#FF0000FF}|d")]
    [InlineData("<COLOR = Yellow >a</ color >b", "a{#FFEB04FF}|b")]
    [InlineData("<alpha=#00>a</alpha>b", "a{#FFFFFF00}|b")]
    [InlineData("<size=24>a</size ><size=50%>b</size><size=2em>c", "a{24}|b{10}|c{40}")]
    [InlineData("a<voffset=0.5em>b</voffset>c", "a|b{up 10}|c")]
    [InlineData("<link=\"Ann\">a</link>b", "a{@Ann}|b")]
    [InlineData("<noparse><b>a</b></ noparse><b>b", "<b>a</b>|b{TextSemiBold}")]
    [InlineData("</b></size>a</color>", "a")]
    [InlineData("<color=nothing>a</color>b", "ab")]
    [InlineData("<u>a</u> <3 <b=1> < b", "<u>a</u> <3 <b=1> < b")]
    [InlineData("<\u200Bb>a<size=", "<b>a<size=")]
    [InlineData("a\u200B\u200Db\uFE0F", "ab")]
    [InlineData("<b", "<b")]
    public void Tags_format_the_text_between_them_and_invalid_ones_do_no_harm(string text, string expected) =>
        Assert.Equal(expected, Runs(Label(text)));

    /// <summary>
    /// The second case never closes its tags, so open styles pile up; the last has no tags, just
    /// 1.5 million characters. Work that grows with the square of the length would not end within
    /// the limit.
    /// </summary>
    [Theory]
    [InlineData("<b>", "</b>")]
    [InlineData("<i>", "<b>")]
    [InlineData("<color=#f00>", "</color>")]
    [InlineData("word ", "")]
    public void Extremely_long_texts_are_parsed_quickly_and_cut_off(string opening, string closing)
    {
        string text = "start" + string.Concat(Enumerable.Repeat(opening, 300_000)) + "x"
            + string.Concat(Enumerable.Repeat(closing, 300_000));
        // Read after the text is built and before the label exists, so that parsing and layout are
        // counted but not the making of the string.
        double before = ProcessorTime.Now;
        var label = Label(text);
        Assert.InRange(label.Layout.GlyphCount, 5, 50_000);
        Assert.InRange(ProcessorTime.Now - before, 0, 2);
    }

    [Fact]
    public void Jumps_and_indents_move_what_follows()
    {
        // The left edge is at -500, so adding 500 gives the distance from it. A percentage refers
        // to the width: 25% of 1000 is 250.
        float At(string text, int letter) => Label(text).Layout.Glyphs[letter].Box.X + 500;
        Assert.Equal(100, At("a<pos=100>b", 1), 2);
        Assert.Equal(250, At("a<pos=25%>b", 1), 2);
        Assert.Equal(At("ab", 1) + 4, At("a<space=4>b", 1), 1);
        Assert.Equal(0, At("<indent=1em><line-indent=-1em>a", 0), 2);
        var list = Label("<indent=1em><line-indent=-1em>one two three</indent></line-indent>\nx", 70);
        Assert.Equal("one |two |three\n|x".Replace("\n", ""), Shown(list));
        // With a width of 70 the left edge is at -35. Wrapped lines are indented by 1em, to -15,
        // and the x after the closed tags is back at the edge.
        Assert.Equal([-35, -15, -15, -35],
            list.Layout.Lines.ToArray().Select(line => MathF.Round(list.Layout.Glyphs[line.FirstGlyph].Box.X)));
    }

    /// <summary>
    /// A wrapped line keeps its trailing space, but an ellipsis replaces the space before it and
    /// appears only if something was cut. A limit of 0 lines means none. A word that is wider than
    /// the box is broken inside, and without wrapping each line is shortened by itself.
    /// </summary>
    [Theory]
    [InlineData("one two three four", 95, true, Overflow.Show, 0, "one two |three four")]
    [InlineData("one\ntwo\n", 80, true, Overflow.Show, 0, "one|two|")]
    [InlineData("well-known road", 75, true, Overflow.Show, 0, "well-|known |road")]
    [InlineData("abcdefghijklmnop", 60, true, Overflow.Show, 0, "abcde|fghijkl|mnop")]
    [InlineData("one two three four", 95, false, Overflow.Show, 0, "one two three four")]
    [InlineData("one two three four", 95, false, Overflow.Ellipsis, 0, "one two…")]
    [InlineData("one two three four", 95, false, Overflow.Cut, 0, "one two t")]
    [InlineData("one two three four", 95, true, Overflow.Ellipsis, 1, "one two…")]
    [InlineData("one two three four", 95, true, Overflow.Show, 1, "one two ")]
    [InlineData("one two", 80, true, Overflow.Ellipsis, 1, "one two")]
    [InlineData("one two three four\nfive", 95, false, Overflow.Ellipsis, 0, "one two…|five")]
    [InlineData("one two three four\n", 95, false, Overflow.Ellipsis, 0, "one two…|")]
    public void Lines_break_between_words_and_are_cut_off_as_set(string text, float width, bool wrap, Overflow overflow, int lines,
        string expected)
    {
        var label = Label(text, width);
        (label.Wrap, label.Overflow, label.MaxLines) = (wrap, overflow, lines);
        Assert.Equal(expected, Shown(label));
    }

    [Fact]
    public void A_label_finds_the_line_of_a_source_character_and_the_character_under_a_point()
    {
        var label = Label("<color=red>one</color>\n<b>two</b> three", 70);
        label.Align = Align.TopLeft;
        var layout = label.Layout;
        // These indexes count the tags: 21 ends "</color>", 23 begins "<b>", 29 begins "</b>" and
        // 34 is the t of "three". Characters without a glyph also have to belong to a line.
        Assert.Equal([0, 0, 1, 1, 2], new[] { 0, 21, 23, 29, 34 }.Select(layout.LineOf));
        for (int i = 0; i < layout.GlyphCount; i++)
        {
            var box = layout.Glyphs[i].Box;
            // One unit inside the left edge, so that the point clearly belongs to this glyph and
            // not to the one before it.
            Assert.Equal(layout.Glyphs[i].Source, layout.CharacterAt(new(box.X + 1, box.Center.Y)));
            Assert.Equal(box.X, layout.CaretAt(layout.Glyphs[i].Source).X);
        }
        Assert.Equal(layout.Lines[0].Baseline - layout.Lines[1].Baseline, Font.Default.LineHeight * 20, 2);
    }

    [Fact]
    public void Unchanged_texts_are_not_laid_out_again()
    {
        var label = Label("one <color=red>two</color> three");
        label.UpdateNow();
        // A mark written straight into the finished layout. A new layout would overwrite it, so
        // finding it after the loop proves that there was none.
        label.Layout.Glyphs[0].Color = Color.Black;
        long before = GC.GetAllocatedBytesForCurrentThread();
        for (int i = 0; i < 1000; i++)
        {
            label.Text = "one <color=red>two</color> three";
            label.UpdateNow();
        }
        Assert.Equal(0, GC.GetAllocatedBytesForCurrentThread() - before);
        Assert.Equal(Color.Black, label.Layout.Glyphs[0].Color);
        label.Color = Color.Parse("blue");
        // Glyph 4 is the t of "two", as spaces count. It keeps the red of its tag, while the first
        // letter follows the label's new colour.
        Assert.Equal(("#0000FFFF", "#FF0000FF"), (label.Layout.Glyphs[0].Color.ToString(), label.Layout.Glyphs[4].Color.ToString()));
    }

    [Fact]
    public void Auto_size_takes_the_largest_half_unit_that_fits()
    {
        var label = Label("Evening, dear!", 100, 30);
        (label.AutoSize, label.Wrap) = (new(10, 40), false);
        float size = label.Layout.FontSize;
        // Automatic sizing has to be off, or the sizes set by hand below would not decide the
        // measurement.
        label.AutoSize = default;
        label.Size = size;
        Assert.InRange(label.Measure().X, 90, 100.1f);
        label.Size = size + 0.5f;
        Assert.True(label.Measure().X > 100);
        // Twice the size is a whole number only if the size is a multiple of one half.
        Assert.Equal(size * 2, MathF.Round(size * 2));
    }

    [Fact]
    public void A_label_measures_what_it_needs_at_a_width()
    {
        var label = Label("one two three four");
        var wide = label.Measure();
        Assert.Equal(wide.Y * 2, label.Measure(95).Y, 2);
        // A text must fit on one line in exactly the width it measured; a rounding error here
        // would wrap the last word.
        Assert.Equal(1, label.Measure(wide.X).Y / wide.Y);
        Assert.Equal((wide.X, wide.Y), (label.PreferredWidth, label.PreferredHeight));
        label.Rect.SizeDelta = new(95, 10);
        // The preferred height follows the current width of 95, where the text takes two lines,
        // and is not limited by the height of 10.
        Assert.Equal(wide.Y * 2, label.PreferredHeight, 2);
        label.Text = "";
        Assert.Equal(0, label.PreferredHeight);
    }
}
