using System.Numerics;
using Everglow.Engine.Animation;
using Everglow.Engine.Core;
using Everglow.Engine.Graphics;
using Everglow.Engine.Physics;
using Everglow.Engine.Resources;
using Everglow.Engine.Scene;
using Everglow.World;

namespace Everglow.Client.Tests.World;

/// <summary>Scenery that moves by itself. A frame takes 0.02 seconds.</summary>
public sealed class SceneryTests : IDisposable
{
    readonly GameRun game = new(null);

    public void Dispose() => game.Dispose();

    static SceneObject Make(string name = "thing") => new(name) { IsActive = false };

    [Fact]
    public void Scenery_sways_back_the_way_it_came_and_rests_when_it_is_switched_off()
    {
        var it = Make();
        it.Transform.Position = new(5, 1, 0);
        var mover = it.Add<PositionMoverTween>();
        (mover.animate, mover.randomizeStart, mover.toOffset, mover.inEase) = (true, false, new(0, 2, 0), Ease.OutQuad);
        (mover.inDuration, mover.durationVariation) = (1, 0);
        it.IsActive = true;
        var heights = new List<float>();
        for (int i = 0; i < 100; i++)
        {
            game.Frames(1);
            heights.Add(it.Transform.Position.Y);
        }
        Assert.Equal(3, heights[49], 0.01f);
        for (int i = 1; i < 49; i++) Assert.Equal(heights[49 - i], heights[49 + i], 0.1f);
        game.Frames(20);
        it.IsActive = false;
        Assert.Equal(new(5, 1, 0), it.Transform.Position);
    }

    [Fact]
    public void The_background_goes_along_with_the_camera_sideways_and_against_it_up_and_down()
    {
        var eye = new SceneObject("Main Camera") { Tag = "MainCamera" }.Add<Camera>().Transform;
        var it = Make();
        SceneObject ground = new("ground", it.Transform), hills = new("hills", it.Transform);
        it.Add<BGParallax>().levels = [new() { Layer = ground, Speed = 50 }, new() { Layer = hills, Speed = 50 }];
        it.IsActive = true;
        game.Frames(1);
        eye.WorldPosition += new Vector3(10, 4, 0);
        game.Frames(1);
        Assert.Equal((default, new(5, -2, 0)), (ground.Transform.WorldPosition, hills.Transform.WorldPosition));
    }

    [Fact]
    public void A_sign_hangs_straight_when_it_begins_and_swings_to_both_sides()
    {
        var it = Make();
        it.Transform.Angles = new(0, 0, 30);
        var sign = it.Add<RotatorTween>();
        (sign.animate, sign.randomizeStart, sign.durationVariation, sign.angleVariation) = (true, false, 0, 0);
        it.IsActive = true;
        var turns = new List<float>();
        for (int i = 0; i < 60; i++)
        {
            game.Frames(1);
            turns.Add(it.Transform.Angles.Z);
        }
        Assert.InRange(turns[0], 28, 30);
        Assert.Equal((20, 40), (MathF.Round(turns.Min()), MathF.Round(turns.Max())));
    }

    [Fact]
    public void Who_wanders_rides_the_waves_and_faces_where_he_goes()
    {
        var it = Make();
        var wanderer = it.Add<WandererLeftRight>();
        (wanderer.randomizeStart, wanderer.endPoint, wanderer.movementCurve) = (false, new(4, 0, 0), Curve.Linear);
        (wanderer.pathShape, wanderer.duration) = (WandererLeftRight.PathShape.Sine, 2);
        it.IsActive = true;
        game.Frames(25);
        Assert.Equal((1, 0.5f, 1), (MathF.Round(it.Transform.Position.X), MathF.Round(it.Transform.Position.Y, 1), it.Transform.Scale.X));
        game.Frames(150);
        Assert.Equal((1, 0.5f, -1), (MathF.Round(it.Transform.Position.X), MathF.Round(it.Transform.Position.Y, 1), it.Transform.Scale.X));
    }

    [Fact]
    public void A_kicked_ball_hops_and_comes_to_rest_while_its_shadow_stays_on_the_ground()
    {
        var it = Make("ball");
        it.Transform.Position = new(0, -6, 0);
        var shadow = new SceneObject("shadow", it.Transform).Transform;
        var order = it.Add<ZOffset>();
        it.Add<SortingGroup>();
        it.Add<BoxCollider>().IsTrigger = true;
        it.Add<RigidBody>().Damping = 1;
        var ball = it.Add<LocalGravity2D>();
        (ball.floorY, ball.usePunt, ball.shadowTransform) = (-8, true, shadow);
        it.IsActive = true;
        game.Frames(150);
        float landed = it.Transform.Position.Y;
        Assert.Equal(-7.5f, landed, 0.01f);

        var player = new SceneObject("player") { Layer = Layers.Find("Player") };
        player.Transform.Position = new(-0.9f, landed, 0);
        player.Add<BoxCollider>();
        player.Add<RigidBody>();
        float highest = landed;
        for (int i = 0; i < 30; i++)
        {
            game.Frames(1);
            highest = MathF.Max(highest, it.Transform.Position.Y);
            Assert.Equal(-8, shadow.WorldPosition.Y, 0.001f);
            Assert.Equal(-8, it.Transform.WorldPosition.Y - order.yOffset, 0.001f);
        }
        Assert.InRange(highest, landed + 0.02f, landed + 5);
        game.Frames(500);
        var rest = it.Transform.Position;
        Assert.InRange(rest.X, 1, 20);
        Assert.Equal(landed, rest.Y, 0.01f);
        game.Frames(20);
        Assert.Equal(rest.X, it.Transform.Position.X, 0.01f);
    }

    [Theory]
    [InlineData(-2, 1.2f)]
    [InlineData(-0.3f, 0)]
    public void Confetti_bounces_until_it_is_slow(float falls, float leaves)
    {
        var it = Make();
        var paper = it.Add<ParticleSystem>();
        (paper.PlaysOnStart, paper.Speed) = (false, default);
        it.Add<ParticleBounce>().gravity = 0;
        it.IsActive = true;
        paper.Emit(1);
        paper.Particles[0].Velocity = new(0, falls);
        game.Frames(2);
        Assert.Equal(leaves, paper.Particles[0].Velocity.Y, 0.001f);
    }

    [Fact]
    public void Fireworks_follow_each_other_and_vanish_when_they_are_switched_off()
    {
        var it = Make("sky");
        var sky = it.Add<ScenarioVFXPlayer>();
        (sky.randomizeTime, sky.repeatTime, sky.vfxPrefab) = (false, 1, Library.Load<Template>("Prefab/Props/Smoke"));
        it.IsActive = true;
        game.Frames(45);
        Assert.Empty(it.Transform.Children);
        game.Frames(110);
        Assert.Equal(3, it.Transform.Children.Count);
        it.IsActive = false;
        game.Frames(2);
        Assert.Empty(it.Transform.Children);
    }

    [Fact]
    public void One_pond_glitters_in_its_own_colour()
    {
        var shared = new Material { Shader = "Sprites/Glitter" };
        var it = Make();
        var picture = it.Add<SpriteRenderer>();
        picture.Material = shared;
        it.Add<SpriteMaterialPropertyExposer>().properties.colors.Add(new() { name = "_GlintColor", value = Color.Black });
        it.IsActive = true;
        Assert.Equal((Color.Black, Color.White), (picture.Material.Color("_GlintColor"), shared.Color("_GlintColor")));
        it.IsActive = false;
        Assert.Same(shared, picture.Material);
    }

    [Fact]
    public void Faded_sprites_get_their_own_colours_back()
    {
        var it = Make();
        var picture = new SceneObject("picture", it.Transform).Add<SpriteRenderer>();
        picture.Color = new(1, 0.5f, 0, 0.5f);
        var fade = it.Add<FadeChildSpriteRenderers>();
        it.IsActive = true;
        (fade.colorFade, fade.alphaFade, fade.newColor) = (0.5f, 0, Color.Black);
        game.Frames(1);
        Assert.Equal(new(0.5f, 0.25f, 0, 0), picture.Color);
        (fade.colorFade, fade.alphaFade) = (1, 1);
        game.Frames(1);
        Assert.Equal(new(1, 0.5f, 0, 0.5f), picture.Color);
    }
}
