namespace Everglow.World;

// Filling the cells: which enemies, chests and shrines a visit has.
public sealed partial class MapMatrixWiring
{
    public bool RandomizeCells = true, WarnOnCellsWithoutRandomizer = true;
    public CellRules LowTideCellRules = new();
    public CellRules MidTideCellRules = new()
    {
        KeepEnemyChance = 0.4f,
        KeepChestChance = 0.15f,
        KeepShrineChance = 0.15f,
        ForcedEnemies = 3,
        ForcedChests = 3,
    };
    public CellRules HighTideCellRules = new()
    {
        KeepEnemyChance = 0.5f,
        KeepChestChance = 0.2f,
        KeepShrineChance = 0.2f,
        ForcedEnemies = 4,
        ForcedChests = 4,
    };

    CellRules RulesFor(Tide tide) => tide switch { Tide.Low => LowTideCellRules, Tide.Mid => MidTideCellRules, _ => HighTideCellRules };

    void FillCells(Random rng, List<string> inPlay)
    {
        var rules = RulesFor(CurrentTide);
        CellRandomizer.BeginRun(this);
        var (all, cells, without) = (new List<CellRandomizer>(), new List<CellRandomizer>(), new List<string>());
        foreach (var entry in Cells)
        {
            var own = Own<CellRandomizer>(entry.Cell);
            foreach (var cell in own) cell.Roll(CurrentTide, rules, rng.Next());
            all.AddRange(own);
            if (inPlay.Contains(entry.Name)) cells.AddRange(own);
            if (own.Count == 0) without.Add(entry.Name);
        }
        int enemies = Force(cells, PadKind.Enemy, rules.ForcedEnemies, rng), chests = Force(cells, PadKind.Chest, rules.ForcedChests, rng);
        int shrines = Force(cells, PadKind.Shrine, rules.ForcedShrines, rng);
        int least = FillEmptyCells(cells, rules.MinEnemyGroupsPerCell, rng);
        foreach (var cell in all) cell.Clear();
        int Kept(PadKind kind) => cells.Sum(cell => cell.KeptCount(kind));
        Log.Info($"MapMatrixWiring: the cells in play keep {Kept(PadKind.Enemy)} enemy group(s), "
            + $"{Kept(PadKind.Chest)} chest(s) and {Kept(PadKind.Shrine)} shrine(s) - "
            + $"{enemies}/{rules.ForcedEnemies}, {chests}/{rules.ForcedChests} and {shrines}/{rules.ForcedShrines} of them forced, "
            + $"and {least} more brought back to give every cell its {rules.MinEnemyGroupsPerCell}.");
        if (WarnOnCellsWithoutRandomizer && without.Count > 0)
            Log.Warning($"MapMatrixWiring: no CellRandomizer on {string.Join(", ", without)} - "
                + "those cells keep every pad they were authored with.");
    }

    /// <summary>Brings some of what was discarded back, from as many cells as possible.</summary>
    static int Force(List<CellRandomizer> cells, PadKind kind, int wanted, Random rng)
    {
        if (wanted < 1) return 0;
        var queues = new List<Queue<Pick>>();
        foreach (var cell in rng.Shuffle(cells)) queues.Add(new(rng.Shuffle(cell.Discarded(kind))));
        int forced = 0;
        while (forced < wanted && queues.RemoveAll(static queue => queue.Count == 0) >= 0 && queues.Count > 0)
            foreach (var queue in queues)
            {
                queue.Dequeue().Force();
                if (++forced == wanted) break;
            }
        if (forced < wanted)
            Log.Warning($"MapMatrixWiring: the run guarantees {wanted} {kind} pick(s) but the cells in play only had {forced} to bring "
                + "back - author more of them, or put more cells in play.");
        return forced;
    }

    /// <summary>Gives every cell its least number of enemies.</summary>
    static int FillEmptyCells(List<CellRandomizer> cells, int least, Random rng)
    {
        if (least < 1) return 0;
        var (forced, poor) = (0, new List<string>());
        foreach (var cell in cells)
        {
            int kept = cell.KeptCount(PadKind.Enemy);
            if (kept >= least) continue;
            foreach (var pick in rng.Shuffle(cell.Discarded(PadKind.Enemy)))
            {
                if (kept >= least) break;
                pick.Force();
                kept++;
                forced++;
            }
            if (kept < least) poor.Add(cell.CellName ?? cell.Object.Name);
        }
        if (poor.Count > 0)
            Log.Warning($"MapMatrixWiring: every cell in play is meant to keep {least} enemy group(s), "
                + $"but {string.Join(", ", poor)} hasn't enough authored for this tide to reach it - "
                + "fill its groups in, or lower Min Enemy Groups Per Cell.");
        return forced;
    }
}
