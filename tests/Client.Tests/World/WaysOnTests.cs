using System.Numerics;
using Everglow.Core;
using Everglow.Engine.Graphics;
using Everglow.Engine.Physics;
using Everglow.Engine.Platform;
using Everglow.Engine.Resources;
using Everglow.Engine.Scene;
using Everglow.Engine.Ui;
using Everglow.Entities;
using Everglow.Hud;
using Everglow.Machines;
using Everglow.World;

namespace Everglow.Client.Tests.World;

/// <summary>A player near an exit sees its arrow, and one near a thing to use sees that thing, on every kind of screen.</summary>
public sealed class WaysOnTests
{
    [Theory]
    [InlineData("linux", 1280, 720, 1024, 768, 1680, 720)]
    [InlineData("android", 1600, 720, 1440, 720, 1280, 720, 1024, 768)]
    public void No_part_of_the_HUD_covers_an_arrow_or_a_thing_to_use(string system, params int[] sizes)
    {
        Platform.Pretend(system);
        var usual = Screen.Size;
        var hidden = new SortedSet<string>();
        using (var run = new GameRun())
        {
            run.Enter();
            // What the HUD shows only at times counts too.
            run.Do(static () => Scenes.Find("MiniMenu")!.GetBelow<UILootButtonManager>()!.lootButton.IsActive = true);
            for (int i = 0; i < sizes.Length; i += 2)
            {
                run.Do(() => Screen.Request(sizes[i], sizes[i + 1]));
                run.Frames(10);
                run.Do(() => hidden.UnionWith(Hidden().Select(way => $"{way} ({sizes[i]} x {sizes[i + 1]})")));
            }
            run.Do(() => Screen.Request((int)usual.X, (int)usual.Y));
        }
        Platform.Pretend(null);
        Assert.True(hidden.Count == 0, string.Join("\n", hidden));
    }

    [Fact]
    public void On_a_narrow_screen_the_arrows_of_all_exits_are_in_the_picture()
    {
        var usual = Screen.Size;
        using var run = new GameRun();
        run.Enter();
        run.Do(static () => Screen.Request(1024, 768));
        foreach (int x in new[] { -25, 25 })
        {
            run.Do(() => Entity.mainPlayer!.setLocalPosition(x, -9));
            run.Frames(60);
            var exits = new List<ArrowInView>();
            Area.currentArea!.CurrentCell!.Object.GetAllBelow(exits);
            Assert.Equal(4, exits.Count);
            var camera = Camera.Main!;
            float half = camera.Size * camera.Aspect, middle = camera.Transform.WorldPosition.X;
            foreach (var exit in exits) Assert.InRange(exit.Transform.WorldPosition.X, middle - half + 0.5f, middle + half - 0.5f);
        }
        run.Do(() => Screen.Request((int)usual.X, (int)usual.Y));
    }

    static IEnumerable<string> Hidden()
    {
        var hits = new List<UiHit>();
        foreach (var (way, arrow) in Places())
        {
            // The view stays within the cell.
            var camera = Camera.Main!;
            float half = camera.Size * camera.Aspect, edge = MathF.Max(0, CellWidth / 2 - half), middle = Math.Clamp(arrow.X, -edge, edge);
            var at = camera.WorldToScreen(new(arrow.X - middle + camera.Transform.WorldPosition.X, arrow.Y, 0)).AsVector2();
            UiEvents.HitTest(at, hits);
            if (hits.Find(static hit => hit.Canvas.Root.Mode != CanvasMode.World) is { Object: { } over })
                yield return $"{over.Path} lies over {way}";
        }
    }

    const float CellWidth = 39.12f;

    static List<(string Way, Vector2 At)> Places()
    {
        var all = new List<(string, Vector2)>();
        string content = Library.MountGame()!;
        foreach (string folder in Directory.GetDirectories(Path.Combine(content, "Archives/maps")))
        {
            string name = Path.GetFileName(folder);
            var map = Library.LoadFrom<Template>(name, folder,
                Path.Combine(content, ".baked/Archives/maps", name))!.Instantiate(active: false);
            var arrows = new List<MapArrow>();
            map.GetAllBelow(arrows, true);
            var machines = new List<MapMachine>();
            map.GetAllBelow(machines, true);
            foreach (var machine in machines)
                if (machine.InteractType == MapMachine.MapMachineInteractableType.OnClick && machine.Object.Get<BoxCollider>() is { } area)
                    all.Add(($"{name}: {machine.Object.Name}", machine.Transform.ToWorld(area.Offset)));
            var states = new List<ActionState>();
            map.GetAllBelow(states, true);
            foreach (var state in states)
                if (state.interactionType == ActionStateInteractionTypes.OnClick && state.Object.Get<BoxCollider>() is { } area)
                    all.Add(($"{name}: {state.Object.Path}", state.Transform.ToWorld(area.Offset)));
            var cells = new List<MapCell>();
            map.GetAllBelow(cells, true);
            foreach (var cell in cells)
                if (cell.Object.FindDeep("sign") is { } sign)
                    all.Add(($"{name}: {cell.Object.Name}/sign", sign.Transform.WorldPosition.AsVector2()));
            all.AddRange(arrows.Select(arrow =>
                ($"{name}: {arrow.Transform.Parent!.Parent!.Object.Name}/{arrow.Transform.Parent.Object.Name}",
                    arrow.Transform.WorldPosition.AsVector2())));
            map.DestroyNow();
        }
        return all;
    }
}
