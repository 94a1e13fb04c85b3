using Everglow.Entities;
using Everglow.Fight;
using Everglow.Ui;

namespace Everglow.World;

/// <summary>An exit to another map.</summary>
public sealed class MapChangeArea : MapZone
{
    public string DialogMessage = "Go to Kessford Town?", Area = "Kessford", TargetCell = "Enter", TargetSpawnPad = "Spawn";
    public bool AskFirst = true, NotAlowedDuringCombat = true;

    protected override void OnPlayerEnter()
    {
        if (!Combat.CanChangeCells) return;
        if (NotAlowedDuringCombat && Entity.mainPlayer is { currentState: Entity.State.Combat })
        {
            Log.Info("Can't change maps while in combat");
            Combat.Instance?.DisplayCombatMessage("Can't change maps during combat", true);
            return;
        }
        if (!AskFirst)
        {
            Go();
            return;
        }
        UIConfirmation.BlockScreen = false;
        Ask("Change Map", DialogMessage == "" ? $"Go to {Area.ToUpperInvariant()}?" : DialogMessage, "Go", Go, "Stay");
    }

    /// <summary>The player stays in this map until the server has agreed.</summary>
    void Go() => World.Area.SendTransfer(Area.ToLowerInvariant().Replace("map-", ""), "", TargetCell, TargetSpawnPad);
}
