/*
 * Drives a text field with fake keyboard, pointer, clipboard and composition input on a headless
 * host, and checks its text, caret, selection, label and events. The constructor builds a canvas
 * with one field whose events go into a shared list, so a test can compare their order as one
 * joined string. Input given to the fake devices is followed by a host frame before its effect is
 * asserted. Type turns a short script into such input and a frame, and Shown writes caret and
 * selection into the text for comparison.
 */
using System.Numerics;
using Everglow.Engine.Input;
using Everglow.Engine.Platform;
using Everglow.Engine.Resources;
using Everglow.Engine.Scene;
using Everglow.Engine.Text;
using Everglow.Engine.Ui;

namespace Everglow.Engine.Tests;

public sealed class TextInputTests
{
    readonly Host host = new(HostOptions.Headless);
    readonly List<string> said = [];
    readonly UiRect root;
    readonly TextInput field;

    /// <summary>
    /// xUnit creates a new instance per test case, so host, scene and log start fresh, while the
    /// static clipboard has to be emptied here. Field initializers run before this body, so the
    /// host exists before the game is mounted.
    /// </summary>
    public TextInputTests()
    {
        Library.MountGame();
        root = new SceneObject("canvas").Add<UiRect>();
        root.Object.Add<Canvas>().Mode = CanvasMode.Overlay;
        field = Field(100);
        Desktop.Clipboard = "";
    }

    TextInput Field(float y)
    {
        var rect = Rect(root, 200, 40);
        rect.Place = new(100, y);
        rect.Object.Add<Image>();
        var viewport = Rect(rect, 0, 0, true);
        var text = Rect(viewport, 0, 0, true);
        var it = rect.Object.Add<TextInput>();
        (it.Label, it.Viewport) = (text.Object.Add<TextLabel>(), viewport);
        it.Placeholder = Rect(viewport, 0, 0, true).Object.Add<TextLabel>();
        it.Changed.Add(value => said.Add(value));
        it.Submitted.Add(value => said.Add("submitted"));
        // A cancel also arrives through Ended; the flag, read while the event runs, tells the two
        // apart in the log.
        it.Ended.Add(value => said.Add(it.WasCancelled ? "cancelled" : "ended"));
        return it;
    }

    static UiRect Rect(Transform parent, float width, float height, bool fills = false)
    {
        var rect = new SceneObject("part", parent).Add<UiRect>();
        rect.AnchorMin = default;
        // With stretched anchors SizeDelta is added to the parent's size, so a filling part of 0
        // by 0 is as large as its parent and follows its resizing.
        rect.AnchorMax = fills ? Vector2.One : default;
        rect.Pivot = default;
        rect.SizeDelta = new(width, height);
        rect.Place = default;
        return rect;
    }

    /// <summary>Types a script: letters as they are, keys as {leftArrow} or {shift+ctrl+leftArrow}, {} waits for one frame.</summary>
    void Type(string script)
    {
        // "a{shift+end}b" splits into "a" and "shift+end}b". Without a brace, end is -1 and the
        // whole part is typed; otherwise the key goes first, then the letters behind the brace. A
        // script therefore cannot type a literal opening brace.
        foreach (string part in script.Split('{'))
        {
            int end = part.IndexOf('}');
            if (end > 0)
            {
                string[] key = part[..end].Split('+');
                var modifiers = Modifiers.None;
                foreach (string held in key[..^1]) modifiers |= Enum.Parse<Modifiers>(held, true);
                FakeDevices.Press(key[^1], modifiers);
                FakeDevices.Release(key[^1]);
            }
            if (end == 0) host.RunFrame(0.02f);
            if (end + 1 < part.Length) FakeDevices.Type(part[(end + 1)..]);
        }
        // Without {} the whole script lands in this single frame, so the field must handle keys
        // and letters in their mixed order.
        host.RunFrame(0.02f);
    }

    /// <summary>The text with "|" at the caret and "^" at the other end of the selection.</summary>
    string Shown(TextInput? it = null)
    {
        it ??= field;
        string text = it.Text;
        if (it.Caret == it.Anchor) return text.Insert(it.Caret, "|");
        // The later mark goes in first, because inserting the earlier one would shift the later
        // index by one.
        return it.Caret < it.Anchor ? text.Insert(it.Anchor, "^").Insert(it.Caret, "|") : text.Insert(it.Caret, "|").Insert(it.Anchor, "^");
    }

    /// <summary>
    /// Activating selects the whole text, hence "one two" with x gives "x|", and most rows begin
    /// with {home} or {end} to drop that selection. In the third row the caret goes 7, 4, 0; x
    /// moves it to 1, ctrl+rightArrow to 5, the start of the next word, where y lands.
    /// </summary>
    [Theory]
    [InlineData("", "hello", "hello|")]
    [InlineData("", "helo{leftArrow}l{home}>{end}!", ">hello!|")]
    [InlineData("one two", "{end}{ctrl+leftArrow}{ctrl+leftArrow}x{ctrl+rightArrow}y", "xone y|two")]
    [InlineData("one two", "{end}{ctrl+backspace}{backspace}", "one|")]
    [InlineData("one two", "{home}{ctrl+delete}{delete}", "|wo")]
    [InlineData("one two", "{home}{shift+rightArrow}{shift+rightArrow}", "^on|e two")]
    [InlineData("one two", "{home}{shift+end}{shift+leftArrow}x", "x|o")]
    [InlineData("one two", "{home}{shift+ctrl+rightArrow}{rightArrow}x", "one x|two")]
    [InlineData("one two", "x", "x|")]
    [InlineData("ab", "{ctrl+a}{ctrl+c}{end}{ctrl+v}{ctrl+v}", "ababab|")]
    [InlineData("ab", "{home}{shift+rightArrow}{ctrl+x}{end}{ctrl+v}", "ba|")]
    [InlineData("a😀e\u0301", "{end}{backspace}{backspace}", "a|")]
    [InlineData("", "e\u0301", "\u00E9|")]
    [InlineData("xe", "{end}\u0301y", "x\u00E9y|")]
    [InlineData("x", "{home}\u0301", "\u0301|x")]
    [InlineData("ab", "{end}{tab}{shift+enter}{upArrow}{f1}", "ab|")]
    // From left to right one sees: cd, a space, and the two others.
    [InlineData("אב cd", "{end}{leftArrow}{leftArrow}{leftArrow}x", "אב x|cd")]
    [InlineData("אב cd", "{home}{leftArrow}{leftArrow}{leftArrow}x", "אב cdx|")]
    [InlineData("אב cd", "{end}{rightArrow}{rightArrow}x", "אx|ב cd")]
    public void Keys_change_text_caret_and_selection(string text, string script, string expected)
    {
        // In the mixed-direction rows arrows move by sight while indices follow storage order.
        // {end} is index 5, at the right edge of d: two steps left reach 3, the left end of the
        // line, and a third stays there; two steps right lead to 1.
        field.SetSilently(text);
        field.Activate();
        Type(script);
        Assert.Equal(expected, Shown());
    }

    /// <summary>
    /// A limit of 0 means none. The emoji takes two chars, so after "ab" it would exceed 3 and is
    /// refused whole. In the row with limit 2 the first minus fails because "12" is full; after the
    /// backspace it fits.
    /// </summary>
    [Theory]
    [InlineData(InputKind.Any, 3, "abcdef", "abc|")]
    [InlineData(InputKind.Any, 3, "ab😀", "ab|")]
    [InlineData(InputKind.Integer, 0, "-1a2-3.4", "-1234|")]
    [InlineData(InputKind.Decimal, 0, "1.5.2x", "1.52|")]
    [InlineData(InputKind.Integer, 2, "12{home}-{end}{backspace}{home}-", "-|1")]
    [InlineData(InputKind.Password, 0, "ab{ctrl+a}{ctrl+c}{ctrl+x}{end}{ctrl+v}", "ab|")]
    public void Kinds_and_limits_hold_for_what_is_typed(InputKind kind, int limit, string script, string expected)
    {
        (field.Kind, field.Limit) = (kind, limit);
        field.Activate();
        Type(script);
        Assert.Equal(expected, Shown());
        Assert.Equal(kind == InputKind.Password ? "••" : field.Text, field.Label!.Text);
        // Kind and Limit apply to typing, not to assignment from code: these 11 characters stay
        // even in an integer field limited to 2.
        field.Text = "set by code";
        Assert.Equal("set by code", field.Text);
    }

    [Fact]
    public void A_validator_changes_or_refuses_characters_and_pasted_text_passes_it_too()
    {
        // Returning '\0' refuses a character. The paste becomes "Ab c": a is raised at index 0, x
        // is dropped, and the line break turns into one space in this single-line field. The z
        // typed at home is raised too.
        field.Validator = (text, at, letter) => letter == 'x' ? '\0' : at == 0 ? char.ToUpperInvariant(letter) : letter;
        Desktop.Clipboard = "axb\r\nc";
        field.Activate();
        Type("{ctrl+v}x{home}z");
        Assert.Equal("Z|Ab c", Shown());
    }

    [Fact]
    public void The_end_of_a_copied_line_is_no_part_of_a_password()
    {
        // Elsewhere a pasted line break becomes a space; here a trailing one must vanish, or the
        // password would gain an unseen character.
        field.Kind = InputKind.Password;
        Desktop.Clipboard = "open sesame\r\n";
        field.Activate();
        Type("{ctrl+v}");
        Assert.Equal("open sesame", field.Text);
    }

    [Fact]
    public void In_fields_of_several_lines_Enter_breaks_the_line_or_ends_the_editing()
    {
        field.Lines = InputLines.EnterBreaks;
        field.Activate();
        // The first bar in the expected text is typed, the second is the caret. Going up through
        // the short "xy" must keep the original column, otherwise the bar would land inside
        // "first".
        Type("first{enter}xy{enter}third{upArrow}{upArrow}|{downArrow}{downArrow}{home}>");
        Assert.Equal("first|\nxy\n>|third", Shown());
        Assert.True(field.IsEditing);
        field.Lines = InputLines.EnterEnds;
        field.Text = "";
        said.Clear();
        field.Insert("a\nb");
        Type("{enter}");
        Assert.Equal("a\nb,submitted,ended", string.Join(",", said));
    }

    [Fact]
    public void Enter_submits_escape_cancels_and_the_field_keeps_the_keys_of_that_frame()
    {
        field.Activate();
        Assert.Equal((field, field.Object), (TextInput.Active, UiEvents.Selected));
        // The b comes after Enter in the same frame and must be swallowed. The field has stopped
        // editing but stays Active until the next frame.
        Type("a{enter}b");
        Assert.Equal("a,submitted,ended", string.Join(",", said));
        Assert.Equal((false, field), (field.IsEditing, TextInput.Active));
        host.RunFrame(0.02f);
        Assert.Null(TextInput.Active);
        said.Clear();
        field.Activate();
        // Escape reports a cancel yet leaves "b" in place. Deactivating the object during the
        // second editing ends it without a cancel, and an inactive field cannot start editing.
        Type("b{escape}");
        field.Activate();
        field.Object.IsActive = false;
        Assert.Equal("b,cancelled,ended", string.Join(",", said));
        Assert.Equal("b", field.Text);
        field.Activate();
        Assert.False(field.IsEditing);
    }

    [Fact]
    public void The_pointer_places_the_caret_selects_and_ends_the_editing_elsewhere()
    {
        field.SetSilently("one two three");
        host.RunFrame(0.02f);
        // The offset moves the point from the character's leading edge into the character, so a
        // press there puts the caret before it.
        Vector2 Screen(int character) => field.Label!.Rect.ToWorld(field.Label.Layout.CaretAt(character)) + new Vector2(1, 5);
        void Press(Vector2 at)
        {
            FakeDevices.Move(at);
            FakeDevices.Press("<Mouse>/leftButton");
            host.RunFrame(0.02f);
        }
        Press(Screen(2));
        Assert.Equal("on|e two three", Shown());
        FakeDevices.Move(Screen(9));
        host.RunFrame(0.02f);
        Assert.Equal("on^e two t|hree", Shown());
        FakeDevices.Release("<Mouse>/leftButton");
        // The pause separates the drag's press from the next two, which should count as a double
        // click.
        host.RunFrame(0.5f);
        for (int i = 0; i < 2; i++)
        {
            Press(Screen(5));
            FakeDevices.Release("<Mouse>/leftButton");
            host.RunFrame(0.02f);
        }
        Assert.Equal("one ^two| three", Shown());
        Press(new(600, 600));
        Assert.Equal("ended", string.Join(",", said));
        Assert.Null(TextInput.Active);                 // so whoever was pressed acts at once
    }

    /// <summary>
    /// A minus is a sign at the start or after a space, but a separator after a digit: "-350" is
    /// whole, "5-6" gives "6". Exponents belong to the number, a sentence's full stop does not, and
    /// two points as in "1.2.3" split it into parts.
    /// </summary>
    [Theory]
    [InlineData("-350", 2, "-350")]
    [InlineData("-350", 0, "-350")]
    [InlineData("-350", 4, "-350")]
    [InlineData("at -3.5, 1e-3", 4, "-3.5")]
    [InlineData("at -3.5, 1e-3", 12, "1e-3")]
    [InlineData("5-6", 2, "6")]
    [InlineData("5-6.5", 1, "-")]
    [InlineData("2026-12-26", 6, "12")]
    [InlineData("1.2.3", 2, "2")]
    [InlineData("well-known", 6, "known")]
    [InlineData("F-16a", 3, "16a")]
    [InlineData("I am 5. You?", 5, "5")]
    public void A_double_click_selects_a_word_or_a_whole_number(string text, int at, string selected)
    {
        field.SetSilently(text);
        host.RunFrame(0.02f);
        FakeDevices.Move(field.Label!.Rect.ToWorld(field.Label.Layout.CaretAt(at)) + new Vector2(1, 5));
        for (int i = 0; i < 2; i++)
        {
            FakeDevices.Press("<Mouse>/leftButton");
            host.RunFrame(0.02f);
            FakeDevices.Release("<Mouse>/leftButton");
            host.RunFrame(0.02f);
        }
        // The slice throws if the caret lies before the anchor, so this also requires the caret at
        // the selection's end.
        Assert.Equal(selected, text[field.Anchor..field.Caret]);
    }

    [Theory]
    [InlineData(40)]
    [InlineData(15)]                                // lower than a line
    public void The_label_scrolls_to_the_caret_and_composed_text_appears_there(float height)
    {
        var (label, viewport) = (field.Label!, field.Viewport!);
        ((UiRect)field.Transform).SizeDelta = new(200, height);
        field.Activate();
        Assert.True(field.Placeholder!.Enabled);
        Type("a long text that does not fit into its field");
        Assert.False(field.Placeholder.Enabled);
        // Measured in the viewport, so the value shows the scrolling: near 200, the field's width,
        // at the end of the long text, and 0 after {home}.
        float Caret() => viewport.ToLocal(label.Rect.ToWorld(label.Layout.CaretAt(field.Caret))).X;
        Assert.InRange(Caret(), 190, 200);
        Type("{home}");
        Assert.Equal(0, Caret(), 1);
        // Unfinished composition shows in the label at the caret but stays out of Text until the
        // final character is typed.
        FakeDevices.Compose("ni");
        host.RunFrame(0.02f);
        Assert.StartsWith("nia long", label.Text);
        Assert.StartsWith("a long", field.Text);
        Type("你{end}{escape}");
        Assert.StartsWith("你a long", label.Text);
        Assert.Equal(viewport.Size, label.Rect.Size);
    }

    [Fact]
    public void What_was_composed_and_is_not_allowed_disappears_and_arrows_go_on()
    {
        (field.Lines, field.Limit) = (InputLines.EnterBreaks, 5);
        field.Activate();
        // Five characters with the line break, so the limit is reached and nothing composed
        // afterwards can be accepted.
        Type("אב\ncd");
        FakeDevices.Compose("more than fits\n\n");
        host.RunFrame(0.02f);
        // The refused text must leave the label without blocking the keys behind it; {home} then
        // goes to index 3, the start of the second line.
        Type("more than fits{rightArrow}{leftArrow}{home}");
        Assert.Equal((field.Text, "אב\n|cd"), (field.Label!.Text, Shown()));
        field.SetSilently("\u200d");                  // nobody sees it, so it has no line
        Type("{home}{end}x");
        Assert.Equal("\u200dx|", Shown());
    }
}
