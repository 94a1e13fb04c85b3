/*
 * Builds small scenes on a headless host and checks what the engine lists, converts or simulates.
 * xUnit makes a new instance of the class for each test, so each test gets its own host before it
 * adds objects. The draw order tests make renderers with Sprite and read the sorted result back
 * from Queue as one line of names, without running a frame. The tests of visibility, particles and
 * garbage call RunFrame instead, because they look at what changes from one frame to the next.
 */
using System.Numerics;
using Everglow.Engine.Core;
using Everglow.Engine.Graphics;
using Everglow.Engine.Resources;
using Everglow.Engine.Scene;

namespace Everglow.Engine.Tests;

public class DrawOrderTests
{
    readonly Host host = new(HostOptions.Headless);

    /// <summary>
    /// The defaults let a test set just the sort key it is about: sprites made from a bare name tie
    /// on layer, order and depth.
    /// </summary>
    static SpriteRenderer Sprite(string name, string layer = "Default", int order = 0, float z = 0, Transform? parent = null)
    {
        var renderer = new SceneObject(name, parent).Add<SpriteRenderer>();
        (renderer.SortingLayer, renderer.Order, renderer.Transform.Position) = (layer, order, new(0, 0, z));
        return renderer;
    }

    /// <summary>
    /// Refreshes the list before reading it, so that changes made since the last call count without
    /// a frame. The mask picks objects by their own layer, which is separate from the sorting layer
    /// of the renderer.
    /// </summary>
    static string Queue(uint layers = uint.MaxValue)
    {
        var items = new List<Drawable>();
        DrawList.Refresh();
        DrawList.Root.List(layers, items);
        return string.Join(" ", items.Select(item => item.Object.Name));
    }

    [Fact]
    public void The_draw_order_goes_by_layer_then_order_then_depth_then_the_tree()
    {
        Sprite("window", "UI", 10);
        Sprite("near", z: -1);
        var first = Sprite("first");
        Sprite("second");
        Sprite("far", z: 3);
        Sprite("low", order: int.MinValue);
        Sprite("high", order: 32767, z: 9);
        Sprite("sky", "BGBack", 500);
        Sprite("scene", "Cutscene-3");
        Sprite("figure", "UI", 9);
        // The sorting layer outweighs the order, so sky comes first in spite of its 500. Within
        // Default the order decides next: low, then the sprites with 0, then high, whose depth of
        // 9 no longer matters. Among those with 0 a greater z is drawn earlier: far at 3, first
        // and second at 0, near at -1.
        Assert.Equal("sky low far first second near high scene figure window", Queue());
        // Layer, order and depth are equal for first and second, so their places in the tree
        // decide, and index 9 puts first behind second.
        first.Transform.Index = 9;
        // This is the layer of the object, not the sorting layer: the full list keeps its order,
        // and the mask below leaves out first alone.
        first.Object.Layer = Layers.Find("Hidden");
        Assert.Equal("sky low far second first near high scene figure window", Queue());
        Assert.Equal("sky low far second near high scene figure window", Queue(Layers.Mask("Default")));
    }

    [Fact]
    public void A_group_is_one_item_with_an_order_of_its_own_inside()
    {
        var figure = new SceneObject("figure").Add<SortingGroup>();
        Sprite("hat", order: 100, parent: figure.Transform);
        Sprite("boot", order: -100, parent: figure.Transform);
        Sprite("tree", order: 1);
        Sprite("grass", order: -1);
        // The group stands at its own order 0 between -1 and 1. The 100 and -100 of its children
        // count just among themselves.
        Assert.Equal("grass boot hat tree", Queue());
        figure.Order = 2;
        Assert.Equal("grass tree boot hat", Queue());
        figure.Enabled = false;
        // With the group disabled its children compete with the rest on their own orders: -100,
        // -1, 1, 100.
        Assert.Equal("boot grass tree hat", Queue());
        figure.Enabled = true;
        figure.Object.IsActive = false;
        // An inactive object takes its children out of the list, while a disabled group merely
        // stops grouping them.
        Assert.Equal("grass tree", Queue());
    }

    [Fact]
    public void A_camera_converts_points_both_ways_and_another_one_follows_it_at_once()
    {
        var camera = new SceneObject("Main Camera") { Tag = "MainCamera" }.Add<Camera>();
        camera.Transform.WorldPosition = new(3, 4, -10);
        camera.Transform.WorldTurn = 90;
        camera.Size = 10;
        var over = new SceneObject("UI Camera").Add<Camera>();
        over.ViewFrom = camera;
        var heard = new List<float>();
        over.Moved.Add(() => heard.Add(over.Transform.WorldPosition.X));
        Assert.Equal(new Vector3(640, 360, 10), camera.WorldToScreen(new(3, 4, 0)));
        // The point lies 10 to the left of the camera and 5 in front of it. The camera is turned
        // by 90 degrees, so left in the world is up on the screen, and 10 is the full Size,
        // measured from the centre to the edge: 360 becomes 720. The third number is the depth.
        Assert.Equal(new Vector3(640, 720, 5), Round(camera.WorldToScreen(new(-7, 4, -5))));
        // Lies at z -20, behind the camera at -10. The conversion still has to work both ways
        // there, with a negative depth.
        var there = new Vector3(-2, 11, -20);
        Assert.Equal(there, Round(camera.ScreenToWorld(camera.WorldToScreen(there))));
        Assert.True(camera.WorldToView(there).Z < 0);
        // Two moves without a frame between them: hearing the 5 proves that the following camera
        // moves at each assignment and does not just catch up with the last one.
        camera.Transform.Position = new(5, 4, -10);
        camera.Transform.Position = new(6, 4, -10);
        Assert.Equal(6, over.Transform.WorldPosition.X);
        Assert.Contains(5, heard);
        Assert.Same(camera, Camera.Main);
    }

    /// <summary>
    /// Turning leaves small floating point errors, which two decimals hide.
    /// </summary>
    static Vector3 Round(Vector3 at) => new(MathF.Round(at.X, 2), MathF.Round(at.Y, 2), MathF.Round(at.Z, 2));

    [Fact]
    public void Renderers_raise_Shown_when_they_come_into_view()
    {
        new SceneObject("Camera").Add<Camera>().Transform.Position = new(0, 0, -1);
        var sprite = Sprite("sprite");
        sprite.Sprite = new(new(100, 100), new(0, 0, 100, 100), new(0.5f));
        int shown = 0;
        sprite.Shown.Add(() => shown++);
        // The sprite is in view in the first two frames, out of it at 50, and back in the last.
        // Shown counts the two entries, not the three visible frames.
        foreach (float x in (float[])[0, 0, 50, 50, 0])
        {
            sprite.Transform.Position = new(x, 0, 0);
            host.RunFrame(0.02f);
        }
        Assert.Equal(2, shown);
        Assert.True(sprite.IsVisible);
    }

    [Fact]
    public void A_one_shot_particle_system_ends_with_its_last_particle_and_triggers_another_one()
    {
        var spark = new SceneObject("Spark").Add<ParticleSystem>();
        var smoke = new SceneObject("Smoke", spark.Transform).Add<ParticleSystem>();
        spark.SubSystems.Add(new() { System = smoke, Count = 2 });
        (spark.Loop, spark.Duration, spark.Rate, spark.Lifetime, spark.Speed) = (false, 0.1f, 0, new(0.5f), new(2));
        spark.Bursts.Add(new() { Count = new(5) });
        (smoke.Lifetime, smoke.InWorld, smoke.Speed) = (new(0.3f), true, default);
        var seen = new List<string>();
        // The burst of 5 lives for 0.5, which is five steps of 0.1, and the system counts as
        // playing until they are gone, though its Duration is just 0.1. In the sixth frame 5
        // deaths trigger 2 particles each, hence 10 in smoke, which are gone two frames later.
        for (int i = 0; i < 10; i++)
        {
            host.RunFrame(0.1f);
            seen.Add($"{spark.Count}{(spark.IsPlaying ? "+" : "-")}{smoke.Count}");
        }
        Assert.Equal("5+0 5+0 5+0 5+0 5+0 0-10 0-10 0-0 0-0 0-0", string.Join(" ", seen));
        spark.Play();
        host.RunFrame(0.1f);
        // Writes to the particle in place; the next line reads it through the property again to
        // see that the change was kept.
        spark.Particles[0].Position = new(7, 0);
        Assert.Equal((5, 7f), (spark.Count, spark.Particles[0].Position.X));
        spark.Pause();
        // The step of 1 is longer than the lifetime of 0.5, so the particles survive because the
        // system is paused.
        host.RunFrame(1);
        Assert.Equal(5, spark.Count);
        spark.Stop(clear: true);
        Assert.False(spark.IsPlaying);
    }

    [Fact]
    public void Particle_systems_that_trigger_each_other_stay_within_their_limits()
    {
        var first = new SceneObject("First").Add<ParticleSystem>();
        var second = new SceneObject("Second").Add<ParticleSystem>();
        foreach (var (from, to) in (ReadOnlySpan<(ParticleSystem, ParticleSystem)>)[(first, second), (second, first)])
        {
            // Each system triggers the other with the largest count there is, so nothing in the
            // settings ends the chain. Both must stop at 100,000 particles, even though
            // MostParticles asks for more.
            from.SubSystems.Add(new() { System = to, AtDeath = false, Count = int.MaxValue });
            (from.MostParticles, from.Rate) = (int.MaxValue, float.MaxValue);
        }
        first.Emit(int.MaxValue);
        host.RunFrame(0.1f);
        Assert.Equal((100_000, 100_000), (first.Count, second.Count));
    }

    [Fact]
    public void Materials_are_read_from_files_and_each_renderer_may_have_its_own()
    {
        string folder = Directory.CreateTempSubdirectory().FullName;
        File.WriteAllText(Path.Combine(folder, "Lined.xml"),
            """<Material Shader="Unlit/SpriteOutline" _Outline="3" _OutlineColor="#ff0"/>""");
        Library.MountGame();
        Library.Mount(folder);
        var shared = Library.Load<Material>("Lined")!;
        // The material has been loaded by now and must keep its values without its folder.
        Library.Unmount(folder);
        Assert.Equal((3f, Color.Parse("#ff0"), true, false),
            (shared.Number("_Outline"), shared.Color("_OutlineColor"), shared.Has("_Outline"), shared.Has("_DissolveAmount")));
        var sprite = Sprite("sprite");
        sprite.Material = shared;
        // The first call gives the sprite a material of its own, and later calls return the same
        // one, so the 1 is still there below while the shared material keeps its 3.
        sprite.OwnMaterial().Set("_Outline", 1);
        Assert.Equal((3f, 1f), (shared.Number("_Outline"), sprite.OwnMaterial().Number("_Outline")));
    }

    [Fact]
    public void Frames_with_moving_sprites_and_particles_leave_no_garbage()
    {
        new SceneObject("Camera").Add<Camera>().Transform.Position = new(0, 0, -1);
        var sprites = Enumerable.Range(0, 200).Select(i => Sprite($"{i}", order: i % 7)).ToList();
        var picture = new Sprite(new(100, 100), new(0, 0, 100, 100), new(0.5f));
        foreach (var sprite in sprites) sprite.Sprite = picture;
        new SceneObject("Fountain").Add<ParticleSystem>().Lifetime = new(0.2f);
        void Frame(int i)
        {
            // Depth and order change as the frames go by, so that sorting has work to do. The
            // sprites are kept in a List, whose enumerator is a struct, so this loop adds no
            // garbage of its own.
            foreach (var sprite in sprites) sprite.Transform.Position = new(MathF.Sin(i + sprite.Order), 0, i % 5);
            sprites[i % 200].Order = i % 11;
            host.RunFrame(0.02f);
        }
        // Warms up first, so that buffers that grow once and then stay are not counted. The
        // counter covers the current thread alone.
        for (int i = 0; i < 100; i++) Frame(i);
        long before = GC.GetAllocatedBytesForCurrentThread();
        for (int i = 0; i < 300; i++) Frame(i);
        Assert.Equal(0, GC.GetAllocatedBytesForCurrentThread() - before);
    }
}
