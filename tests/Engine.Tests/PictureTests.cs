/*
 * Renders small scenes into an offscreen window of 200 by 100 pixels and compares single pixels
 * with expected colours. A test places sprites or other renderers, calls Draw, which runs a frame
 * and reads the picture back, and then asks At for the colour at a world position. Warnings and
 * errors in the log are gathered in `faults` and make the next Draw fail, so a test that expects
 * them has to clear the list first. The later tests also follow Texture.TotalBytes to see when
 * texture memory is freed, halved or loaded again. Limits and callbacks that are static have to be
 * put back, because they outlive the test.
 */
using System.Numerics;
using Everglow.Engine.Core;
using Everglow.Engine.Graphics;
using Everglow.Engine.Platform;
using Everglow.Engine.Resources;
using Everglow.Engine.Scene;

namespace Everglow.Engine.Tests;

/// <summary>Draws real images without a display.</summary>
public sealed class PictureTests : IDisposable
{
    /// <summary>
    /// With the camera's Size of 5, half the visible height, a world unit is ten pixels wide and
    /// high.
    /// </summary>
    readonly Host host = new(new(HostMode.Offscreen, 200, 100));
    readonly Camera camera;
    readonly List<string> faults = [];
    /// <summary>
    /// RGBA bytes of the last Draw. Draw makes a new array each time, so a test may keep the old
    /// one for comparison.
    /// </summary>
    byte[] picture = [];

    public PictureTests()
    {
        Log.Written.Add(Hear);
        var it = new SceneObject("Main Camera") { Tag = "MainCamera" };
        it.Transform.Position = new(0, 0, -10);
        camera = it.Add<Camera>();
        camera.Size = 5;
    }

    /// <summary>
    /// Collects instead of throwing, so that the frame is finished first and Draw can show all the
    /// messages together.
    /// </summary>
    void Hear(LogLine line)
    {
        if (line.Level >= LogLevel.Warning) faults.Add(line.Text);
    }

    /// <summary>
    /// Log.Written is shared by the process, so the handler has to go. A delegate made anew from
    /// the same method and object equals the one that was added.
    /// </summary>
    public void Dispose() => Log.Written.Remove(Hear);

    static Texture Plain(Color color, int side = 4)
    {
        var texture = new Texture(side, side, false);
        byte[] pixels = new byte[side * side * 4];
        uint packed = color.Packed;
        // The shift takes byte i % 4 of the packed colour, lowest first: at i = 5 it is 5 % 4 * 8
        // = 8 bits, which gives green.
        for (int i = 0; i < pixels.Length; i++) pixels[i] = (byte)(packed >> i % 4 * 8);
        texture.Write(new(0, 0, side, side), pixels);
        return texture;
    }

    /// <summary>
    /// The texture is 4 pixels wide, so 4 / side pixels per unit make the square `side` units wide:
    /// 2 per unit for side 2. With a parent, `at` is relative to it.
    /// </summary>
    static SpriteRenderer Square(Color color, Vector3 at, float side = 2, Transform? parent = null)
    {
        var renderer = new SceneObject("Square", parent).Add<SpriteRenderer>();
        renderer.Sprite = new(Plain(color), new(0, 0, 4, 4), new(0.5f), 4 / side);
        renderer.Transform.Position = at;
        return renderer;
    }

    void Draw(string? file = null)
    {
        host.RunFrame(0.02f);
        // Comparing the joined text, rather than a count, puts the messages themselves into the
        // test's failure.
        Assert.Equal("", string.Join("\n", faults));
        picture = new byte[Screen.Width * Screen.Height * 4];
        GlContext.Current!.Read(picture);
        // Writes the picture to a folder for viewing, only if the test gave a name and the
        // variable PICTURES is set.
        if (file != null && Environment.GetEnvironmentVariable("PICTURES") is { } folder)
            File.WriteAllBytes(Path.Combine(folder, file), Texture.ToPng(picture, Screen.Width, Screen.Height));
    }

    /// <summary>
    /// Returns the colour as six hex digits, without alpha, of the pixel that contains the point.
    /// With the camera as the constructor sets it, (0, 0) is pixel (100, 50), at byte (50 * 200 +
    /// 100) * 4 = 40400. It looks at the last Draw but uses the camera's present view, so the
    /// camera must not move in between.
    /// </summary>
    string At(float x, float y)
    {
        var at = camera.WorldToScreen(new(x, y, 0));
        int i = ((int)at.Y * Screen.Width + (int)at.X) * 4;
        return $"{picture[i]:x2}{picture[i + 1]:x2}{picture[i + 2]:x2}";
    }

    /// <summary>
    /// Part is given in fractions of the window, so even 50 by 90 lies far beyond it, and the sizes
    /// of 1e30 fit into no integer.
    /// </summary>
    [Theory]
    [InlineData(0, 0, 1e30f, 1e30f)]
    [InlineData(-1e30f, -1e30f, 1e30f, 1e30f)]
    [InlineData(0, 0, 50, 90)]
    public void A_camera_with_a_part_beyond_the_window_leaves_the_others_their_picture(float x, float y, float width, float height)
    {
        camera.Background = Color.Parse("#204060");
        // This camera draws no layer and has a clear background, so only the handling of its area
        // could spoil the picture of the other.
        var beyond = new SceneObject("Beyond").Add<Camera>();
        (beyond.Part, beyond.Mask, beyond.Background) = (new(x, y, width, height), 0, Color.Clear);
        Draw();
        Assert.Equal("204060", At(5, 2));
    }

    [Fact]
    public void Nearer_sprites_cover_farther_ones_and_transparent_colours_blend()
    {
        camera.Background = Color.Parse("#204060");
        Square(Color.Parse("#ff0000"), new(-2, 0, 1), 4);
        Square(Color.Parse("#00ff00"), new(0, 0, 0), 4).Transform.Angles = new(0, 0, 45);
        Square(Color.Parse("#ffffff"), new(4, 2, 0), 4).Color = new(0, 0, 1, 0.5f);
        Draw("layers.png");
        // The last square is white, tinted blue at half opacity: half of 20, 40 and 60 is 10, 20
        // and 30, and half of full blue raises the last to b0. The point (0, 2) lies in the red
        // square's range as well, but the green one is nearer to the camera at z = -10.
        Assert.Equal(("204060", "ff0000", "00ff00", "1020b0"), (At(-8, 0), At(-3.5f, 1.5f), At(0, 2), At(5, 3)));
    }

    [Fact]
    public void A_photograph_shows_the_current_frame_and_does_not_change_the_next_one()
    {
        camera.Background = Color.Parse("#204060");
        var square = Square(Color.Parse("#ff0000"), default, 4);
        Draw();
        // The tint is multiplied with the red texture, and green times red is black. The new state
        // can thus be told from both the old red and the background.
        square.Color = Color.Parse("#00ff00");
        square.Transform.Position = new(6, 0, 0);
        // Taken before the next Draw, so it has to show the square's new place and colour without
        // waiting for a frame.
        var photograph = Screen.Photograph()!;
        Draw();
        Assert.Equal(("204060", "000000"), (At(0, 0), At(6, 0)));
        square.Object.DestroyNow();
        Draw();
        Assert.Equal("204060", At(6, 0));
        // Reading into `picture` lets At examine the photograph. The square is already destroyed,
        // so this also shows that the photograph is a picture of its own.
        photograph.Read(new(0, 0, Screen.Width, Screen.Height), picture);
        Assert.Equal(("204060", "000000"), (At(0, 0), At(6, 0)));
        photograph.Destroy();
    }

    [Fact]
    public void Sliced_sprites_keep_their_corners_and_tiled_ones_repeat()
    {
        var texture = new Texture(4, 4, false);
        byte[] pixels = new byte[64];
        // The conditional picks the channel: 0, red, for the pixels on the rim and 1, green, for
        // the four in the middle. Alpha is set for all of them.
        for (int i = 0; i < 16; i++) (pixels[i * 4 + (i % 4 is 0 or 3 || i / 4 is 0 or 3 ? 0 : 1)], pixels[i * 4 + 3]) = (255, 255);
        texture.Write(new(0, 0, 4, 4), pixels);
        var frame = new Sprite(texture, new(0, 0, 4, 4), new(0.5f), 4, new(1));
        SpriteRenderer Frame(float x, DrawMode mode)
        {
            var renderer = new SceneObject("Frame").Add<SpriteRenderer>();
            (renderer.Sprite, renderer.Mode, renderer.Size) = (frame, mode, new(4, 4));
            renderer.Transform.Position = new(x, 0, 0);
            return renderer;
        }
        Frame(-5, DrawMode.Sliced);
        Frame(5, DrawMode.Tiled);
        Draw("slices.png");
        // The sliced frame spans -7 to -3. Its border stays one pixel, or 0.25 units, wide: 0.1
        // from the corner is red and 0.4 from it is green. Simply stretched, the border would be a
        // whole unit wide and both would be red.
        Assert.Equal(("ff0000", "00ff00", "00ff00"), (At(-6.9f, 1.9f), At(-6.6f, 1.6f), At(-5, 0)));
        // The tiles are one unit wide and start at 3, each with its own border: 5.1 is 0.1 into a
        // tile and red, while 4.5 and 6.5 are in the middle of theirs.
        Assert.Equal(("00ff00", "ff0000", "00ff00"), (At(4.5f, 0.5f), At(5.1f, 0.1f), At(6.5f, 1.5f)));
    }

    [Fact]
    public void Masks_hide_what_lies_outside_and_in_a_group_act_only_there()
    {
        SpriteMask Mask(Vector3 at, Transform? parent)
        {
            var mask = new SceneObject("Mask", parent).Add<SpriteMask>();
            // Four pixels at 2 per unit make the mask 2 units wide, half as wide as the squares it
            // cuts.
            mask.Sprite = new(Plain(Color.White), new(0, 0, 4, 4), new(0.5f), 2);
            mask.Transform.Position = at;
            return mask;
        }
        Mask(new(-6, 0, 0), null);
        Square(Color.Parse("#f00"), new(-5, 0, 0), 4).Mask = MaskMode.Inside;
        Square(Color.Parse("#00f"), new(-5, 0, 0), 4).Mask = MaskMode.Outside;
        Square(Color.Parse("#0f0"), new(-5, 3, 0), 1);
        var group = new SceneObject("Group").Add<SortingGroup>();
        Mask(new(5, 0, 0), group.Transform);
        Square(Color.Parse("#ff0"), new(5, 0, 0), 4, group.Transform).Mask = MaskMode.Inside;
        // This square is outside the group, so the group's mask does not count for it. The only
        // other mask is far to the left, and it stays hidden.
        Square(Color.Parse("#fff"), new(5, 4, 0), 2).Mask = MaskMode.Inside;
        Draw("masks.png");
        // The first mask covers -7 to -5 and both squares -7 to -3, so red shows inside, blue
        // beside it, and the square that has no mask mode shows whole.
        Assert.Equal(("ff0000", "0000ff", "00ff00"), (At(-5.5f, 0), At(-4, 0), At(-5, 3)));
        Assert.Equal(("ffff00", "000000", "000000"), (At(5.5f, 0), At(5, 1.5f), At(5, 4)));
    }

    [Fact]
    public void Six_colours_go_where_the_mask_says()
    {
        Library.MountGame();
        var grey = Texture.Of(8, 1, false, [.. Enumerable.Repeat((byte[])[99, 99, 99, 255], 7).SelectMany(part => part), 0, 0, 0, 255]);
        var mask = Texture.Of(8, 1, true, [255, 0, 0, 255, 0, 255, 0, 255, 0, 0, 255, 255, 255, 255, 0, 255, 255, 0, 255, 255, 0, 255, 255, 255, 0, 0, 0, 255, 255, 255, 0, 255]);
        var material = new Material { Shader = "Sprites/6 Color Mask RT" };
        material.Set("_CMTex", mask);
        string[] names = ["_SkinColor", "_HairColor", "_EyeColor", "_BaseColor", "_TrimColor", "_AccessoryColor"];
        string[] colors = ["#e0a080", "#40a040", "#4060e0", "#e0c040", "#a040c0", "#40c0c0"];
        for (int i = 0; i < 6; i++) material.Set(names[i], Color.Parse(colors[i]));
        // At half a pixel per unit each of the 8 pixels is 2 units wide, so their centres lie at
        // -7, -5 and so on up to 7, which is where the checks look.
        var renderer = new SceneObject("Figure").Add<SpriteRenderer>();
        (renderer.Sprite, renderer.Material) = (new(grey, new(0, 0, 8, 1), new(0.5f), 0.5f), material);
        Draw("six.png");
        for (int i = 1; i < 6; i++) AssertNear(colors[i], At(i * 2 - 7, 0));
        AssertNear("#d8a683", At(-7, 0));
        // 0x63 is 99, the grey of the source: the pixel at 5 keeps its own colour.
        AssertNear("#636363", At(5, 0));
        AssertNear("#2d1f36", At(7, 0));
    }

    /// <summary>
    /// Measures the distance between colours whose channels run from 0 to 1, so 0.05 allows about
    /// 12 of 255 steps in a single channel. It is for results that rounding in a shader can shift.
    /// </summary>
    static void AssertNear(string expected, string seen)
    {
        var (a, b) = (Color.Parse(expected), Color.Parse("#" + seen));
        Assert.True(Vector4.Distance(a.ToVector(), b.ToVector()) < 0.05f, $"expected {expected}, saw #{seen}");
    }

    [Fact]
    public void A_stacked_camera_draws_its_layers_over_the_base_with_the_same_view()
    {
        // The two masks split the scene, so each square is drawn by just one of the cameras.
        var over = new SceneObject("UI Camera").Add<Camera>();
        (camera.Mask, over.Mask, over.ViewFrom) = (Layers.Mask("Default"), Layers.Mask("UI"), camera);
        camera.Stack.Add(over);
        Square(Color.Parse("#f00"), new(0, 0, -5), 4);
        // Farther away than the red square and yet shown over it, because the stacked camera draws
        // after the base.
        var front = Square(Color.Parse("#0f0"), new(1, 0, 5), 2);
        front.Object.Layer = Layers.Find("UI");
        camera.Transform.WorldPosition = new(1, 0, -10);
        camera.Size = 4;
        Draw("stacked.png");
        // The position and the size were changed on the base camera alone, so the values 1 and 4
        // on the other one must have been taken over from it.
        Assert.Equal(("00ff00", "ff0000", 1f, 4f), (At(1, 0), At(-1, 0), over.Transform.WorldPosition.X, over.Size));
        // With the base switched off, the stacked camera still draws its own layer with the same
        // view, and only the red square is missing.
        camera.Enabled = false;
        Draw();
        Assert.Equal(("00ff00", "000000"), (At(1, 0), At(-1, 0)));
    }

    [Fact]
    public void A_camera_fills_a_texture_that_another_shows_in_the_same_frame()
    {
        var screen = new Texture(32, 32);
        var inner = new SceneObject("Inner").Add<Camera>();
        (inner.Target, inner.Mask, inner.Size, inner.Background) = (screen, Layers.Mask("RenderTextures"), 1, Color.Clear);
        // The inner scene lies 100 units to the side, where the main camera does not see it.
        inner.Transform.Position = new(100, 0, -10);
        Square(Color.Parse("#08f"), new(100, 0.5f, 0), 1).Object.Layer = Layers.Find("RenderTextures");
        var shown = new SceneObject("Shown").Add<SpriteRenderer>();
        shown.Sprite = new(screen, new(0, 0, 32, 32), new(0.5f), 8);
        // A single frame has to be enough, so the texture must be filled before the main camera
        // draws the sprite that shows it.
        Draw("target.png");
        // The inner view is 2 units high and shown 4 units high. So (0, 1) shows the height 0.5,
        // inside the blue square, and (0, -1) the empty lower half.
        Assert.Equal(("0088ff", "000000"), (At(0, 1), At(0, -1)));
        byte[] read = new byte[4];
        // Rows count from the bottom here: row 24 of 32 is in the upper half, where the blue
        // square is.
        screen.Read(new(16, 24, 1, 1), read);
        Assert.Equal([0, 0x88, 255, 255], read);
    }

    [Theory]
    [InlineData(0, false)]
    [InlineData(2, false)]
    [InlineData(0, true)]
    public void A_camera_fills_a_part_of_the_window_and_leaves_the_rest(int smoothing, bool isClear)
    {
        // Larger than the window, so red is what shows where the second camera leaves the picture
        // alone.
        Square(Color.Parse("#f00"), new(0, 0, 0), 40);
        var stage = new SceneObject("Stage").Add<Camera>();
        (stage.Part, stage.Size, stage.Smoothing, stage.Background) = (new(0.5f, 0, 0.5f, 0.5f), 1, smoothing, isClear ? Color.Clear : Color.Black);
        stage.Transform.Position = new(100, 0, -10);
        Square(Color.Parse("#08f"), new(100, 0.5f, 0), 1);
        Draw("part.png");
        // The window is 20 units wide and 10 high; the stage shows 4 and 2 of its own in the lower right quarter.
        Assert.Equal(("0088ff", isClear ? "ff0000" : "000000", "ff0000", "ff0000"), (At(5, -1), At(5, -4), At(5, 1), At(-1, -1)));
    }

    [Fact]
    public void Clip_areas_can_be_soft_and_rotated()
    {
        new SceneObject("Clipped").Add<ClippedArea>();
        Draw("clips.png");
        // The last point lies inside the inner area, which reaches up to 9, but above the outer
        // one, which ends at 2: nested clips leave only what they have in common.
        Assert.Equal(("ffffff", "000000", "000000"), (At(-5, 0), At(-7.5f, 0), At(-5, 2.5f)));
        // The area begins at 1 and is 2 units soft, so at x = 2 the white has risen to a half.
        AssertNear("#808080", At(2, 0));
        // The turned square reaches 2.12 units from its centre along the axes. The point (8.5,
        // 1.5) would be the corner of an upright one and is now outside.
        Assert.Equal(("ffffff", "000000"), (At(7, 0), At(8.5f, 1.5f)));
    }

    sealed class ClippedArea : Drawable
    {
        public override void Draw(Painter painter)
        {
            void Fill(Matrix3x2 place, Rect area, Vector2 softness)
            {
                painter.PushClip(place, area, softness);
                // The quad is far larger than the window, so that only the clips give it a shape.
                painter.Quad(Matrix3x2.Identity, new(-20, -20, 40, 40), Texture.White, new(0, 0, 1, 1), Color.White);
                painter.PopClip();
            }
            painter.PushClip(Matrix3x2.Identity, new(-10, -2, 20, 4), default);
            Fill(Matrix3x2.Identity, new(-7, -9, 4, 18), default);
            Fill(Matrix3x2.Identity, new(1, -9, 3, 18), new(2, 0));
            Fill(Matrix3x2.CreateRotation(MathF.PI / 4, new(7, 0)), new(5.5f, -1.5f, 3, 3), default);
            painter.PopClip();
        }
    }

    [Fact]
    public void Shaders_draw_silhouettes_lines_and_lights()
    {
        Library.MountGame();
        camera.Background = Color.Parse("#444");
        var square = Square(Color.Parse("#300"), new(-6, 0, 0));
        square.Material = new() { Shader = "Sprites/White" };
        var lined = Square(Color.Parse("#300"), new(0, 0, 0), 4);
        var margin = new Texture(16, 16, false);
        // Fills the middle 8 by 8 pixels and leaves a clear margin of 4 around them, because an
        // outline needs room inside the sprite.
        margin.Write(new(4, 4, 8, 8), [.. Enumerable.Repeat((byte[])[0, 0, 80, 255], 64).SelectMany(part => part)]);
        lined.Sprite = new(margin, new(0, 0, 16, 16), new(0.5f), 4);
        lined.Material = new() { Shader = "Unlit/SpriteOutline" };
        lined.Override("_Outline", 2);
        lined.Override("_OutlineColor", Color.Parse("#ff0"));
        var lights = new Material { Shader = "Screen/FakeLights" };
        lights.Set("_FakeLightProbePositionRadius", [new(6, 0, 2, 2), new(6, 4, 2, 1)]);
        lights.Set("_FakeLightProbeColorIntensity", [new(0, 1, 0, 0.5f), new(1, 0, 0, 1)]);
        lights.Set("_FakeLightProbeRotationFalloff", [default, new(0, 0, 1, 0)]);
        lights.Set("_FakeLightProbeCenter", new Vector4[2]);
        lights.Set("_FakeLightProbeCount", 2);
        void Light(Camera drawn) => drawn.Cover(lights);
        // AfterDraw is shared by the cameras of the process, so the callback must be removed
        // before other tests draw.
        Camera.AfterDraw.Add(Light);
        Draw("shaders.png");
        Camera.AfterDraw.Remove(Light);
        // At 4 pixels per unit the filled part ends at 1 and the outline of 2 pixels at 1.5. So
        // 1.3 is yellow and 1.8 is background again.
        Assert.Equal(("ffffff", "000050", "ffff00", "444444"), (At(-6, 0), At(0, 0), At(1.3f, 0), At(1.8f, 0)));
        // The light adds half of full green to the background: 0x44 + 0x80 = 0xc4.
        AssertNear("#44c444", At(6, 0));
        Assert.Equal("440000", At(6, 4));
    }

    [Fact]
    public void A_broken_shader_logs_one_error_and_the_default_one_is_drawn()
    {
        string folder = Directory.CreateTempSubdirectory().FullName;
        Directory.CreateDirectory(Path.Combine(folder, "Shaders"));
        // Returns a name that is declared nowhere, so compiling has to fail.
        File.WriteAllText(Path.Combine(folder, "Shaders", "Torn.glsl"), "vec4 paint() { return nothing; }");
        Library.Mount(folder);
        var square = Square(Color.Parse("#f00"), new(0, 0, 0));
        square.Material = new() { Shader = "Torn" };
        // Runs the frames directly, since Draw would fail on the expected message. The second
        // frame shows that the error is not logged again.
        host.RunFrame(0.02f);
        host.RunFrame(0.02f);
        Library.Unmount(folder);
        Assert.Contains("shader 'Torn'", Assert.Single(faults));
        // Emptied so that the Draw below passes only if the broken shader causes no further
        // message.
        faults.Clear();
        Draw();
        Assert.Equal("ff0000", At(0, 0));
    }

    [Fact]
    public void Smoothing_and_effects_act_on_the_finished_picture()
    {
        Library.MountGame();
        new SceneObject("Volume").Add<PostVolume>().Profile = new() { Effects = { new() { Kind = PostEffectKind.Bloom }, new() { Kind = PostEffectKind.Vignette } } };
        var profile = Scenes.First<PostVolume>()!.Profile!;
        profile.Effects[0].Get(PostParameterName.Intensity).Number = 2;
        profile.Effects[0].Get(PostParameterName.Threshold).Number = 0.5f;
        profile.Effects[1].Get(PostParameterName.Intensity).Number = 0.5f;
        var square = Square(Color.White, new(0, 0, 0), 3);
        // Turned a little, so that its edges cross pixels and smoothing has something to do.
        square.Transform.Angles = new(0, 0, 10);
        (camera.PostEffects, camera.Smoothing, camera.HalfFloat) = (true, 2, true);
        Draw("effects.png");
        Assert.Equal("ffffff", At(0, 0));
        // The square's edge is at about 1.5 on this line, so light at 2.2 can only come from the
        // bloom.
        Assert.NotEqual("000000", At(2.2f, 0));
        // Without effects, smoothing alone must leave the flat areas exactly in their colours.
        profile.Effects.Clear();
        camera.Background = Color.Parse("#336699");
        Draw("smooth.png");
        Assert.Equal(("ffffff", "336699"), (At(0, 0), At(5, 0)));
    }

    [Fact]
    public void Lines_meshes_trails_and_particles_are_drawn()
    {
        var line = new SceneObject("Line").Add<LineRenderer>();
        (line.Points, line.Width, line.Colors) = ([new(-9, -4), new(-7, 4), new(-5, -4)], 0.5f, [Color.Parse("#f00"), Color.Parse("#00f")]);
        var mesh = new SceneObject("Mesh").Add<MeshRenderer>();
        mesh.SetMesh([new(-3, -3, 0, 0, 0xff00ff00), new(-1, -3, 0, 0, 0xff00ff00), new(-2, 3, 0, 0, 0xff00ff00)], [0, 1, 2]);
        // The tint halves the green of the vertices, so ff becomes 80.
        mesh.Color = new(1, 0.5f, 1);
        var trail = new SceneObject("Trail").Add<TrailRenderer>();
        trail.Color = Color.Parse("#ff0");
        var fountain = new SceneObject("Fountain").Add<ParticleSystem>();
        (fountain.Rate, fountain.Speed, fountain.Gravity, fountain.Spread, fountain.Size, fountain.Lifetime) = (200, new(5, 7), 9.81f, 30, new(0.4f), new(1));
        fountain.Transform.Position = new(7, -4, 0);
        Debug.Line(new(-10, 4.5f), new(10, 4.5f), Color.White, 10);
        for (int i = 0; i < 40; i++)
        {
            // Places the trail on a sine curve. At i = 20 it passes (2, sin(4) * 2), the very
            // point checked below.
            trail.Transform.Position = new(i * 0.1f, MathF.Sin(i * 0.2f) * 2, 0);
            host.RunFrame(0.02f);
        }
        Draw("others.png");
        Assert.Equal(("008000", "ffff00"), (At(-2, 0), At(2, MathF.Sin(4) * 2)));
        // Only compared with black, as the line blends from red to blue along its length; the
        // particles are treated in the same way.
        Assert.NotEqual("000000", At(-8, 0));
        Assert.NotEqual("000000", At(7, -3.5f));
        Assert.Equal("ffffff", At(0, 4.46f));
    }

    [Fact]
    public void A_renderer_that_is_enabled_again_returns_to_its_place_in_the_draw_order()
    {
        var group = new SceneObject("Group");
        group.Add<SortingGroup>();
        // The three lie at the same place and depth, so only the order in which they were made
        // decides: later ones cover earlier ones, and the group counts as one member with its own
        // order inside.
        var (low, high, outside) = (Square(Color.Parse("#FF0000"), default, 2, group.Transform), Square(Color.Parse("#00FF00"), default, 2, group.Transform), Square(Color.Parse("#0000FF"), default));
        string Shown()
        {
            Draw();
            return At(0, 0);
        }
        Assert.Equal("0000ff", Shown());
        outside.Object.IsActive = false;
        Assert.Equal("00ff00", Shown());
        high.Enabled = false;
        Assert.Equal("ff0000", Shown());
        low.Enabled = false;
        Assert.Equal("000000", Shown());
        high.Enabled = true;
        // Draws in between, so that the lower square returns in a later frame than the higher one
        // and must still go beneath it.
        Draw();
        low.Enabled = true;
        Assert.Equal("00ff00", Shown());
        outside.Object.IsActive = true;
        Assert.Equal("0000ff", Shown());
    }

    [Fact]
    public void A_card_draws_eight_textures_in_one_batch_and_the_processor_the_same_picture_with_one_in_each()
    {
        // The sides are 4, 5 and 6 in turn, so that textures of different sizes have to share a
        // batch.
        var pages = Enumerable.Range(0, 9).Select(static i => Plain(new(i / 8f, 1 - i / 8f, i % 2), i % 3 + 4)).ToArray();
        var squares = Enumerable.Range(0, 16).Select(static i => Square(Color.White, new(i - 8, 0, 0), 1.5f)).ToArray();
        var painter = Painter.Current;
        int usual = painter.MostTextures;
        // Limits the textures in a batch to `most`, gives the squares the first `pictures`
        // textures in turn, and returns the number of batches needed.
        int Count(int most, int pictures)
        {
            painter.MostTextures = most;
            for (int i = 0; i < squares.Length; i++) squares[i].Sprite = new(pages[i % pictures], new(0, 0, 4, 4), new(0.5f), 3);
            Draw();
            return painter.BatchCount;
        }
        try
        {
            // With one texture for each batch and neighbours that always differ, every one of the
            // 16 squares needs its own batch.
            Assert.Equal((1, 16), (Count(1, 1), Count(1, 8)));
            byte[] before = picture;
            // Evaluated from left to right, so the eight textures come last and leave the picture
            // to compare with `before`, which shows the same scene. Nine textures exceed the limit
            // of eight and need more than one batch.
            Assert.Equal((1, true, 1), (Count(8, 1), Count(8, 9) > 1, Count(8, 8)));
            Assert.Equal(before, picture);
        }
        finally { painter.MostTextures = usual; }
    }

    /// <summary>Textures that earlier tests have left must not be collected during the present one.</summary>
    void ForgetEarlierTests()
    {
        // Unreferenced textures are first found by the collector and finalized; the frame
        // afterwards gives the engine an occasion to delete them.
        GC.Collect();
        GC.WaitForPendingFinalizers();
        host.RunFrame(0.02f);
    }

    [Fact]
    public void Textures_without_references_are_deleted_on_the_GPU()
    {
        ForgetEarlierTests();
        long before = Texture.TotalBytes;
        Fill();
        // Four textures of 256 by 256 pixels with 4 bytes each, 1 MiB in all, have to be counted
        // before the test can show that they go.
        Assert.True(Texture.TotalBytes >= before + 4 * 256 * 256 * 4);
        GC.Collect();
        GC.WaitForPendingFinalizers();
        host.RunFrame(0.02f);
        Assert.True(Texture.TotalBytes <= before);
        var kept = Plain(Color.White, 64);
        // Destroying takes the texture out of the count at once, with neither a collection nor a
        // frame.
        kept.DestroyNow();
        Assert.True(Texture.TotalBytes <= before);

        // Not inlined, because otherwise a reference could live on in the test's own stack frame
        // and keep a texture from being collected.
        [System.Runtime.CompilerServices.MethodImpl(System.Runtime.CompilerServices.MethodImplOptions.NoInlining)]
        static void Fill()
        {
            for (int i = 0; i < 4; i++) Plain(Color.White, 256);
        }
    }

    [Fact]
    public void A_texture_destroyed_before_it_was_drawn_frees_its_memory()
    {
        const int side = 4096;
        byte[] white = new byte[side * side * 4];
        Array.Fill(white, (byte)255);
        var made = Texture.Of(side, side, true, white);
        var read = Texture.Decode(Texture.ToPng(white, side, side));
        read.Unpack();
        long before = Environment.WorkingSet;
        made.DestroyNow();
        read.DestroyNow();
        // The memory is freed on another thread.
        Assert.True(SpinWait.SpinUntil(() => before - Environment.WorkingSet > side * side * 6L, 5000));
        // Keeps both objects reachable during the wait, so that the memory is freed by DestroyNow
        // and not by their collection.
        GC.KeepAlive((made, read));
    }

    [Fact]
    public void Pictures_that_are_too_large_together_stay_clear_until_there_is_room()
    {
        const int side = 1024;                   // one is far more than earlier tests may leave
        byte[] white = new byte[side * side * 4];
        Array.Fill(white, (byte)255);
        byte[] file = Texture.ToPng(white, side, side);
        ForgetEarlierTests();
        long most = Texture.MostBytes, before = Texture.TotalBytes;
        var textures = new List<Texture>();
        // Leaves room for two and a half of these textures, so that two of the four fit.
        Texture.MostBytes = before + side * side * 4 * 5 / 2;
        try
        {
            for (int i = 0; i < 4; i++)
            {
                var shown = new SceneObject("Shown").Add<SpriteRenderer>();
                shown.Transform.Position = new(i * 2 - 3, 0, 0);
                textures.Add(Texture.Decode(file));
                shown.Sprite = new(textures[i], new(0, 0, side, side), new(0.5f), side);
                // The pauses give the decoding time, and handling one texture after another
                // settles which two find room.
                for (int frame = 0; frame < 10; frame++, Thread.Sleep(5)) host.RunFrame(0.02f);
            }
            // One warning for each of the two textures that did not fit, and no repetition in the
            // many frames.
            Assert.Equal(2, faults.Count);
            Assert.Contains("too large", faults[0]);
            faults.Clear();
            Draw();
            Assert.InRange(Texture.TotalBytes, before + 1, Texture.MostBytes);
            Assert.Equal(("ffffff", "000000"), (At(-3, 0), At(3, 0)));

            // Destroying the first two makes room for the others, which have to appear without
            // being assigned again.
            textures[0].DestroyNow();
            textures[1].DestroyNow();
            for (int frame = 0; frame < 10; frame++, Thread.Sleep(5)) host.RunFrame(1);
            Draw();
            Assert.Equal("ffffff", At(3, 0));
        }
        finally
        {
            Texture.MostBytes = most;
            textures.ForEach(static texture => texture.DestroyNow());
        }
    }

    [Fact]
    public void A_large_texture_is_halved_while_it_is_drawn_small_and_restored_when_drawn_large()
    {
        const int side = 1024;
        byte[] stripes = new byte[side * side * 4];    // red and blue columns, which look different only at full resolution
        // The offset is 0 for even pixels and 2 for odd ones, so red and blue alternate. As the
        // width is even, this gives whole columns.
        for (int i = 0; i < stripes.Length; i += 4) (stripes[i + i / 4 % 2 * 2], stripes[i + 3]) = (255, 255);
        ForgetEarlierTests();
        long before = Texture.TotalBytes, most = Texture.MostBytes;
        var texture = Texture.Decode(Texture.ToPng(stripes, side, side), false, true);
        var renderer = new SceneObject("Shown").Add<SpriteRenderer>();
        renderer.Sprite = new(texture, new(0, 0, side, side), new(0.5f), side);
        try
        {
            Wait(static size => size is > 0 and < side * side * 4);
            // Halving mixes a red with a blue column, and their mean is 800080.
            Assert.Equal("800080", At(0, 0));

            // At 200 units for 1024 pixels a column is about two screen pixels wide, so the full
            // resolution is needed.
            renderer.Transform.Scale = new(200, 200, 1);
            // Allows just the plain pixels, while the whole texture counts for more than that.
            Texture.MostBytes = before + side * side * 4;
            Assert.False(Wait(static size => size > side * side * 4, 30));
            Assert.Equal("800080", At(0, 0));            // without room for more it stays as it is

            Texture.MostBytes = most;
            Assert.True(Wait(static size => size > side * side * 4));
            // Either colour will do, depending on the column under the point. A pure one proves
            // that the full resolution is back.
            Assert.True(At(0, 0) is "ff0000" or "0000ff", At(0, 0));
            renderer.Transform.Scale = Vector3.One;
            Assert.True(Wait(static size => size < side * side * 4));
        }
        finally
        {
            Texture.MostBytes = most;
            texture.DestroyNow();
        }

        // It is decoded on another thread.
        bool Wait(Func<long, bool> isReached, int longest = 2000)
        {
            for (int i = 0; i < longest && !isReached(Texture.TotalBytes - before); i++, Thread.Sleep(5)) host.RunFrame(1);
            Draw();
            return isReached(Texture.TotalBytes - before);
        }
    }

    [Fact]
    public void A_group_that_takes_turns_always_shows_where_it_stands_and_sometimes_how_it_looks()
    {
        var group = new SceneObject("Figure").Add<SortingGroup>();
        var square = Square(new(1, 0, 0), default, 2, group.Transform);
        group.Turns = 3;
        Draw();
        Draw();
        Draw();
        // Counts the frames that show the look of an earlier one. The colour changes in each
        // frame, so if the look were renewed every third frame, one frame in three would show the
        // wrong colour, 4 of 12.
        int late = 0;
        for (int i = 0; i < 12; i++)
        {
            square.Color = i % 2 == 0 ? Color.Black : Color.White;
            // The group moves in each frame, and the check looks at its new place, which has to be
            // right even when the look is an old one.
            group.Transform.Position = new(i % 5 - 2, 0, 0);
            Draw();
            string seen = At(i % 5 - 2, 0);
            Assert.Contains(seen, (string[])["ff0000", "000000"]);
            if (seen != (i % 2 == 0 ? "000000" : "ff0000")) late++;
        }
        Assert.InRange(late, 2, 8);
        Square(new(0, 1, 0), new(0, 0, -1), 1, group.Transform);      // what is new shows at once
        Draw();
        Assert.Equal("00ff00", At(group.Transform.Position.X, 0));
    }

    [Fact]
    public void A_texture_with_Redraw_is_halved_while_it_is_drawn_small_and_redrawn_when_drawn_large()
    {
        const int side = 1024;
        int drawn = 0;
        Texture texture = null!;
        // Paint uses the variable itself, which is why it is declared before the texture is made.
        texture = new Texture(side, side, mipmaps: true) { Redraw = Paint };
        Paint();
        var renderer = new SceneObject("Shown").Add<SpriteRenderer>();
        renderer.Sprite = new(texture, new(0, 0, side, side), new(0.5f), side);
        Wait();
        long small = Texture.TotalBytes;
        // Still painted once: halving works from the picture that is there and does not call
        // Redraw.
        Assert.Equal((1, "ff0000"), (drawn, At(0, 0)));

        renderer.Transform.Scale = new(200, 200, 1);
        Wait();
        Assert.Equal((2, "ff0000"), (drawn, At(0, 0)));
        // A texture halved to 512 has a quarter of the bytes, so going back to 1024 adds at least
        // three bytes for each full pixel.
        Assert.InRange(Texture.TotalBytes, small + side * side * 3, long.MaxValue);
        texture.DestroyNow();

        void Paint()
        {
            drawn++;
            var painter = new SceneObject("Painter", null, false).Add<Camera>();
            (painter.Target, painter.Background) = (texture, new(1, 0, 0));
            // Draws an empty list, so the camera's red background is all that reaches the texture.
            painter.DrawNow([]);
            painter.Object.DestroyNow();
            texture.EndDrawing();
        }

        void Wait()
        {
            for (int i = 0; i < 30; i++, Thread.Sleep(5)) host.RunFrame(1);
            Draw();
        }
    }

    [Fact]
    public void An_unused_texture_is_freed_and_loaded_again_unless_it_was_drawn_into()
    {
        const int side = 256;
        byte[] red = new byte[side * side * 4], blue = new byte[side * side * 4];
        for (int i = 0; i < red.Length; i += 4) (red[i], red[i + 3], blue[i + 2], blue[i + 3]) = (255, 255, 255, 255);
        var (read, changed) = (Texture.Decode(Texture.ToPng(red, side, side)), Texture.Decode(Texture.ToPng(red, side, side)));
        SpriteRenderer Show(Texture texture, float x)
        {
            var renderer = new SceneObject("Shown").Add<SpriteRenderer>();
            (renderer.Sprite, renderer.Transform.Position) = (new(texture, new(0, 0, side, side), new(0.5f), side / 2), new(x, 0, 0));
            return renderer;
        }
        var (left, right) = (Show(read, -2), Show(changed, 2));
        Draw();
        // Replaces the red with blue, so the pixels no longer match the file that the texture was
        // decoded from.
        changed.Write(new(0, 0, side, side), blue);
        Wait();                                    // until the textures of other tests are gone
        long before = Texture.TotalBytes;
        Wait();
        // Both are in use, so waiting alone must not free anything.
        Assert.Equal(before, Texture.TotalBytes);

        (left.Enabled, right.Enabled) = (false, false);
        Wait();
        // Exactly one texture less: the blue one has no file to be loaded from again and has to
        // stay.
        Assert.Equal(before - side * side * 4, Texture.TotalBytes);
        (left.Enabled, right.Enabled) = (true, true);
        // A single Draw has to show both again, so the freed texture must be loaded within that
        // frame.
        Draw();
        Assert.Equal(("ff0000", "0000ff"), (At(-2, 0), At(2, 0)));

        void Wait()
        {
            for (double end = host.Clock.Real + 30; host.Clock.Real < end;) host.RunFrame(1);
        }
    }

    [Fact]
    public void A_texture_keeps_its_colours_when_saved_and_loaded()
    {
        var texture = new Texture(3, 2, false);
        byte[] pixels = [255, 0, 0, 255, 0, 128, 0, 128, 0, 0, 0, 0, 1, 2, 3, 255, 9, 8, 7, 255, 64, 64, 64, 64];
        texture.Write(new(0, 0, 3, 2), pixels);
        var back = Texture.Decode(texture.ToPng(), false);
        byte[] read = new byte[24];
        back.Read(new(0, 0, 3, 2), read);
        Assert.Equal(pixels, read);
        back.Read(new(1, 1, 1, 1), read);
        // The point (1, 1) is pixel 1 * 3 + 1 = 4, counted from zero. Only its 4 bytes are
        // compared, as the rest of the buffer still holds the earlier read.
        Assert.Equal([9, 8, 7, 255], read[..4]);
        // Column 2 plus a width of 2 passes the texture's width of 3.
        Assert.Throws<ArgumentOutOfRangeException>(() => texture.Write(new(2, 0, 2, 1), pixels));
        Assert.Throws<ArgumentOutOfRangeException>(() => new Texture(9000, 1));
        Assert.Throws<FormatException>(() => Texture.Decode("no picture"u8.ToArray()));
    }

    [Fact]
    public void A_texture_drawn_much_smaller_shows_its_average_colour()
    {
        byte[] pixels = new byte[63 * 64 * 4];
        // A checkerboard of red and blue, by the parity of column plus row. The odd width of 63
        // cannot be halved evenly, which would shift a careless average.
        for (int i = 0; i < 63 * 64; i++) (pixels[i * 4 + (i % 63 + i / 63) % 2 * 2], pixels[i * 4 + 3]) = (255, 255);
        var small = new SceneObject("Small").Add<SpriteRenderer>();
        // 63 pixels at 40 per unit take about 16 pixels on the screen, so roughly four by four go
        // into one.
        small.Sprite = new(Texture.Decode(Texture.ToPng(pixels, 63, 64), true, true), new(0, 0, 63, 64), new(0.5f), 40);
        Draw("mean.png");
        AssertNear("#800080", At(0, 0));
        AssertNear("#800080", At(0.5f, 0.5f));
    }

    [Fact]
    public void A_repeating_texture_fills_an_area_larger_than_itself()
    {
        string folder = Directory.CreateTempSubdirectory("everglow").FullName;
        byte[] halves = Texture.ToPng([.. Enumerable.Range(0, 8).SelectMany(i => i < 4 ? new byte[] { 255, 0, 0, 255 } : [0, 0, 255, 255])], 8, 1);
        foreach (string name in new[] { "once", "again" }) File.WriteAllBytes(Path.Combine(folder, name + ".png"), halves);
        // The area of 16 by 4 is twice as wide as the texture's 8 pixels, and at 4 per unit the
        // sprite spans -2 to 2.
        File.WriteAllText(Path.Combine(folder, "sprites.xml"), "<Sprites PixelsPerUnit='4'><Sprite name='once' area='0 0 16 4'/><Sprite name='again' area='0 0 16 4' repeat='true'/></Sprites>");
        Library.Mount(folder);
        try
        {
            var sprite = new SceneObject("Stripes").Add<SpriteRenderer>();
            string Look(string name)
            {
                sprite.Sprite = Library.Load<Sprite>(name);
                Draw();
                return $"{At(-1.5f, 0)} {At(0.5f, 0)} {At(1.5f, 0)}";
            }
            // At 0.5 the sprite is at pixel 10, beyond the texture, so its last column, blue, goes
            // on.
            Assert.Equal("ff0000 0000ff 0000ff", Look("once"));
            // Repeated, pixel 10 becomes 10 - 8 = 2, which is red, and pixel 14 becomes 6, which
            // is blue.
            Assert.Equal("ff0000 ff0000 0000ff", Look("again"));
        }
        finally
        {
            Library.Unmount(folder);
            Directory.Delete(folder, true);
        }
    }

    [Fact]
    public void A_flipped_sprite_turns_about_its_pivot()
    {
        var sprite = new SceneObject("Flag").Add<SpriteRenderer>();
        // The pivot is on the left edge, so the two pixels cover 0 to 2, with red next to the
        // pivot.
        sprite.Sprite = new(Texture.Of(2, 1, false, [255, 0, 0, 255, 0, 0, 255, 255]), new(0, 0, 2, 1), new(0, 0.5f), 1);
        Draw();
        Assert.Equal(("000000", "ff0000", "0000ff"), (At(-0.5f, 0), At(0.5f, 0), At(1.5f, 0)));
        sprite.FlipX = true;
        Draw();
        // Mirrored about the pivot and not about its middle, the sprite covers -2 to 0, and red is
        // still next to the pivot.
        Assert.Equal(("000000", "ff0000", "0000ff"), (At(0.5f, 0), At(-0.5f, 0), At(-1.5f, 0)));
    }
}
