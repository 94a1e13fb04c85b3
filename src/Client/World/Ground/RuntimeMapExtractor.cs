/*
 * Begin runs CaptureAndUpload as a routine on the area, one at a time. That routine first turns
 * the geometry of the cells into JSON, then gathers at most one footprint per monster ID: from the
 * figure in the scene if it has a ring, otherwise through Measure from a template loaded for the
 * purpose. Both results leave together in one RequestMapCapture, followed by a notice in the chat.
 * Shapes are written in world coordinates, spawn positions relative to their cell.
 */
using System.Numerics;
using Everglow.Assets;
using Everglow.Engine.Graphics;
using Everglow.Engine.Physics;
using Everglow.Entities;
using Everglow.Figures;
using Everglow.Ui;
using Newtonsoft.Json;

namespace Everglow.World;

/// <summary>
/// Describes the map to the server, which has no templates: where one can walk, what is in the way, pads, and how large monsters are.
/// </summary>
public static class RuntimeMapExtractor
{
    const string Border = "Border";
    /// <summary>
    /// Counted on the unscaled clock and anew for each bundle, so several slow bundles add up.
    /// </summary>
    const float Patience = 10;

    sealed record ShapeData(string name, bool active, List<List<float[]>> paths);
    sealed record SpawnData(string name, float[] position, bool isCheckpoint, bool active);
    sealed record MonsterSpawnData(int monMapID, float[] position, string facing, bool active);
    sealed record CellData(string name, float entitySpeed, float entityScale, float zoom, List<ShapeData> walkables,
        List<ShapeData> blockers,
        List<ShapeData> transferPads, List<SpawnData> spawnPads, List<MonsterSpawnData> monsterSpawns);
    sealed record MapData(string mapName, string zone, string prefabPath, string exportedAt, List<CellData> cells);
    /// <summary>
    /// Width and height are those of the ring at monster scale 1; ox and oy are the ring's position
    /// in the local space of the monster's body.
    /// </summary>
    sealed record Footprint(int id, float w, float h, float ox, float oy);

    /// <summary>
    /// A finished routine stays here until the next Begin replaces it, hence the test of IsRunning
    /// and not just of null.
    /// </summary>
    static Routine? running;

    /// <summary>Describes the map and sends it. Whoever asks again meanwhile gets the same description.</summary>
    public static void Begin(Area area)
    {
        if (running is not { IsRunning: true }) running = area.Run(CaptureAndUpload(area));
    }

    static IEnumerator<Wait> CaptureAndUpload(Area area)
    {
        yield return Wait.EndOfFrame;
        string geometry = BuildGeometryJson(area.Object, area.mapName ?? "");
        // An ID enters seen only after the other two tests, so a transformed monster does not use
        // up the turn of a normal one with the same ID. After that the first one decides for its
        // ID, even if it ends up skipped.
        var (footprints, seen, skipped, live) = (new List<Footprint>(), new HashSet<int>(), new List<string>(), 0);
        // Works on a copy, because the loop waits across frames, and a monster that comes or goes
        // meanwhile would break the enumeration of the dictionary.
        foreach (var monster in area.Monsters.Values.ToList())
        {
            // One in another shape would be measured by that.
            if (monster.monMapID < 0 || monster.isMonTransformed || !seen.Add(monster.ID)) continue;
            if (monster.FootprintRing is { } ring && monster.eGO is { } body)
            {
                // Takes the monster's own scale out again: a width of 3 at scale 2 is reported as
                // 1.5. A scale of zero or less counts as 1, which keeps the division valid.
                float size = monster.Scale.X > 0 ? monster.Scale.X : 1;
                var at = body.Transform.ToLocal(new(ring.WorldPosition.X, ring.WorldPosition.Y));
                footprints.Add(new(monster.ID, monster.GetFootprintWidth() / size, monster.GetFootprintHeight() / size, at.X, at.Y));
                live++;
                continue;
            }
            string name = $"{monster.Name} (Pad {monster.monMapID})";
            if (string.IsNullOrEmpty(monster.Linkage))         // people, who are dressed one by one
            {
                skipped.Add(name);
                continue;
            }
            // Disposed at the end of each pass and also on the early exit, so Measure has to
            // finish with the bundle within the same pass.
            using var ticket = new AssetBundleLoader(monster.Bundle);
            ticket.Load();
            float until = Host.Current.Clock.Unscaled + Patience;
            // Running out of time raises no error here; Measure finds the ticket not done, returns
            // null, and the monster is listed as skipped.
            yield return Wait.Until(() => ticket.isDone || Host.Current.Clock.Unscaled >= until);
            // The player may have moved on during the wait. Then the whole capture is dropped,
            // geometry included, and nothing is sent.
            if (Area.currentArea != area) yield break;
            if (Measure(monster, ticket) is { } measured) footprints.Add(measured);
            else skipped.Add(name);
        }
        // Also sent when no footprint was found; the second part is then an empty JSON array.
        Tellum.Instance?.sendRequest(new RequestMapCapture(geometry, JsonConvert.SerializeObject(footprints)));
        ChatLines.Notice($"mapGen: {live} live + {footprints.Count - live} off-scene footprint(s) "
            + $"captured{(skipped.Count > 0 ? $"; {skipped.Count} skipped: {string.Join(", ", skipped)}" : "")}");
    }

    /// <summary>Measures a monster that is not in the scene by its template.</summary>
    static Footprint? Measure(Monster monster, AssetBundleLoader ticket)
    {
        if (!ticket.isDone || ticket.isError) return null;
        // The copy is created inactive and lives only for the measurement; the finally below
        // destroys it on each way out.
        if (ticket.getGameObject(monster.Linkage)?.Instantiate(active: false) is not { } body) return null;
        try
        {
            if (body.FindDeep("FootprintRing") is not { } ring || ring.Get<SpriteRenderer>() is not { Sprite: not null } look) return null;
            var (size, own) = (ring.Transform.WorldScale, body.Transform.WorldScale);
            // Both are divisors in the next step.
            if (own.X == 0 || own.Y == 0) return null;
            // The ring's scale relative to the body: a sprite 2 wide, under a ring scale of 3 and
            // a body scale of 1.5, gives 4 before the entity factor is divided out. Abs keeps
            // mirrored figures from getting a negative size.
            var area = look.LocalBounds.Size * Vector2.Abs(new Vector2(size.X, size.Y) / new Vector2(own.X, own.Y))
                / Game.EntityScaleFactor;
            var at = body.Transform.ToLocal(new(ring.Transform.WorldPosition.X, ring.Transform.WorldPosition.Y));
            return area is { X: > 0, Y: > 0 } ? new(monster.ID, area.X, area.Y, at.X, at.Y) : null;
        }
        finally { body.DestroyNow(); }
    }

    /// <summary>The geometry of all cells, also of those that are switched off.</summary>
    public static string BuildGeometryJson(SceneObject root, string mapName)
    {
        // Gathered once, since the same list is added to the blockers of each cell.
        var common = MapWideBlockers(root);
        var cells = All<MapCell>(root).ConvertAll(cell => BuildCellData(cell, common));
        return JsonConvert.SerializeObject(new MapData(mapName, "", "", "", cells));
    }

    static List<T> All<T>(SceneObject below) where T : class
    {
        var all = new List<T>();
        below.GetAllBelow(all, true);
        return all;
    }

    /// <summary>
    /// An object with two such components appears twice; callers remove the duplicates.
    /// </summary>
    static IEnumerable<SceneObject> Carrying<T>(SceneObject below) where T : Component => All<T>(below).Select(static it => it.Object);

    /// <summary>Walls that need no component: their name says what they are.</summary>
    static bool IsLooseBorder(SceneObject it) =>
        it.Layer == Layers.Find("Blocker") && it.Name.StartsWith(Border, StringComparison.Ordinal) && it.Get<MapBlocker>() == null;

    /// <summary>
    /// A border may have a collider, a sprite or both, so both searches are joined and then reduced
    /// to distinct objects.
    /// </summary>
    static IEnumerable<SceneObject> LooseBorders(SceneObject below) =>
        Carrying<Collider>(below).Concat(All<SpriteRenderer>(below).Where(static it => it.Sprite != null).Select(static it => it.Object))
            .Where(IsLooseBorder).Distinct();

    /// <summary>
    /// Only blockers without a cell above them; those inside a cell are found by BuildCellData
    /// itself.
    /// </summary>
    static List<SceneObject> MapWideBlockers(SceneObject root) =>
        [.. Carrying<MapBlocker>(root).Concat(LooseBorders(root)).Distinct().Where(static it => it.GetAbove<MapCell>(true) == null)];

    static CellData BuildCellData(MapCell cell, List<SceneObject> common)
    {
        var it = cell.Object;
        return new(it.Name, cell.entitySpeed, cell.entityScale, cell.zoom,
            Shapes(cell, Carrying<ClickableWalk>(it)), Shapes(cell, Carrying<MapBlocker>(it).Concat(LooseBorders(it)).Concat(common)),
            Shapes(cell, Carrying<MapChangeArea>(it).Concat(Carrying<MapGoToCell>(it))),
            All<MapSpawn>(it).ConvertAll(pad =>
                new SpawnData(pad.Object.Name, ToCellLocalXY(cell, pad.Transform), pad.isCheckpoint, IsActiveWithin(cell, pad.Object))),
            All<MapMonSpawn>(it)
                .ConvertAll(pad => new MonsterSpawnData(pad.MonMapID, ToCellLocalXY(cell, pad.Transform), pad.Facing.ToString(),
                    IsActiveWithin(cell, pad.Object))));
    }

    static float[] ToCellLocalXY(MapCell cell, Transform at)
    {
        var local = cell.Transform.ToLocal(new(at.WorldPosition.X, at.WorldPosition.Y));
        return [local.X, local.Y];
    }

    /// <summary>
    /// Stops below the cell, so a cell that is switched off does not make its contents inactive. An
    /// object outside the cell, such as a map-wide blocker, is checked up to the top of the scene.
    /// </summary>
    static bool IsActiveWithin(MapCell cell, SceneObject it)
    {
        for (var at = it.Transform; at != null && at != cell.Transform; at = at.Parent)
            if (!at.Object.IsActive) return false;
        return true;
    }

    static List<ShapeData> Shapes(MapCell cell, IEnumerable<SceneObject> objects)
    {
        var shapes = new List<ShapeData>();
        foreach (var it in objects.Distinct())
        {
            // Borders count as active even while they are switched off.
            bool active = it.Name.StartsWith(Border, StringComparison.Ordinal) || IsActiveWithin(cell, it);
            var colliders = it.Components.OfType<Collider>().ToList();
            foreach (var collider in colliders)
                if (ColliderToPaths(collider) is { } paths) shapes.Add(new(it.Name, active, paths));
            // The sprite's bounds stand in only if there is no collider at all. A collider of an
            // unsupported kind yields no shape, yet still rules out the sprite.
            if (colliders.Count == 0 && it.Get<SpriteRenderer>() is { Sprite: not null } look)
                shapes.Add(new(it.Name, true, [Outline(it.Transform, Corners(look.LocalBounds))]));
        }
        return shapes;
    }

    /// <summary>
    /// A box with offset 1, 0 and size 2, 4 spans x from 0 to 2 and y from -2 to 2 before it is
    /// transformed. A polygon gives one outline per path, and other kinds give null, which Shapes
    /// leaves out.
    /// </summary>
    static List<List<float[]>>? ColliderToPaths(Collider collider) => collider switch
    {
        BoxCollider box =>
            [Outline(box.Transform, Corners(new(box.Offset.X - box.Size.X / 2, box.Offset.Y - box.Size.Y / 2, box.Size.X, box.Size.Y)))],
        PolygonCollider polygon =>
            [.. polygon.Paths.Select(path => Outline(polygon.Transform, path.Points.Select(point => point + polygon.Offset)))],
        _ => null,
    };

    /// <summary>
    /// Runs around the rectangle from its minimum; the first corner is not repeated at the end.
    /// </summary>
    static Vector2[] Corners(Rect area) => [area.Min, new(area.Max.X, area.Min.Y), area.Max, new(area.Min.X, area.Max.Y)];

    /// <summary>
    /// Transforms each point singly, so a turned box keeps its true corners instead of growing to
    /// an upright rectangle.
    /// </summary>
    static List<float[]> Outline(Transform at, IEnumerable<Vector2> points) => [.. points.Select(point =>
    {
        var world = at.ToWorld(point);
        return new[] { world.X, world.Y };
    })];
}
