/*
 * Checks the textures that FakeSprite paints for simple shapes: when they are shared, how many
 * appear in a frame, which pixels they contain and when a new colour needs a new one. Make
 * prepares a shape and Shown gives the renderer on which the result appears. The texture count is
 * static, so each test destroys its shapes at the end and leaves nothing for the next one to
 * count.
 */
using System.Numerics;
using Everglow.Engine.Core;
using Everglow.Engine.Graphics;
using Everglow.Engine.Scene;
using Everglow.World;
using static Everglow.World.FakeSprite;

namespace Everglow.Client.Tests.World;

public sealed class FakeSpriteTests
{
    static readonly Cut slice = new() { color = Color.Clear, width = 0.5f };

    readonly Host host = new(HostOptions.Headless);

    static FakeSprite Make(Action<FakeSprite>? set = null)
    {
        // The object becomes active only after the settings have been made, so the shape starts
        // with its final look.
        var it = new SceneObject("shape") { IsActive = false };
        it.Add<SpriteRenderer>();
        var shape = it.Add<FakeSprite>();
        set?.Invoke(shape);
        it.IsActive = true;
        return shape;
    }

    static SpriteRenderer Shown(FakeSprite shape) => shape.Object.Get<SpriteRenderer>()!;

    [Fact]
    public void Shapes_that_look_alike_share_a_texture_until_the_last_one_is_gone()
    {
        // Radius and rotation of a plain square do not enter the texture. The radius (3, 1) shows
        // in the size of the renderer instead, as 6 by 2.
        FakeSprite[] plain = [Make(Now), Make(static it => { Now(it); it.radius = new(3,
            1); }), Make(static it => { Now(it); it.rotation = 45; })];
        Assert.Single(plain.Select(static it => Shown(it).Sprite!.Texture).Distinct());
        Assert.Equal(new(6, 2), Shown(plain[1]).Size);

        FakeSprite[] cut = [Make(static it => { Now(it); it.cuts = [slice]; }), Make(static it => { Now(it); (it.cuts,
            it.radius) = ([slice], new(3, 1)); })];
        // With a cut the proportions do matter, so the same slice on a different radius needs a
        // texture of its own.
        Assert.NotSame(Shown(cut[0]).Sprite!.Texture, Shown(cut[1]).Sprite!.Texture);

        // One texture for the three plain shapes and one for each cut shape. Destroying the first
        // plain shape changes nothing, because two others still use its texture.
        Assert.Equal(3, TextureCount);
        plain[0].Object.DestroyNow();
        Assert.Equal(3, TextureCount);
        foreach (var it in plain.Concat(cut)) it.Object.DestroyNow();
        Assert.Equal(0, TextureCount);

        static void Now(FakeSprite it) => it.deferGeneration = false;
    }

    [Fact]
    public void New_looks_appear_four_in_a_frame_and_known_ones_at_once()
    {
        // Twenty shapes have ten looks, since the last ten share falloff 0 with the first. Two
        // frames paint four looks each. The third paints the remaining two, and the ten with a
        // known look follow without counting: 8 + 2 + 10 = 20.
        var shapes = Enumerable.Range(0, 20).Select(static i => Make(it => it.falloff = i < 10 ? i : 0)).ToArray();
        Assert.Equal([4, 8, 20], Enumerable.Range(0, 3).Select(_ =>
        {
            host.RunFrame(0.02f);
            return shapes.Count(static it => Shown(it).Sprite != null);
        }));

        var late = Make();
        host.RunFrame(0.02f);
        Assert.NotNull(Shown(late).Sprite);
        foreach (var it in shapes.Append(late)) it.Object.DestroyNow();
    }

    [Theory]
    [InlineData("square", 0.9f, 0.9f, "FFFFFFFF")]
    [InlineData("disc", 0.9f, 0.9f, "00000000")]
    [InlineData("fading disc", 0.5f, 0, "7C7C7C7C")]
    [InlineData("beam", -0.9f, 0, "F2F2F2F2")]
    [InlineData("beam", 0.98f, 0, "04040404")]
    [InlineData("sliced", 0, 0, "00000000")]
    [InlineData("sliced", 0, 0.9f, "FFFFFFFF")]
    [InlineData("painted", 0, 0, "0000FFFF")]
    [InlineData("painted", 0.9f, 0.9f, "FF0000FF")]
    [InlineData("turned", 0.9f, 0, "FFFFFFFF")]
    [InlineData("turned", 0, 0.9f, "FFFFFFFF")]
    [InlineData("turned", 0.8f, 0.8f, "00000000")]
    public void Shapes_fade_and_are_cut(string look, float x, float y, string expected)
    {
        var shape = Make(it =>
        {
            if (look is "disc" or "fading disc" or "turned") it.form = SpriteForm.Ellipse;
            if (look is "fading disc" or "beam") it.falloff = 1;
            if (look == "beam") it.falloffOrigin = new(0, 0.5f);
            if (look == "sliced") it.cuts = [slice];
            // The later cut wins where they cross.
            if (look == "painted")
                (it.color, it.cuts) = (Color.Parse("red"), [slice with { rotation = 90 }, slice with { color = Color.Parse("blue") }]);
            if (look == "turned") (it.radius, it.rotation) = (new(2, 1), 90);
        });
        byte[] pixels = new byte[64 * 64 * 4];
        Paint(shape.BuildKey(), pixels);
        // Maps -1..1 to the 64 columns and rows: 0.5 becomes (0.5 + 1) * 32 = 48. A coordinate of
        // 1 would give 64, hence the limit of 63.
        int column = Math.Min((int)((x + 1) * 32), 63), row = Math.Min((int)((y + 1) * 32), 63);
        var found = pixels.AsSpan((row * 64 + column) * 4, 4);
        // Each channel may be off by 4, which leaves room for rounding and for the pixel centre
        // not lying exactly on the point.
        for (int i = 0; i < 4; i++)
            Assert.InRange(found[i], Convert.FromHexString(expected)[i] - 4, Convert.FromHexString(expected)[i] + 4);
        shape.Object.DestroyNow();
    }

    [Fact]
    public void A_new_colour_only_tints_unless_a_cut_paints()
    {
        var plain = Make(static it => (it.deferGeneration, it.form, it.radius, it.rotation) = (false, SpriteForm.Ellipse, new(2, 1), 90));
        // The ellipse of 4 by 2 is turned by 90 degrees, so its sides change places. The tolerance
        // covers the rounding of the rotation.
        Assert.True(Vector2.Distance(new(2, 4), Shown(plain).Size) < 0.001f);
        var before = Shown(plain).Sprite;
        (plain.color, plain.opacity) = (new(1, 0, 0, 0.5f), 0.5f);
        // The sprite stays the same and only the tint changes. Its alpha is the product of colour
        // and opacity, 0.5 * 0.5 = 0.25.
        Assert.Equal((before, new Color(1, 0, 0, 0.25f)), (Shown(plain).Sprite, Shown(plain).Color));

        var painted = Make(static it => (it.deferGeneration, it.cuts) = (false, [new()]));
        before = Shown(painted).Sprite;
        painted.color = Color.Parse("red");
        Assert.NotEqual(before, Shown(painted).Sprite);
        // The colour is already in the painted texture, so the renderer must stay white, or it
        // would be applied twice.
        Assert.Equal(Color.White, Shown(painted).Color);
        plain.Object.DestroyNow();
        painted.Object.DestroyNow();
    }
}
