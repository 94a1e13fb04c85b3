namespace Everglow.World;

public enum PadKind { Enemy, Chest, Shrine }

/// <summary>What a dungeon keeps or discards as a whole: a group of enemies, a chest or a shrine.</summary>
public sealed class Pick(PadKind kind, List<string> pads, bool inTide, bool keep)
{
    public PadKind Kind { get; } = kind;
    /// <summary>The numbers of its monsters in the map.</summary>
    public IReadOnlyList<string> Pads { get; } = pads;
    /// <summary>Whether it belongs to the present tide.</summary>
    public bool InTide { get; } = inTide;
    public bool Keep { get; private set; } = keep;
    /// <summary>Whether it was brought back after chance had discarded it.</summary>
    public bool Forced { get; private set; }

    public string Label => $"{Kind.ToString().ToLowerInvariant()} {string.Join("+", Pads)}";

    public void Force() => Keep = Forced = true;
}

/// <summary>What a cell of a dungeon may hold. Each visit keeps a part of it; the rest is removed from the map.</summary>
[ForArchives]
public sealed partial class CellRandomizer : Component
{
    /// <summary>Groups of enemies for each tide, such as "12, 13".</summary>
    public List<string> LowEnemies = [], MidEnemies = [], HighEnemies = [];
    public List<string> ChestPads = [];
    public string ShrinePad = "";

    List<Pick>? picks;

    public IReadOnlyList<Pick> Picks => picks ?? [];
    internal string? CellName => Object.GetAbove<MapCell>(true)?.Object.Name;

    List<string> EnemiesFor(Tide tide) => tide switch { Tide.Low => LowEnemies, Tide.Mid => MidEnemies, _ => HighEnemies };

    static IEnumerable<List<string>> Groups(List<string> slots) =>
        slots.Select(static slot => slot.Split(',', StringSplitOptions.TrimEntries | StringSplitOptions.RemoveEmptyEntries).ToList())
            .Where(static pads => pads.Count > 0);

    static IEnumerable<string> Named(IEnumerable<string> slots) =>
        slots.Select(static slot => slot.Trim()).Where(static slot => slot != "");

    /// <summary>Decides by chance what stays.</summary>
    public IReadOnlyList<Pick> Roll(Tide tide, CellRules rules, int seed)
    {
        var rng = new Random(seed);
        picks = [];
        foreach (var pads in Groups(EnemiesFor(tide))) picks.Add(new(PadKind.Enemy, pads, true, rng.NextDouble() < rules.KeepEnemyChance));
        foreach (var other in Enum.GetValues<Tide>())
            if (other != tide) picks.AddRange(Groups(EnemiesFor(other)).Select(static pads => new Pick(PadKind.Enemy, pads, false, false)));
        foreach (string pad in Named(ChestPads)) picks.Add(new(PadKind.Chest, [pad], true, rng.NextDouble() < rules.KeepChestChance));
        foreach (string pad in Named([ShrinePad])) picks.Add(new(PadKind.Shrine, [pad], true, rng.NextDouble() < rules.KeepShrineChance));
        hasCleared = false;
        return picks;
    }

    public IEnumerable<Pick> Discarded(PadKind kind) => Picks.Where(pick => pick.Kind == kind && pick is { InTide: true, Keep: false });
    public int KeptCount(PadKind kind) => Picks.Count(pick => pick.Kind == kind && pick.Keep);

    static string Show(IEnumerable<string> labels) => string.Join(", ", labels) is { Length: > 0 } text ? text : "nothing";
}
