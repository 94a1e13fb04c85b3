/*
 * Renders pages offscreen and reads the pixels back to check how images, fills, masks and layers
 * come out. Tests build a page with Put or Fill and call Draw, which runs a frame and returns its
 * pixels; Along then turns a line of them into a short string of colour letters to compare. The
 * sprite from MakeBoard has a different colour on each side, so a string such as RWG tells which
 * parts were drawn and in what order. The last test compares whole pictures instead, to find
 * drawings that were kept although something had changed.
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

public sealed class UiPictureTests
{
    /// <summary>
    /// Initialisers run in the order they stand, so the host is there before MakeBoard creates its
    /// texture.
    /// </summary>
    readonly Host host = new(HostOptions.Offscreen);
    readonly UiRect root;
    readonly Sprite board = MakeBoard();

    public UiPictureTests()
    {
        root = new SceneObject("canvas").Add<UiRect>();
        root.Object.Add<Canvas>().Mode = CanvasMode.Overlay;
    }

    /// <summary>
    /// Red to the left, green to the right, blue above, yellow below, white in the middle;
    /// borders of 4, 2, 3 and 1 pixels in a picture of 16.
    /// </summary>
    static Sprite MakeBoard()
    {
        byte[] pixels = new byte[16 * 16 * 4];
        for (int y = 0; y < 16; y++)
            for (int x = 0; x < 16; x++)
            {
                // Row 0 is the lowest. Rows are tested before columns, so yellow and blue run
                // through the corners, and red and green have rows 1 to 13. On a little-endian
                // machine 0xff0000ff is stored as red first and alpha last.
                uint color = y < 1 ? 0xff00ffff : y >= 14 ? 0xffff0000 : x < 4 ? 0xff0000ff : x >= 13 ? 0xff00ff00 : 0xffffffff;
                BitConverter.TryWriteBytes(pixels.AsSpan((y * 16 + x) * 4), color);
            }
        var texture = new Texture(16, 16, false);
        texture.Write(new(0, 0, 16, 16), pixels);
        // The last four numbers are the borders in the order left, top, right, bottom, and match
        // the widths of the coloured strips.
        return new(texture, new(0, 0, 16, 16), new(0.5f), 50, new(4, 2, 3, 1));
    }

    /// <summary>
    /// Anchors and pivot are zero, so x and y give the lower left corner within the parent. The
    /// image shows board until a test gives it another sprite.
    /// </summary>
    Image Put(Transform parent, float x, float y, float width, float height, ImageMode mode)
    {
        var rect = new SceneObject("image", parent).Add<UiRect>();
        rect.AnchorMin = default;
        rect.AnchorMax = default;
        rect.Pivot = default;
        rect.SizeDelta = new(width, height);
        rect.Place = new(x, y);
        var image = rect.Object.Add<Image>();
        (image.Sprite, image.Mode) = (board, mode);
        return image;
    }

    /// <summary>The colours along a line as letters, one for each change; a dot is the empty background.</summary>
    static string Along(byte[] picture, Vector2 from, Vector2 to)
    {
        string seen = "";
        // Takes 257 samples, both ends included, since 1/256 is exact in floating point. Both ends
        // must lie inside the picture; the same point given twice yields one letter. On a long
        // line, a strip narrower than a step can be passed over.
        for (float share = 0; share <= 1; share += 1 / 256f)
        {
            var at = Vector2.Lerp(from, to, share);
            // Alpha is masked off, so black paint reads as a dot too, and a blend of colours reads
            // as a question mark.
            char letter = (BitConverter.ToUInt32(picture, ((int)at.Y * Screen.Width + (int)at.X) * 4) & 0xffffff) switch
            {
                0x0000ff => 'R', 0x00ff00 => 'G', 0xff0000 => 'B', 0x00ffff => 'Y', 0xffffff => 'W', 0 => '.', _ => '?',
            };
            if (seen == "" || seen[^1] != letter) seen += letter;
        }
        return seen;
    }

    /// <summary>
    /// Runs a frame first, so time moves on with each call. If PICTURES names a folder, the picture
    /// is also saved there, replacing that of the call before.
    /// </summary>
    byte[] Draw()
    {
        host.RunFrame(0.02f);
        if (Environment.GetEnvironmentVariable("PICTURES") is { } folder)
            File.WriteAllBytes(Path.Combine(folder, "images.png"), Screen.Capture());
        return Screen.ReadPixels();
    }

    [Fact]
    public void Images_are_stretched_cut_and_repeated()
    {
        Put(root, 0, 0, 160, 160, ImageMode.Simple);
        // Borders keep their width whatever the size of the image: 4 * 2 = 8 units of red up to
        // 208, and 3 * 2 = 6 of green from 354.
        Put(root, 200, 0, 160, 160, ImageMode.Sliced);
        Put(root, 400, 0, 160, 160, ImageMode.Sliced).BorderScale = 2;
        Put(root, 600, 0, 7, 160, ImageMode.Sliced);
        Put(root, 700, 0, 160, 80, ImageMode.Simple).KeepAspect = true;
        var tiled = Put(root, 900, 0, 100, 100, ImageMode.Tiled);
        // Made without borders, so that the whole sprite is repeated. A tile is 16 * 2 = 32 units
        // wide: three take 96 of the 100, and the last 4 show the red edge of a fourth.
        tiled.Sprite = new(board.Texture, board.Area, new(0.5f), 50);
        byte[] picture = Draw();
        string Row(float x, float width, float y) => Along(picture, new(x, y), new(x + width, y));
        Assert.Equal("RWG", Row(0, 159, 80));
        Assert.Equal("YWB", Along(picture, new(80, 0), new(80, 159)));
        // A pixel of the sprite is drawn two units wide.
        Assert.Equal(("R", "W", "G"), (Row(200, 7, 80), Row(208, 145, 80), Row(354, 5, 80)));
        // A BorderScale of 2 halves the borders, to 4 units on the left and 3 on the right.
        Assert.Equal(("R", "W", "G"), (Row(400, 3, 80), Row(404, 152, 80), Row(557, 2, 80)));
        // The borders want 8 + 6 = 14 units but have 7, so both shrink by half and no middle is
        // left.
        Assert.Equal("RG", Row(600, 6, 80));
        // With its shape kept, the square sprite is 80 by 80 and lies at the left, leaving the
        // rest empty.
        Assert.Equal("RWG.", Row(700, 159, 40));
        Assert.Equal("RWGRWGRWGR", Row(900, 99, 10));
    }

    [Theory]
    [InlineData(FillFrom.Left, true, 0.5f, "W....WWW")]
    [InlineData(FillFrom.Top, true, 0.5f, "WWW....W")]
    [InlineData(FillFrom.RadialTop, true, 0.3f, ".WW.....")]
    [InlineData(FillFrom.RadialTop, false, 0.3f, "W.....WW")]
    [InlineData(FillFrom.RadialRight, true, 0.7f, "...WWWWW")]
    [InlineData(FillFrom.RadialBottom, true, 0.5f, "W....WWW")]
    public void Filled_images_show_their_share(FillFrom from, bool clockwise, float amount, string wanted)
    {
        // Without a sprite the image is plain white, so W marks the filled share.
        var image = Put(root, 100, 100, 200, 200, ImageMode.Filled);
        (image.Sprite, image.FillFrom, image.Clockwise, image.FillAmount) = (null, from, clockwise, amount);
        byte[] picture = Draw();
        string seen = "";
        // Eight points around the centre, clockwise from just left of the top.
        for (int i = 0; i < 8; i++)
        {
            // The 10 degrees keep the points off the edges of the fills. They lie at -10, 35, 80
            // and so on; a clockwise fill from the top with a share of 0.3 covers 0 to 108 degrees
            // and so takes in the second and third.
            var (sin, cos) = MathF.SinCos((i * 45 - 10) * Num.Radians);
            var at = new Vector2(200 + sin * 80, 200 + cos * 80);
            seen += Along(picture, at, at);
        }
        Assert.Equal(wanted, seen);
    }

    [Fact]
    public void Nothing_covers_what_is_foremost_whatever_its_order_and_camera()
    {
        root.Object.Add<Foremost>().InPhotographs = true;
        // An order far below that of the other canvas, so being foremost has to win against
        // sorting.
        root.Object.Get<Canvas>()!.Order = -5;
        Color red = new(1, 0, 0, 1), green = new(0, 1, 0, 1), blue = new(0, 0, 1, 1);
        Fill(root, red);
        var other = new SceneObject("other").Add<UiRect>();
        var canvas = other.Object.Add<Canvas>();
        (canvas.SortingLayer, canvas.Order) = ("UI", int.MaxValue);
        Fill(other, green);
        // The modes of the loop that draw through a camera need one to be there.
        var camera = new SceneObject("Main Camera") { Tag = "MainCamera" }.Add<Camera>();
        camera.Transform.Position = new(0, 0, -10);
        foreach (var mode in Enum.GetValues<CanvasMode>())
        {
            canvas.Mode = mode;
            Assert.Equal("R", Across(Draw()));
        }

        // The pointer of a controller lies over all of it, and photographs leave it out.
        var pointer = new SceneObject("pointer").Add<UiRect>();
        pointer.Object.Add<Canvas>().Mode = CanvasMode.Overlay;
        pointer.Object.Add<Foremost>();
        Fill(pointer, blue);
        Assert.Equal("B", Across(Draw()));
        // The pointer did not set InPhotographs, so the red page shows again. The texture is
        // destroyed here once it has been read.
        var photograph = Screen.Photograph(false)!;
        byte[] pixels = new byte[Screen.Width * Screen.Height * 4];
        photograph.Read(new(0, 0, Screen.Width, Screen.Height), pixels);
        photograph.Destroy();
        Assert.Equal("R", Across(pixels));

        // With both gone the green page has to appear, which shows that there was something to
        // cover.
        root.Object.IsActive = pointer.Object.IsActive = false;
        canvas.Mode = CanvasMode.Overlay;
        Assert.Equal("G", Across(Draw()));
    }

    /// <summary>
    /// Runs from a quarter of the screen to its middle; a single letter means that one colour
    /// covers all of the line.
    /// </summary>
    static string Across(byte[] picture) => Along(picture, Screen.Size / 4, Screen.Size / 2);

    static void Fill(Transform parent, Color color)
    {
        var rect = new SceneObject("plain", parent).Add<UiRect>();
        (rect.AnchorMin, rect.AnchorMax, rect.SizeDelta) = (Vector2.Zero, Vector2.One, Vector2.Zero);
        rect.Object.Add<Image>().Color = color;
    }

    [Fact]
    public void Masks_and_groups_act_on_what_is_below_them()
    {
        var window = Put(root, 0, 0, 100, 100, ImageMode.Simple);
        window.Sprite = null;
        var soft = new SceneObject("soft", window.Transform).Add<UiRect>();
        (soft.AnchorMax, soft.AnchorMin, soft.Place, soft.SizeDelta) = (new(1), new(0), default, new(-20, -20));
        // The mask is inset by 10 and fades over 20 across: white up to 10, a blend up to 30, then
        // black, and the same mirrored. Without softness upwards its other edges are hard, hence
        // W.W on the vertical line.
        soft.Object.Add<RectMask>().Softness = new(20, 0);
        Put(soft, -50, -50, 300, 300, ImageMode.Simple).Color = Color.Black;

        Library.MountGame();
        Material dissolved = new() { Shader = "Sprites/Dissolve" };
        // Fully dissolved, the board must leave nothing. What is seen of the shape mask at the
        // same place ends at 250, so traces would show between 250 and 300.
        dissolved.Set("_DissolveAmount", 1f);
        Put(root, 200, 0, 100, 100, ImageMode.Simple).Material = dissolved;

        var shape = Put(root, 200, 0, 100, 100, ImageMode.Filled);
        (shape.FillFrom, shape.FillAmount) = (FillFrom.Left, 0.5f);
        shape.Object.Add<ShapeMask>().ShowGraphic = false;
        // Reaches from 180 to 480, but the half-filled shape lets it through from 200 to 250. The
        // shape itself is not drawn, so the white seen there is this image.
        var inside = Put(shape.Transform, -20, 0, 300, 300, ImageMode.Simple);
        inside.Sprite = null;

        var outer = Put(root, 600, 0, 100, 100, ImageMode.Simple);
        outer.Object.Add<ShapeMask>().ShowGraphic = false;
        var nested = Put(outer.Transform, 20, 20, 40, 40, ImageMode.Simple);
        nested.Object.Add<ShapeMask>().ShowGraphic = false;
        // Larger than both masks, so what is left is where they overlap, x 620 to 660. The first
        // of the two joined lines ends at 618 and stays dark; the second crosses the edge.
        Put(nested.Transform, -20, -20, 300, 300, ImageMode.Simple).Sprite = null;

        var faded = Put(root, 400, 0, 100, 100, ImageMode.Simple);
        faded.Sprite = null;
        faded.Object.Add<CanvasGroup>().Alpha = 0.5f;
        byte[] picture = Draw();
        Assert.Equal("W?.?W", Along(picture, new(0, 50), new(99, 50)));
        Assert.Equal("W.W", Along(picture, new(50, 0), new(50, 99)));
        Assert.Equal(".W.", Along(picture, new(190, 50), new(320, 50)));
        Assert.Equal("..W", Along(picture, new(590, 50), new(618, 50)) + Along(picture, new(610, 50), new(650, 50)));
        // Half of white over black is 127.5, read from the red byte, so either rounding passes.
        Assert.InRange(picture[(50 * Screen.Width + 450) * 4], 127, 128);
    }

    [Fact]
    public void What_rests_is_drawn_as_it_was_until_something_of_it_changes()
    {
        Library.MountGame();
        var page = Put(root, 0, 0, 400, 300, ImageMode.Simple);
        var group = page.Object.Add<CanvasGroup>();
        var image = Put(page.Transform, 20, 20, 100, 100, ImageMode.Simple);
        var other = Put(page.Transform, 60, 60, 100, 100, ImageMode.Sliced);
        var inner = Put(image.Transform, 10, 10, 30, 30, ImageMode.Simple);
        var front = Put(page.Transform, 200, 150, 60, 60, ImageMode.Simple).Object.Add<Canvas>();
        // Has no rectangle; changes to what is later hung below it must still reach the page
        // above.
        var plain = new SceneObject("plain", page.Transform);
        var model = new SceneObject("model", page.Transform).Add<UiRect>();
        (model.AnchorMin, model.AnchorMax, model.Pivot, model.SizeDelta) = (default, default, new(0.2f), new(100, 100));
        model.Place = new(60, 60);
        var raw = new SceneObject("raw", page.Transform).Add<RawImage>();
        (raw.Rect.SizeDelta, raw.Rect.Place) = (new(80, 80), default);
        var label = new SceneObject("label", page.Transform).Add<TextLabel>();
        (label.Rect.SizeDelta, label.Rect.Place) = (new(200, 60), new(0, 80));
        (label.Text, label.Color, label.Font) = ("Everglow", Color.Black, Library.Load<Font>("Fonts/Text"));
        var (shadow, outline) = (label.Object.Add<Shadow>(), image.Object.Add<Outline>());
        Color blue = new(0, 0, 1), green = new(0, 1, 0);
        Material glow = new() { Blend = Blend.Add };
        // A texture of its own, one black pixel, so that it can be destroyed while board lives on.
        var photo = Texture.Decode(Texture.ToPng([0, 0, 0, 255], 1, 1));
        (string What, Action Change)[] changes =
        [
            ("colour", () => image.Color = blue), ("tint", () => image.Tint = green), ("material", () => other.Material = glow),
            ("sprite", () => inner.Sprite = null),
            ("a canvas in front", () => (front.OwnOrder, front.Order) = (true, 1)), ("no longer in front", () => front.OwnOrder = false),
            ("mode", () => (image.Mode, image.FillAmount) = (ImageMode.Filled, 0.5f)),
            ("fill", () => image.FillAmount = 0.3f), ("side", () => image.FillFrom = FillFrom.Top),
            ("borders", () => other.BorderScale = 0.3f), ("middle", () => other.FillCenter = false),
            ("photo", () => raw.Texture = photo), ("destroyed", () => photo.Destroy()),
            ("texture", () => raw.Texture = board.Texture), ("part of it", () => raw.Uv = new(0, 0, 0.5f, 1)),
            ("text", () => label.Text = "Evening"), ("size", () => label.Size = 30),
            ("shade", () => label.Shade = (_, _) => blue), ("one letter", () =>
            {
                // Shade made the letters blue. It is removed before one glyph is coloured in the
                // layout itself, a change that does not go through a property of the label.
                label.Shade = null;
                label.Layout.Glyphs[0].Color = green;
            }),
            ("shadow", () => shadow.Distance = new(6, -6)), ("no shadow", () => shadow.Enabled = false),
            ("outline", () => outline.Distance = 5), ("its colour", () => outline.Color = green),
            ("place", () => inner.Rect.Place = new(80, 40)), ("place of another", () => other.Rect.CopyPlace(model)),
            ("turn", () => other.Transform.Angles = new(0, 0, 20)),
            ("scale", () => inner.Transform.Scale = new(2, 2, 1)), ("width", () => image.Rect.SizeDelta = new(150, 100)),
            ("pivot", () => other.Rect.Pivot = new(0.5f)), ("order", () => other.Transform.Index = 0),
            ("parent", () => inner.Transform.SetParent(other.Transform, false)), ("new", () => Put(inner.Transform, 5, 5, 9, 9, default)),
            ("new below an object without a rectangle", () =>
                Put(new SceneObject("elsewhere").Transform, 90, 90, 60, 60, default).Transform.SetParent(plain.Transform, false)),
            ("hidden there", () => plain.IsHidden = true), ("shown there", () => plain.IsHidden = false),
            ("mask", () => other.Object.Add<RectMask>()), ("group", () => group.Alpha = 0.7f), ("off", () => inner.Enabled = false),
            ("inactive", () => other.Object.IsActive = false), ("gone", () => image.Object.DestroyNow()),
        ];
        // The changes add up and depend on their order: some undo an earlier one or need an object
        // it made, and the last destroys image. Each has to alter the picture visibly, or the
        // comparison with before fails.
        foreach (var (what, change) in changes)
        {
            // Twelve frames without a change let the page come to rest, so that it is kept before
            // the next change arrives.
            for (int i = 0; i < 12; i++) host.RunFrame(0.02f);
            byte[] before = Draw();
            Assert.True(root.Kept?.IsWhole != null, what);
            change();
            host.RunFrame(0.02f);
            byte[] after = Draw();
            Assert.False(before.AsSpan().SequenceEqual(after), what);
            List<UiRect> rects = [];
            Scenes.All(rects);
            // Marking each rectangle as changed forces a fresh drawing. If that differs from
            // after, some part had been kept in spite of the change.
            foreach (var rect in rects) rect.LookChanged();
            Assert.True(after.AsSpan().SequenceEqual(Draw()), what);
        }
    }
}
