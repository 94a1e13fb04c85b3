/*
 * Takes monsters out of a dungeon cell and keeps them out. Clear goes through the rolled picks
 * once, removes the pads that were not kept, and records this cell in heldPads as the one that
 * decides about the others. From then on two routines work: KeepClear removes cleared monsters
 * that turn up again, and WatchKept clears the watched ones after their death. When the server
 * revives a monster, StaysDead and RefuseRespawn consult the static sets, which the cells of a
 * dungeon share and which BeginRun empties first.
 */
using Everglow.Entities;

namespace Everglow.World;

// Removing from the map what a visit does not keep, and what has died in it.
public sealed partial class CellRandomizer
{
    /// <summary>Numbers of monsters that this visit does without.</summary>
    [PerVisit] static HashSet<int> suppressedPads = [];
    /// <summary>Which cell decides about a monster.</summary>
    [PerVisit] static Dictionary<int, CellRandomizer> heldPads = [];
    /// <summary>The dungeon that both belong to.</summary>
    [PerVisit] static MapMatrixWiring? run;

    /// <summary>
    /// Seconds between two passes of KeepClear, and between two looks for the dead in WatchKept.
    /// </summary>
    public float KeepClearInterval = 0.5f;
    /// <summary>Whether a monster that has died stays away for the rest of the visit.</summary>
    public bool ClearPadsOnDeath = true;
    /// <summary>How long a dead monster stays, in seconds.</summary>
    public float DeathClearDelay = 1;

    /// <summary>
    /// The pads cleared by this cell alone; suppressedPads holds those of all cells.
    /// </summary>
    readonly HashSet<int> clearedPads = [];
    readonly List<int> keptEnemyPads = [], watchedPads = [];
    bool hasCleared;
    Routine? keeping, deathWatch;

    public IReadOnlyList<int> KeptEnemyPads => keptEnemyPads;

    public static bool IsSuppressed(int pad) => suppressedPads.Contains(pad);

    internal static void BeginRun(MapMatrixWiring dungeon)
    {
        // Forget also sets run to null, so the new dungeon has to be stored after it.
        Forget();
        run = dungeon;
    }

    /// <summary>Other maps have monsters with the same numbers.</summary>
    internal static void ForgetSuppressed(MapMatrixWiring dungeon)
    {
        // A dungeon that is no longer the current one must not wipe the sets of its successor.
        if (run == dungeon) Forget();
    }

    static void Forget()
    {
        suppressedPads.Clear();
        heldPads.Clear();
        run = null;
    }

    /// <summary>Whether a monster that the server brings back stays away.</summary>
    public static bool RefuseRespawn(int pad)
    {
        // This may remove the monster as well as answer, so StaysDead asks only after it has found
        // the monster dead.
        if (IsSuppressed(pad))
        {
            Log.Info($"CellRandomizer: the server respawned pad {pad} - this run took it out, so it stays out.");
            return true;
        }
        if (!heldPads.TryGetValue(pad, out var holder)) return false;
        // With its cell gone nobody decides about the pad, so the entry is dropped and the respawn
        // allowed.
        if (!holder.IsAlive())
        {
            heldPads.Remove(pad);
            return false;
        }
        Log.Info($"CellRandomizer on {holder.Object.Name}: the server respawned pad {pad} - this run holds it, so it stays dead.");
        // This also puts the pad into suppressedPads, so the next respawn is already refused by
        // the first check.
        holder.ClearPad(pad);
        return true;
    }

    /// <summary>Whether a dead monster stays dead although the server, which knows no dungeon, calls it alive.</summary>
    internal static bool StaysDead(Entity it, Entity.State told) =>
        told != Entity.State.Dead && it is Monster monster && IsBeaten(monster) && RefuseRespawn(monster.monMapID);

    public static Monster? MonsterOn(int pad) => Area.currentArea?.getMonsterByMonMapID(pad);
    /// <summary>
    /// Health below 1 counts as dead even if the state does not say so yet. A monster that is not
    /// there is not beaten.
    /// </summary>
    public static bool IsBeaten(Entity? monster) => monster != null && (monster.currentState == Entity.State.Dead || monster.HP < 1);

    protected override void OnEnabled()
    {
        // Both pad collections outlast a pause of the component, so the routines resume from them;
        // while a collection is empty, its routine does not start.
        KeepClearing();
        WatchDeaths();
    }

    protected override void OnDisabled() => (keeping, deathWatch) = (null, null);

    /// <summary>Removes everything that the roll did not keep.</summary>
    public void Clear()
    {
        if (picks == null)
        {
            Log.Warning($"CellRandomizer on {Object.Name}: asked to clear before anything was rolled - "
                + "the cell keeps every pad it was authored with.");
            return;
        }
        if (hasCleared)
        {
            Log.Warning($"CellRandomizer on {Object.Name}: already cleared this run - ignored.");
            return;
        }
        var kept = picks.Where(static pick => pick.Keep).ToList();
        string keeps = Show(kept.Select(static pick => pick.Label + (pick.Forced ? " (forced)" : "")));
        // Returns before hasCleared is set, so a later call can still clear once there is an area.
        if (Area.currentArea == null)
        {
            Log.Info($"CellRandomizer on {Object.Name}: "
                + $"would keep {keeps} and clear {Show(picks.Except(kept).Select(static pick => pick.Label))} - "
                + "no map pad data loaded, so nothing was cleared.");
            return;
        }
        // A pad that both a kept and a dropped pick name stays, because the numbers of all kept
        // picks are passed along.
        ClearPads(picks, [.. kept.SelectMany(static pick => pick.Pads).Select(PadId)]);
        hasCleared = true;
        // Has to follow ClearPads, which has just filled the two collections that it reads.
        int unnamed = CollectWatchedPads();
        foreach (int pad in picks.SelectMany(static pick => pick.Pads).Select(PadId).OfType<int>().Concat(watchedPads))
            heldPads[pad] = this;
        KeepClearing();
        WatchDeaths();
        Log.Info($"CellRandomizer on {Object.Name}: keeps {keeps}; cleared {clearedPads.Count} pad(s); "
            + $"watching {watchedPads.Count} for death{(unnamed > 0 ? $", {unnamed} of them named by no slot" : "")}.");
    }

    void ClearPads(IEnumerable<Pick> all, HashSet<int?> kept)
    {
        var (missing, elsewhere) = (new List<string>(), new List<string>());
        keptEnemyPads.Clear();
        clearedPads.Clear();
        foreach (var pick in all)
            foreach (string text in pick.Pads)
            {
                // A pad that an earlier pick removed is not missing. If two dropped picks name 12,
                // the first removes it; the second finds no monster, but sees 12 in clearedPads
                // and does nothing more.
                if (PadId(text) is not { } pad || MonsterOn(pad) == null && !clearedPads.Contains(pad))
                {
                    missing.Add(text);
                    continue;
                }
                // A pad in another cell is only reported; it is kept or removed like the others.
                if (MonsterOn(pad)?.Frame is { Length: > 0 } frame && CellName is { } cell
                    && !frame.Equals(cell, StringComparison.OrdinalIgnoreCase))
                    elsewhere.Add($"{text} (the area has it in {frame})");
                // Only enemies are noted for the death watch; kept pads of another kind are simply
                // left alone.
                if (pick is { Keep: true, Kind: PadKind.Enemy }) keptEnemyPads.Add(pad);
                else if (!pick.Keep && !kept.Contains(pad) && clearedPads.Add(pad)) Remove(pad);
            }
        if (missing.Count > 0)
            Log.Warning($"CellRandomizer on {Object.Name}: the area has no pad {Show(missing.Distinct())} - "
                + "check the ids against /npceditor.");
        if (elsewhere.Count > 0)
            Log.Warning($"CellRandomizer on {Object.Name}: {Show(elsewhere.Distinct())} - that pad is authored on the wrong cell.");
    }

    /// <summary>
    /// Takes digits with an optional sign and no spaces: "12" gives 12, " 12" gives null.
    /// </summary>
    static int? PadId(string text) => int.TryParse(text, NumberStyles.AllowLeadingSign, null, out int id) ? id : null;

    /// <summary>Kept enemies, and monsters of the cell that no slot names.</summary>
    int CollectWatchedPads()
    {
        watchedPads.Clear();
        watchedPads.AddRange(keptEnemyPads);
        var named = Picks.SelectMany(static pick => pick.Pads).Select(PadId).ToHashSet();
        foreach (var spawn in Spawns())
            if (!named.Contains(spawn.MonMapID) && !clearedPads.Contains(spawn.MonMapID) && !watchedPads.Contains(spawn.MonMapID))
                watchedPads.Add(spawn.MonMapID);
        // What the spawns added beyond the kept enemies, for the log.
        return watchedPads.Count - keptEnemyPads.Count;
    }

    List<MapMonSpawn> Spawns()
    {
        var (all, cell) = (new List<MapMonSpawn>(), Object.GetAbove<MapCell>(true));
        cell?.Object.GetAllBelow(all, true);
        // Drops the spawns of cells nested in this one. Without a cell above, the list is empty.
        all.RemoveAll(it => it.Object.GetAbove<MapCell>(true) != cell);
        return all;
    }

    /// <summary>
    /// Leaves clearedPads to the callers: KeepClear calls this while it walks through that set, and
    /// a change would break the loop.
    /// </summary>
    void Remove(int pad)
    {
        suppressedPads.Add(pad);
        if (MonsterOn(pad) is { } monster)
        {
            monster.DestroyGameObject();
            Area.currentArea?.removeEntity(monster);
        }
        foreach (var spawn in Spawns())
            if (spawn.MonMapID == pad) spawn.Object.Destroy();
    }

    /// <summary>Removes a monster for the rest of the visit.</summary>
    public bool ClearPad(int pad)
    {
        // True means that the pad is cleared, now or earlier; false that there is no area to
        // remove it from.
        if (clearedPads.Contains(pad)) return true;
        if (Area.currentArea == null) return false;
        clearedPads.Add(pad);
        keptEnemyPads.Remove(pad);
        watchedPads.Remove(pad);
        Remove(pad);
        Log.Info($"CellRandomizer on {Object.Name}: pad {pad} died and was cleared.");
        // This may be the first cleared pad, for which no routine runs yet.
        KeepClearing();
        return true;
    }

    /// <summary>Removes monsters again that came back.</summary>
    void KeepClearing()
    {
        keeping?.Stop();
        keeping = clearedPads.Count > 0 && IsRunning ? Run(KeepClear()) : null;
    }

    IEnumerator<Wait> KeepClear()
    {
        while (Area.currentArea != null)
        {
            foreach (int pad in clearedPads)
                if (MonsterOn(pad) != null) Remove(pad);
            yield return Wait.Seconds(KeepClearInterval);
        }
    }

    void WatchDeaths()
    {
        deathWatch?.Stop();
        deathWatch = ClearPadsOnDeath && watchedPads.Count > 0 && IsRunning ? Run(WatchKept()) : null;
    }

    /// <summary>Removes the dead some time after their death. The cell watches, because their own objects sleep by then.</summary>
    IEnumerator<Wait> WatchKept()
    {
        while (Area.currentArea != null && watchedPads.Count > 0)
        {
            // FindAll makes a new list, so ClearPad can take pads out of watchedPads during the
            // loop below.
            var dead = watchedPads.FindAll(static pad => IsBeaten(MonsterOn(pad)));
            // With the default times, a monster that dies just after a look is noticed 0.5 seconds
            // later and removed 1 second after that. One that dies during this wait is left for
            // the next pass.
            yield return Wait.Seconds(dead.Count > 0 ? DeathClearDelay : KeepClearInterval);
            foreach (int pad in dead) ClearPad(pad);
        }
    }
}
