namespace Everglow.World;

/// <summary>How full a dungeon is.</summary>
public enum Tide { Low, Mid, High }

public enum Side { Left, Right, Up, Down }

/// <summary>How much of what its cells could hold a dungeon keeps.</summary>
[ForArchives]
public sealed class CellRules
{
    public float KeepEnemyChance = 0.3f, KeepChestChance = 0.1f, KeepShrineChance = 0.1f;
    /// <summary>How many are brought back in the whole dungeon, beside those kept by chance.</summary>
    public int ForcedEnemies = 2, ForcedChests = 2, ForcedShrines = 2;
    public int MinEnemyGroupsPerCell = 1;
}

public sealed record CellEntry(string Name, MapCell Cell);

/// <summary>An exit of a cell, with the arrow that points to it and the wall that stands there when it is closed.</summary>
public sealed class Connection
{
    public string FromCell = "", ToCell = "", ToSpawnPad = "";
    public Side Side;
    public MapGoToCell? Pad;
    public SceneObject? Arrow, Wall;
    /// <summary>Whether the map's template shows the exit.</summary>
    public bool AuthoredOpen = true;

    public bool IsAvailable => ToCell != "" && AuthoredOpen && Pad.IsAlive();
}

static class Shuffling
{
    /// <summary>Shuffles with one draw for each item, so that a seed always gives the same order.</summary>
    public static List<T> Shuffle<T>(this Random rng, IEnumerable<T> items)
    {
        var drawn = new List<(int Key, T Item)>();
        foreach (var item in items) drawn.Add((rng.Next(), item));
        return [.. drawn.OrderBy(static one => one.Key).Select(static one => one.Item)];
    }
}
