using System.Numerics;
using System.Text.Json;
using Everglow.Core;
using Everglow.Engine.Core;
using Everglow.Engine.Graphics;
using Everglow.Engine.Physics;
using Everglow.Engine.Resources;
using Everglow.Engine.Scene;
using Everglow.Engine.Text;
using Everglow.Entities;
using Everglow.Scripts;
using Everglow.World;

namespace Everglow.Client.Tests.World;

/// <summary>The ground of every cell of every map, without the game around it.</summary>
public sealed class GroundTests
{
    const float Frame = 0.02f;

    readonly Host host = new(HostOptions.Headless);
    readonly string content = Library.MountGame()!;
    readonly List<string> faults = [];
    readonly Hit[] hits = new Hit[32];

    sealed class Feet : MovementController;

    [Fact]
    public void Who_arrives_when_the_pad_is_taken_stands_on_free_ground_in_full_view()
    {
        foreach (var (name, cell, places) in Cells())
        {
            float scale = cell.entityScale;
            Assert.NotEmpty(places);
            foreach (var place in places)
                if (Obstacle(cell, place * scale) is { } what) faults.Add($"{name}: {place} {what}");
        }
        Assert.True(faults.Count == 0, string.Join("\n", faults));
    }

    [Fact]
    public void A_press_on_an_exit_leads_through_that_exit_from_wherever_players_stand()
    {
        foreach (var (name, cell, places) in Cells())
        {
            var (arrows, pads) = (All<MapArrowPress>(cell, false), All<MapSpawn>(cell, true));
            var entities = new SceneObject("Entities");
            entities.Transform.Scale = new(cell.entityScale, cell.entityScale, 1);
            var starts = places.Concat(pads.Select(pad => pad.Transform.WorldPosition.AsVector2() / cell.entityScale)).ToList();
            for (float x = -28; x <= 28; x += 4)
                for (float y = -12; y < -2; y += 1.5f)
                    if (IsEmpty(new Vector2(x, y) * cell.entityScale)) starts.Add(new(x, y));
            var walks = arrows.SelectMany(exit => starts.Select(from => (From: from, Exit: exit, Mover: Send(entities, from, exit))))
                .ToList();
            for (int frames = 0; walks.Count > 0; frames++)
            {
                Assert.True(frames < 1000, $"{name}: somebody walks forever");
                host.RunFrame(Frame);
                walks.RemoveAll(walk =>
                {
                    if (End(walk.Mover, walk.Exit.exit) is not { } end) return false;
                    if (end != "") faults.Add($"{name}: from {walk.From} to {walk.Exit.exit.Object.Name}, {end}");
                    walk.Mover.Object.DestroyNow();
                    return true;
                });
            }
            entities.DestroyNow();
        }
        Assert.True(faults.Count == 0, string.Join("\n", faults));
    }

    /// <summary>One cell after the other, with nothing awake in it but ground, walls and exits.</summary>
    IEnumerable<(string Name, MapCell Cell, List<Vector2> Places)> Cells()
    {
        using var file = JsonDocument.Parse(File.ReadAllText(Path.Combine(content, "Practice/places.json")));
        foreach (var (path, map) in MapTemplates.Open(content))
        {
            string prefab = Path.GetFileNameWithoutExtension(path);
            var entry = file.RootElement.GetProperty("maps").EnumerateArray()
                .First(it => it.GetProperty("PrefabName").GetString() == prefab);
            var parts = new List<Component>();
            map.GetAllBelow(parts, true);
            foreach (var part in parts) part.Enabled = part is Collider or MapBlocker or ClickableWalk or MapZone;
            var cells = parts.OfType<MapCell>().ToList();
            foreach (var cell in cells) cell.Object.IsActive = false;
            map.IsActive = true;
            foreach (var cell in cells)
            {
                cell.Object.IsActive = true;
                host.RunFrame(Frame);
                if (!entry.GetProperty("cells").GetProperty(cell.Object.Name).TryGetProperty("places", out var places))
                    places = entry.GetProperty("places");
                yield return ($"{prefab}/{cell.Object.Name}", cell,
                    [.. places.EnumerateArray().Select(static place => new Vector2(place[0].GetSingle(), place[1].GetSingle()))]);
                cell.Object.IsActive = false;
            }
        }
    }

    static List<T> All<T>(MapCell cell, bool isAsleepToo) where T : Component
    {
        var all = new List<T>();
        cell.Object.GetAllBelow(all, isAsleepToo);
        return all;
    }

    /// <summary>What keeps a player from standing there, or others from seeing him or the way on.</summary>
    string? Obstacle(MapCell cell, Vector2 at)
    {
        const float Feet = 0.35f;
        if (!FreeGround.CanStand(at, [], 0)) return "is no free ground";
        foreach (var hit in hits.AsSpan(0, Colliders.Circle(at, Feet, at, hits)))
            if (hit.Collider.Object is var it && it.Get<ClickableWalk>() == null && it.Get<MapArrowPress>() == null
                && it.Name is not ("ConfinerCollider" or "Cushions")) return "lies in " + it.Path;
        if (All<AS_Mover>(cell, true).Exists(mover => Way(mover) is { } way && way.Contains(at))) return "lies in the way of something";
        var body = Rect.FromCorners(at + new Vector2(-0.5f, 0.3f), at + new Vector2(0.5f, 4.4f));
        foreach (var thing in All<SortingGroup>(cell, true))
            if (thing.Transform.WorldPosition.Y < at.Y && thing.Object.Get<SpriteRenderer>() is { Sprite: not null, Bounds: var picture }
                && Rect.FromCorners(picture.Min + picture.Size * 0.1f, picture.Max - picture.Size * 0.1f).Overlaps(body))
                return "lies behind " + thing.Object.Path;
        foreach (var arrow in All<MapArrow>(cell, true))
        {
            arrow.Apply();
            foreach (var sign in new Renderer?[] { arrow.spriteRenderer, arrow.Object.GetBelow<WorldText>(true) })
                if (sign?.Bounds.Overlaps(body) == true) return $"covers the sign of {arrow.Transform.Parent?.Object.Name}";
        }
        return null;
    }

    /// <summary>The ground that a moving wall sweeps, with the feet that it would push.</summary>
    static Rect? Way(AS_Mover mover)
    {
        if (mover.myGameObject is not { } piece || piece.GetBelow<MapBlocker>(true)?.Object.Get<Collider>() is not { Bounds: var wall }
            || piece.Transform.Parent is not { } ground) return null;
        var room = wall.Size / 2 + new Vector2(0.35f);
        var (from, to) = (ground.ToWorld(mover.startPosition.AsVector2()), ground.ToWorld(mover.endPosition.AsVector2()));
        return Rect.FromCorners(Vector2.Min(from, to) - room, Vector2.Max(from, to) + room);
    }

    bool IsEmpty(Vector2 at) => FreeGround.CanStand(at, null, 0)
        && Colliders.Circle(at, 0.4f, at, hits, new(Layers.Mask("Level", "Blocker"))) == 0;

    /// <summary>Lets somebody walk as the player does after a press on the arrow.</summary>
    static EntityMovementUpdater Send(SceneObject entities, Vector2 from, MapArrowPress arrow)
    {
        var it = new SceneObject("walker", entities.Transform);
        it.Transform.Position = new(from, 0);
        it.Add<CapsuleCollider>().Size = Vector2.One;
        it.Add<Feet>();
        var mover = it.Add<EntityMovementUpdater>();
        mover.r_body = it.Add<RigidBody>();
        (mover.r_body.FreezeTurn, mover.r_body.Damping) = (true, 30);
        var (corner, place) = arrow.FindWay(it.Transform.WorldPosition.AsVector2(), arrow.Transform.WorldPosition.AsVector2());
        mover.GoRound(new(entities.Transform.ToLocal(corner), 0), new(entities.Transform.ToLocal(place), 0));
        return mover;
    }

    /// <summary>Where a walk has ended, empty for the right exit; null while it goes on.</summary>
    string? End(EntityMovementUpdater walker, BoxCollider exit)
    {
        string? end = walker.targetPosition == default ? $"he stops at {walker.Transform.Position.AsVector2()}" : null;
        foreach (var hit in hits.AsSpan(0, Colliders.Touching(walker.Object.Get<Collider>()!, hits)))
            if (hit.Collider == exit) return "";
            else if (hit.Collider.Object.Get<MapZone>() is MapGoToCell or MapChangeArea) end = "he gets into " + hit.Collider.Object.Name;
        return end;
    }
}
