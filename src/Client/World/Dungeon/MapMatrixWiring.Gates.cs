using Everglow.Entities;
using Everglow.Ui;

namespace Everglow.World;

// Closing the exits of cells whose enemies are still alive.
[ForArchives]
public sealed partial class MapMatrixWiring
{
    const string PathBlockerName = "PathBlocker";

    public bool GateExits = true;
    /// <summary>What stands in a closed exit; by default the object "PathBlocker" of the map.</summary>
    public SceneObject? PathBlockerTemplate;
    public float GateCheckInterval = 0.5f;

    readonly List<CellExitGate> gates = [];
    bool hasSeenEnd;

    /// <summary>Whether the player has fought his way into it, but has not come to the last room.</summary>
    bool IsHalfway => !hasSeenEnd && gates.Exists(static gate => gate.IsOpen);

    /// <summary>Asks first if a journey would end a visit halfway. The next one begins anew.</summary>
    internal static void BeforeLeaving(Action go, Action? stay)
    {
        if (Scenes.First<MapMatrixWiring>() is not { IsHalfway: true }) go();
        else UIConfirmation.Ask("Leave", "Leave halfway? The rooms that you have cleared fill again, and the way through them changes.",
            "Leave", go, "Stay", stay);
    }

    protected override void OnEnabled() => Hear(MapCell.OnChangeCellStart, () => hasSeenEnd |= Entity.mainPlayer?.Frame == EndCell);

    void GateCellExits()
    {
        var old = new List<CellExitGate>();
        Object.GetAllBelow(old, true);
        foreach (var gate in old) gate.Object.Destroy();
        gates.Clear();
        var gated = new List<string>();
        foreach (var way in Connections)
        {
            if (way.Pad is not { Object.IsActive: true } pad || Cells.Find(cell => cell.Name == way.FromCell) is not { } from) continue;
            if (Own<CellRandomizer>(from.Cell).LastOrDefault()?.KeptEnemyPads is not { Count: > 0 } enemies) continue;
            if (BuildBlocker(way, pad) is not { } blocker) return;
            gated.Add($"{way.FromCell} -> {way.ToCell}");
            pad.Object.IsActive = false;
            var gate = blocker.Add<CellExitGate>();
            gate.Watch(pad.Object, enemies, GateCheckInterval);
            gates.Add(gate);
        }
        Log.Info($"MapMatrixWiring: {gated.Count} exit(s) gated{(gated.Count > 0 ? " - " + string.Join(", ", gated) : "")}.");
    }

    SceneObject? BuildBlocker(Connection way, MapGoToCell pad)
    {
        var model = PathBlockerTemplate.OrNull() ?? Object.Find(PathBlockerName) ?? Object.FindDeep(PathBlockerName);
        if (model == null)
        {
            Log.Error("MapMatrixWiring: no object called \"PathBlocker\" to copy, "
                + "so the exits are left open rather than shut with nothing to show for it. Point Path Blocker Template at one.");
            return null;
        }
        var blocker = model.Clone(pad.Transform.Parent);
        blocker.Name = $"PathBlocker (gate to {way.ToCell})";
        blocker.Transform.Position = pad.Transform.Position;
        blocker.IsActive = true;
        return blocker;
    }
}
