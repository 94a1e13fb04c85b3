using System.Numerics;

namespace Everglow.World;

// Finding the cells of the map, their exits, and which arrow and wall belong to each exit.
public sealed partial class MapMatrixWiring
{
    const string PathWallName = "PathWall", ArrowName = "Arrow", SilverName = "Silver";
    /// <summary>How far an arrow may be from its exit.</summary>
    const float ArrowReach = 8;

    static readonly string[] sideNames = Enum.GetNames<Side>();

    readonly record struct Sign(SceneObject Object, Side Side, Vector2 At);

    /// <summary>Reads the map again.</summary>
    public void RebuildCache()
    {
        var authored = new Dictionary<MapGoToCell, bool>();
        foreach (var way in Connections)
            if (way.Pad is { } pad) authored[pad] = way.AuthoredOpen;
        (Cells, Connections) = ([], []);
        var cells = new List<MapCell>();
        Object.GetAllBelow(cells, true);
        foreach (var cell in cells)
        {
            Cells.Add(new(cell.Object.Name, cell));
            var pads = Own<MapGoToCell>(cell);
            var arrows = PairArrows(cell, pads);
            var walls = PairWalls(cell, pads, arrows);
            foreach (var pad in pads)
            {
                bool hasArrow = arrows.TryGetValue(pad, out var arrow);
                Connections.Add(new()
                {
                    FromCell = cell.Object.Name, Side = hasArrow ? arrow.Side : SideOf(cell, pad), ToCell = pad.TargetCell,
                    ToSpawnPad = pad.TargetSpawnPad, Pad = pad, Arrow = hasArrow ? arrow.Object : null, Wall = walls.GetValueOrDefault(pad),
                    AuthoredOpen = authored.GetValueOrDefault(pad, pad.Object.IsActive),
                });
            }
        }
    }

    /// <summary>The components of a cell, without those of cells inside it.</summary>
    static List<T> Own<T>(MapCell cell) where T : Component
    {
        var all = new List<T>();
        cell.Object.GetAllBelow(all, true);
        all.RemoveAll(it => it.Object.GetAbove<MapCell>(true) != cell);
        return all;
    }

    static Vector2 PlaceIn(MapCell cell, SceneObject it)
    {
        var world = it.Transform.WorldPosition;
        return cell.Transform.ToLocal(new(world.X, world.Y));
    }

    static Dictionary<MapGoToCell, Sign> PairArrows(MapCell cell, List<MapGoToCell> pads)
    {
        var arrows = new List<Sign>();
        foreach (var at in Own<Transform>(cell))
        {
            string? name = at.Object.Get<MapArrow>() is { } arrow ? arrow.Direction.ToString() : ArrowSuffix(at.Object.Name);
            if (TryParseSide(name, out var side)) arrows.Add(new(at.Object, side, PlaceIn(cell, at.Object)));
        }
        return PairNearest(pads, arrows,
            (pad, arrow) => Vector2.Distance(PlaceIn(cell, pad.Object), arrow.At) is <= ArrowReach and var far ? far : null);
    }

    static Dictionary<MapGoToCell, SceneObject> PairWalls(MapCell cell, List<MapGoToCell> pads, Dictionary<MapGoToCell, Sign> arrows)
    {
        var walls = new List<Sign>();
        foreach (var at in Own<Transform>(cell))
            if (TryParseSide(WallSuffix(at.Object.Name), out var side)) walls.Add(new(at.Object, side, PlaceIn(cell, at.Object)));
        return PairNearest(pads, walls, (pad, wall) =>
        {
            var (side, at) = arrows.TryGetValue(pad, out var arrow) ? (arrow.Side, arrow.At)
                : (SideOf(cell, pad), PlaceIn(cell, pad.Object));
            return side == wall.Side ? Vector2.Distance(at, wall.At) : null;
        }).ToDictionary(static pair => pair.Key, static pair => pair.Value.Object);
    }

    /// <summary>Gives each exit the nearest sign that no nearer exit takes.</summary>
    static Dictionary<MapGoToCell, Sign> PairNearest(List<MapGoToCell> pads, List<Sign> signs, Func<MapGoToCell, Sign, float?> distance)
    {
        var pairs = from pad in pads from sign in signs let far = distance(pad, sign) where far != null orderby far select (pad, sign);
        var (result, taken) = (new Dictionary<MapGoToCell, Sign>(), new HashSet<SceneObject>());
        foreach (var (pad, sign) in pairs)
            if (!result.ContainsKey(pad) && taken.Add(sign.Object)) result[pad] = sign;
        return result;
    }

    /// <summary>Players who leave to the right arrive on the left; without such a name its position tells the side.</summary>
    internal static Side SideOf(MapCell cell, MapGoToCell pad)
    {
        if (TryParseSide(pad.TargetSpawnPad, out var arrival)) return Opposite(arrival);
        var at = PlaceIn(cell, pad.Object);
        if (MathF.Abs(at.X) >= MathF.Abs(at.Y)) return at.X < 0 ? Side.Left : Side.Right;
        return at.Y > 0 ? Side.Up : Side.Down;
    }

    static Side Opposite(Side side) => side switch { Side.Left => Side.Right, Side.Right => Side.Left, Side.Up => Side.Down, _ => Side.Up };

    static bool TryParseSide(string? name, out Side side)
    {
        side = (Side)Array.FindIndex(sideNames, it => it.Equals(name, StringComparison.OrdinalIgnoreCase));
        return side >= 0;
    }

    /// <summary>"ArrowLeft" and "ArrowSilverLeft" are arrows to the left.</summary>
    static string? ArrowSuffix(string name)
    {
        if (!name.StartsWith(ArrowName, StringComparison.OrdinalIgnoreCase)) return null;
        string rest = name[ArrowName.Length..];
        return rest.StartsWith(SilverName, StringComparison.OrdinalIgnoreCase) ? rest[SilverName.Length..] : rest;
    }

    /// <summary>"PathWallTop (2)" is a wall at the upper side.</summary>
    static string? WallSuffix(string name)
    {
        if (!name.StartsWith(PathWallName, StringComparison.OrdinalIgnoreCase)) return null;
        string rest = name[PathWallName.Length..];
        int end = rest.AsSpan().IndexOfAny(' ', '(');
        if (end >= 0) rest = rest[..end];
        return rest.Equals("Top", StringComparison.OrdinalIgnoreCase) ? nameof(Side.Up)
            : rest.Equals("Bottom", StringComparison.OrdinalIgnoreCase) ? nameof(Side.Down) : rest;
    }
}
