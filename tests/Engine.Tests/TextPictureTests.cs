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

    readonly Host host = new(new(HostMode.Offscreen, Width, Height));
    readonly Camera camera;

    /// <summary>Draws labels in the world, one unit a pixel.</summary>
    sealed class TextStage : Drawable
    {
        public List<TextLabel> Labels { get; } = [];
        public override void Draw(Painter painter)
        {
            foreach (var label in Labels) label.Draw(painter, Color.White);
        }
    }

    readonly TextStage stage;

    public TextPictureTests()
    {
        Library.MountGame();
        var it = new SceneObject("Main Camera") { Tag = "MainCamera" };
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
        rect.WorldPosition = new(x + width / 2, Height - top - height / 2, 0);
        var label = it.Add<TextLabel>();
        (label.Text, label.Size, label.Font, label.Color) = (text, size, Library.Load<Font>(font), Color.Parse("#FFF6E2"));
        stage.Labels.Add(label);
        return label;
    }

    byte[] Picture(string? file = null, int frames = 2)
    {
        for (int i = 0; i < frames; i++) host.RunFrame(0.02f);
        byte[] picture = new byte[Width * Height * 4];
        GlContext.Current!.Read(picture);
        if (file != null && Environment.GetEnvironmentVariable("PICTURES") is { } folder)
            File.WriteAllBytes(Path.Combine(folder, file), Texture.ToPng(picture, Width, Height));
        return picture;
    }

    [Fact]
    public void One_page_shows_every_tag()
    {
        Label("Everglow: the Valley", 20, 10, 40, font: "Fonts/Title");
        Label("Plain, <b>bold</b>, <i>slanted</i>, <b><i>both</i></b>, <s>struck</s>, <color=#FFC65C>gold</color>, <alpha=#80>faint</alpha>", 20, 60);
        Label("<size=14>small</size> <size=150%>large</size> <voffset=0.4em>up</voffset> <voffset=-6>down</voffset> a<space=30>b<pos=300>at 300", 20, 100);
        Label("<link=\"Ann\">[Ann]</link>: <noparse><b>no tag</b></noparse> </b> <u>unknown</u> 1 < 2", 20, 140);
        Label("Ελληνικά: Καλημέρα κόσμε", 20, 180);
        Label("Кириллица: Добрый вечер", 20, 220);
        Label("AVATAR Tomato To. e\u0301 n\u0303 o\u0308 🙂 → ← ✓ ★", 20, 260);
        Label("The quick brown fox jumps over the lazy dog. 0123456789", 20, 300, 14);
        Label("The quick brown fox jumps over the lazy dog. 0123456789", 20, 325, 12);
        Label("The quick brown fox jumps over the lazy dog. 0123456789", 20, 350, 17);
        Label("<indent=1em><line-indent=-1em>• A point that is long enough to need a second line, which begins below its first word.</line-indent></indent>\nAnd a line after it.", 20, 400, 18, 400, 80);
        var parchment = Label("Evening, dear! Shall we walk?", 520, 10, 25, font: "Fonts/TextMedium");
        parchment.Color = Color.Parse("#2E2318");
        var outlined = Label("1234 Outlined", 520, 60, 34, font: "Fonts/TextSemiBold");
        outlined.Object.Add<Outline>().Distance = 2.2f;
        var shadowed = Label("Shadowed", 520, 110, 34, font: "Fonts/Title");
        shadowed.Object.Add<Shadow>().Distance = new(2, -2);
        var both = Label("Both <color=#FF6050>with <s>colours</s></color>", 520, 160, 34, font: "Fonts/Title");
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
        Assert.NotEqual(picture[0], picture.Max());
    }
}
