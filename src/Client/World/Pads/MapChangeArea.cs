using Everglow.Entities;

namespace Everglow.World;

/// <summary>An exit to another map.</summary>
[ForArchives]
public sealed class MapChangeArea : MapZone
{
    public string DialogMessage = "Go to Kessford Town?", Area = "Kessford", TargetCell = "Enter", TargetSpawnPad = "Spawn";
    public bool AskFirst = true, NotAlowedDuringCombat = true;

    /// <summary>Raised with the reason when a fight keeps the player from leaving.</summary>
    public static Signal<string> Refused { get; } = new();

    protected override void OnPlayerEnter()
    {
        if (!World.Area.PlayerMayLeave()) return;
        if (NotAlowedDuringCombat && Entity.mainPlayer is { currentState: Entity.State.Combat })
        {
            Log.Info("Can't change maps while in combat");
            Refused.Raise("Can't change maps during combat");
            return;
        }
        if (!AskFirst)
        {
            Go();
            return;
        }
        Ask("Change Map", DialogMessage == "" ? $"Go to {Area.ToUpperInvariant()}?" : DialogMessage, "Go", Go, "Stay", false);
    }

    /// <summary>The player stays in this map until the server has agreed.</summary>
    void Go() => World.Area.SendTransfer(Area.ToLowerInvariant().Replace("map-", ""), "", TargetCell, TargetSpawnPad);
}
