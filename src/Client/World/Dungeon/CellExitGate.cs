namespace Everglow.World;

/// <summary>Stands in an exit of a dungeon until the enemies of the cell are dead.</summary>
public sealed class CellExitGate : Component
{
    /// <summary>Seconds until the first check, because monsters appear one by one.</summary>
    const float SettleDelay = 1;
    /// <summary>How long it waits for monsters that do not load.</summary>
    const int LoadGrace = 10;

    static readonly List<CellExitGate> live = [];

    SceneObject? pad;
    IReadOnlyList<int> monsterPads = [];
    float interval = 0.5f, waited;
    bool opened;

    /// <summary>Raised when a gate closes, opens or is gone.</summary>
    public static Signal Changed { get; } = new();

    public bool IsOpen => opened;

    /// <summary>Whether a closed gate hides this exit.</summary>
    public static bool Holds(SceneObject? exit) => exit != null && live.Exists(gate => gate.IsAlive() && gate.pad == exit);

    /// <summary>Hides an exit until the monsters are dead.</summary>
    public void Watch(SceneObject exit, IEnumerable<int> monsters, float checkInterval)
    {
        (pad, monsterPads, interval, waited, opened) = (exit, [.. monsters], MathF.Max(0.05f, checkInterval), 0, false);
        live.RemoveAll(static gate => !gate.IsAlive());
        if (!live.Contains(this)) live.Add(this);
        Changed.Raise();
        if (IsRunning) Run(WatchCell());
    }

    protected override void OnEnabled()
    {
        if (pad != null && !opened) Run(WatchCell());
    }

    protected override void OnDestroyed()
    {
        if (live.Remove(this)) Changed.Raise();
    }

    /// <summary>Runs while the player is in the cell.</summary>
    IEnumerator<Wait> WatchCell()
    {
        yield return Wait.Seconds(SettleDelay);
        for (waited = 0; !opened; waited += interval)
        {
            if (Poll())
            {
                Open();
                yield break;
            }
            yield return Wait.Seconds(interval);
        }
    }

    /// <returns>Whether the way is free.</returns>
    bool Poll()
    {
        var loading = new List<int>();
        foreach (int id in monsterPads)
        {
            if (CellRandomizer.MonsterOn(id) is not { } monster || CellRandomizer.IsBeaten(monster)) continue;
            if (monster.eGO.IsAlive()) return false;
            loading.Add(id);
        }
        if (loading.Count == 0) return true;
        if (waited < LoadGrace) return false;
        Log.Warning($"CellExitGate on {Object.Name}: pad {string.Join(", ", loading)} never finished downloading in {LoadGrace}s - "
            + "treating it as dealt with and opening the way on.");
        return true;
    }

    /// <summary>Opens all gates of the cell.</summary>
    public void Open()
    {
        if (opened) return;
        opened = true;
        live.Remove(this);
        if (pad.IsAlive()) pad.IsActive = true;
        var others = new List<CellExitGate>();
        Object.GetAbove<MapCell>(true)?.Object.GetAllBelow(others, true);
        foreach (var gate in others) gate.Open();
        Changed.Raise();
        Object.Destroy();
    }
}
