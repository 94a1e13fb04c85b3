/*
 * Draws text into an offscreen picture of 1000 by 760 pixels and checks the pixels that come back.
 * The constructor mounts the game's files, then sets up a camera and a TextStage; a test adds
 * labels through Label, lets Picture run some frames and read the result, and compares pictures or
 * asks Brightest and Darkest for a colour. Tops are measured down from the upper edge, while the
 * world and the picture's rows count upwards from the bottom, so Label and Find each convert them.
 * Tests of canvases build their own objects instead of using the stage.
 */
using System.Numerics;
using Everglow.Engine.Core;
using Everglow.Engine.Graphics;
using Everglow.Engine.Platform;
using Everglow.Engine.Resources;
using Everglow.Engine.Scene;
using Everglow.Engine.Text;
using Everglow.Engine.Ui;

namespace Everglow.Engine.Tests;

public sealed class TextPictureTests
{
    const int Width = 1000, Height = 760;

    /// <summary>
    /// Field initializers run before the constructor's body, so the host exists before the first
    /// SceneObject is made.
    /// </summary>
    readonly Host host = new(new(HostMode.Offscreen, Width, Height));
    readonly Camera camera;

    /// <summary>Draws labels in the world, one unit a pixel.</summary>
    sealed class TextStage : Drawable
    {
        public List<TextLabel> Labels { get; } = [];
        public override void Draw(Painter painter)
        {
            // The list alone decides what is drawn here. IsActive is not looked at, so a test that
            // wants a label gone has to remove it from Labels.
            foreach (var label in Labels) label.Draw(painter, Color.White);
        }
    }

    readonly TextStage stage;

    public TextPictureTests()
    {
        Library.MountGame();
        var it = new SceneObject("Main Camera") { Tag = "MainCamera" };
        // With the camera in the middle and half the height as its size, the view covers x from 0
        // to 1000 and y from 0 to 760, which makes a world unit one pixel.
        it.Transform.Position = new(Width / 2f, Height / 2f, -10);
        camera = it.Add<Camera>();
        (camera.Size, camera.Background) = (Height / 2f, Color.Parse("#12303A"));
        stage = new SceneObject("Stage").Add<TextStage>();
    }

    TextLabel Label(string text, float x, float top, float size = 20, float width = 460, float height = 40, string font = "Fonts/Text")
    {
        var it = new SceneObject("Label");
        var rect = it.Add<UiRect>();
        rect.SizeDelta = new(width, height);
        // The position is the centre of the box and y grows upwards: x 20 and top 10 with a box of
        // 460 by 40 give the centre (250, 730).
        rect.WorldPosition = new(x + width / 2, Height - top - height / 2, 0);
        var label = it.Add<TextLabel>();
        (label.Text, label.Size, label.Font, label.Color) = (text, size, Library.Load<Font>(font), Color.Parse("#FFF6E2"));
        stage.Labels.Add(label);
        return label;
    }

    /// <summary>
    /// Two frames are the default because text that has just moved looks different in its first
    /// frame and settles in the second.
    /// </summary>
    byte[] Picture(string? file = null, int frames = 2)
    {
        for (int i = 0; i < frames; i++) host.RunFrame(0.02f);
        byte[] picture = new byte[Width * Height * 4];
        GlContext.Current!.Read(picture);
        // The PNG is for the eye and no check reads it. PICTURES has to name an existing folder,
        // as WriteAllBytes does not create one.
        if (file != null && Environment.GetEnvironmentVariable("PICTURES") is { } folder)
            File.WriteAllBytes(Path.Combine(folder, file), Texture.ToPng(picture, Width, Height));
        return picture;
    }

    /// <summary>
    /// Five areas are checked by colour, the other samples can be judged in text.png. The areas are
    /// fixed numbers, so whoever moves a checked label must move its area too.
    /// </summary>
    [Fact]
    public void One_page_shows_every_tag()
    {
        Label("Everglow: the Valley", 20, 10, 40, font: "Fonts/Title");
        Label("Plain, <b>bold</b>, <i>slanted</i>, <b><i>both</i></b>, <s>struck</s>, <color=#FFC65C>gold</color>, "
            + "<alpha=#80>faint</alpha>", 20, 60);
        Label("<size=14>small</size> <size=150%>large</size> <voffset=0.4em>up</voffset> <voffset=-6>down</voffset> "
            + "a<space=30>b<pos=300>at 300", 20, 100);
        Label("<link=\"Ann\">[Ann]</link>: <noparse><b>no tag</b></noparse> </b> <u>unknown</u> 1 < 2", 20, 140);
        Label("Ελληνικά: Καλημέρα κόσμε", 20, 180);
        Label("Кириллица: Добрый вечер", 20, 220);
        Label("AVATAR Tomato To. e\u0301 n\u0303 o\u0308 🙂 → ← ✓ ★", 20, 260);
        Label("The quick brown fox jumps over the lazy dog. 0123456789", 20, 300, 14);
        Label("The quick brown fox jumps over the lazy dog. 0123456789", 20, 325, 12);
        Label("The quick brown fox jumps over the lazy dog. 0123456789", 20, 350, 17);
        // The two indents cancel out in the first line, 18 - 18 = 0, and leave 18 units for the
        // wrapped line, so the bullet hangs to the left of the words.
        Label("<indent=1em><line-indent=-1em>• A point that is long enough to need a second line, "
            + "which begins below its first word.</line-indent></indent>\nAnd a line after it.", 20, 400, 18, 400, 80);
        var parchment = Label("Evening, dear! Shall we walk?", 520, 10, 25, font: "Fonts/TextMedium");
        parchment.Color = Color.Parse("#2E2318");
        var outlined = Label("1234 Outlined", 520, 60, 34, font: "Fonts/TextSemiBold");
        outlined.Object.Add<Outline>().Distance = 2.2f;
        var shadowed = Label("Shadowed", 520, 110, 34, font: "Fonts/Title");
        shadowed.Object.Add<Shadow>().Distance = new(2, -2);
        var both = Label("Both <color=#FF6050>with <s>colours</s></color>", 520, 160, 34, font: "Fonts/Title");
        // The assignment after this one relies on its targets being evaluated from left to right:
        // Add<Shadow> has run by the time Get<Shadow> looks for it.
        both.Object.Add<Outline>().Distance = 2;
        (both.Object.Add<Shadow>().Distance, both.Object.Get<Shadow>()!.Color) = (new(3, -4), new(0, 0, 0, 0.7f));
        var cut = Label("An ellipsis ends what does not fit into its own room.", 520, 210, 20, 300);
        (cut.Wrap, cut.Overflow) = (false, Overflow.Ellipsis);
        var auto = Label("This finds its own size", 520, 250, 20, 200, 40);
        (auto.AutoSize, auto.Wrap) = (new(10, 40), false);
        Label("Turned a little", 520, 300, 22).Transform.Angles = new(0, 0, 6);
        Label("Scaled to 1.37", 520, 360, 20, 200).Transform.Scale = new(1.37f);
        Label("if (a != b) return 0x1F;", 520, 400, 16, font: "Fonts/Mono");
        Label("Damage 120", 520, 450, 90, 480, 100, "Fonts/Title");
        var world = new SceneObject("World").Add<WorldText>();
        (world.Text, world.Size, world.Order) = ("World <b>text</b>", 30, 1);
        world.Transform.Position = new(200, 120, 0);
        byte[] picture = Picture("text.png");
        Assert.Equal("FFF6E2", Brightest(picture, 20, 180, 300, 40));
        // The background is not black, so this colour can come only from the outline.
        Assert.Equal("000000", Darkest(picture, 520, 60, 220, 40));
        // The area starts 80 pixels into the label to leave out "Both", whose lighter colour would
        // win. It also shows that nothing lighter crosses the coloured words.
        Assert.Equal("FF6050", Brightest(picture, 600, 160, 180, 40));
        // The world text is centred at y 120, which is 640 from the top, the middle of this area.
        Assert.Equal("FFFFFF", Brightest(picture, 130, 620, 140, 40));
        // The box of the cut label ends at x 520 + 300 = 820. Finding nothing lighter than the
        // background there means that no letter ran on.
        Assert.Equal("12303A", Brightest(picture, 820, 210, 170, 40));
    }

    static string Brightest(byte[] picture, int x, int top, int width, int height) => Find(picture, x, top, width, height, 1);
    static string Darkest(byte[] picture, int x, int top, int width, int height) => Find(picture, x, top, width, height, -1);

    static string Find(byte[] picture, int x, int top, int width, int height, int sign)
    {
        int best = int.MinValue;
        string found = "";
        // Row 0 is the lowest one: top 180 and height 40 cover the rows 540 to 579.
        for (int row = Height - top - height; row < Height - top; row++)
            for (int at = (row * Width + x) * 4, end = at + width * 4; at < end; at += 4)
            {
                // A sign of -1 makes the darkest pixel the largest number, so one search serves
                // both questions. Of equal sums the first one found stays.
                int light = sign * (picture[at] + picture[at + 1] + picture[at + 2]);
                if (light <= best) continue;
                best = light;
                found = $"{picture[at]:X2}{picture[at + 1]:X2}{picture[at + 2]:X2}";
            }
        return found;
    }

    [Fact]
    public void Text_at_rest_is_as_sharp_between_pixels_as_on_them()
    {
        var label = Label("Illness", 20, 20);
        // Rows drops each row in which all pixels are equal, so the comparison is about the shape
        // of the letters and not about the height at which they stand.
        byte[] on = Rows(Picture());
        label.Transform.Position += new Vector3(0, 0.4f, 0);
        // One frame after the move the text is still drawn between pixels; after two more it has
        // to match the first picture byte for byte.
        Assert.NotEqual(on, Rows(Picture(frames: 1)));
        Assert.Equal(on, Rows(Picture()));
    }

    /// <summary>The rows that contain any visible pixel.</summary>
    static byte[] Rows(byte[] picture) =>
        [.. picture.Chunk(Width * 4).Where(row => !row.AsSpan(4).SequenceEqual(row.AsSpan(0, row.Length - 4))).SelectMany(row => row)];

    [Fact]
    public void Glyph_pages_remove_unused_images_and_keep_visible_ones()
    {
        Label("This stays where it is", 20, 20);
        byte[] before = Picture();
        // The box lies below the picture, from y -150 to -50, so the letters fill glyph pages
        // without changing a pixel that is compared.
        var large = Label("ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789&%", 0, Height + 50, 100, 4000, 100);
        for (int i = 0; i < 40; i++)
        {
            // Forty sizes from 90 to 109.5 ask for new glyph images in each frame. Without removal
            // the page count would leave the range checked below.
            large.Size = 90 + i / 2f;
            host.RunFrame(0.02f);
        }
        Assert.InRange(GlyphPages.PageCount, 2, 6);
        large.Object.IsActive = false;
        stage.Labels.Remove(large);
        Assert.Equal(before, Picture());
    }

    [Fact]
    public void Letters_that_rested_are_right_when_they_are_seen_again_after_many_others()
    {
        var group = new SceneObject("canvas").Add<UiRect>().Object.Add<CanvasGroup>();
        group.Object.Add<Canvas>().Mode = CanvasMode.Overlay;
        var page = new SceneObject("page", group.Transform).Add<UiRect>();
        new SceneObject("label", page).Add<TextLabel>().Text = "Rests";
        // Beside something lively it is kept apart.
        new SceneObject("lively", group.Transform).Add<TextLabel>().Shade = static (_, _) => Color.White;
        byte[] before = Picture(frames: 20);
        // Makes sure that the page really is kept before the rest is tried; otherwise the test
        // could pass without touching kept drawings. A null Kept fails as well.
        Assert.True(page.Kept?.IsWhole);
        // While the group is invisible, the other letters compete for the glyph pages. Its own
        // must be right again as soon as it is shown.
        group.Alpha = 0;
        var others = Label("ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789&%", 0, Height + 50, 100, 4000, 100);
        for (int i = 0; i < 40; i++)
        {
            others.Size = 90 + i / 2f;
            host.RunFrame(0.02f);
        }
        stage.Labels.Remove(others);
        group.Alpha = 1;
        Assert.Equal(before, Picture());
    }

    [Fact]
    public void A_long_text_in_a_mask_draws_only_its_visible_lines()
    {
        var root = new SceneObject("canvas").Add<UiRect>();
        root.Object.Add<Canvas>().Mode = CanvasMode.Overlay;
        var mask = new SceneObject("mask", root).Add<UiRect>();
        (mask.SizeDelta, mask.Place) = (new(300, 100), Vector2.Zero);
        mask.Object.Add<RectMask>();
        var list = new SceneObject("list", mask).Add<UiRect>();
        list.SizeDelta = new(300, 24 * 200);
        var label = list.Object.Add<TextLabel>();
        (label.Text, label.Align) = (string.Join('\n', Enumerable.Repeat("HHHHHHHHHH", 200)), Align.TopLeft);
        byte[] picture = Picture("list.png");
        // The mask covers 330 to 430 from the top. One strip near each edge shows that lines are
        // not left out too early at either end.
        Assert.Equal(("FFFFFF", "FFFFFF"), (Brightest(picture, 350, 332, 300, 16), Brightest(picture, 350, 412, 300, 16)));
        // All 200 lines of ten letters would need about 2000 quads; this range has room for 4 to
        // 10 lines.
        Assert.InRange(Painter.Current.QuadCount, 40, 100);
    }

    [Fact]
    public void Text_that_is_being_scaled_uses_a_few_cached_sizes()
    {
        var label = Label("ABCDEFGHIJKLMNOPQRSTUVWXYZ", 20, 20);
        for (int i = 0; i < 100; i++)
        {
            // The scale grows from 1 to 3.475 in a hundred steps. Glyph images for each step would
            // not fit into the single page that is allowed.
            label.Transform.Scale = new(1 + i / 40f);
            host.RunFrame(0.02f);
        }
        Assert.Equal(1, GlyphPages.PageCount);
    }
}
