using Everglow.Entities;
using Everglow.Figures;
using Everglow.Ui;

namespace Everglow.World;

/// <summary>The root of a map; its children are the cells, one of which is active.</summary>
[ForArchives, Indispensable]
public sealed class MapPrefab : StateMachine
{
    /// <summary>The cell that was switched to last.</summary>
    [CodeOnly] public MapCell? MapCell { get; private set; }
    Routine? _activeCellSwap;

    /// <summary>Switches to another cell, or enters the same one again.</summary>
    /// <returns>Whether the map has that cell.</returns>
    public bool changeCell(string? frame, string? pad)
    {
        if (frame == null || Object.Find(frame)?.Get<MapCell>() is not { } cell)
        {
            Log.Warning($"changeCell: cell '{frame}' not in current map; ignoring stale move.");
            return false;
        }
        // The first cell is hidden by the loading screen of the map.
        if (Current != null) Curtain.Draw(Curtain.Slow, () => cell.IsEveryoneLoaded);
        if (Entity.mainPlayer is { } player) (player.Frame, player.Pad, player.target) = (frame, pad, null);
        Game.Instance?.ResetEntityContainer();
        if (Current?.Name == frame) Exit();
        Change(frame);
        MapCell = cell;
        _activeCellSwap?.Stop();
        _activeCellSwap = Run(Swap(cell));
        return true;
    }

    IEnumerator<Wait> Swap(MapCell cell)
    {
        if (cell.IsRunning) yield return Wait.For(cell.Run(cell.InitAsync()));
        ResetPetPosition();
        _activeCellSwap = null;
    }

    static void ResetPetPosition()
    {
        if (Entity.mainPlayer?.petGO.OrNull()?.Get<FollowerGameObject>() is { } follower) follower.ResetPosition();
    }
}
