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

    /// <summary>A fight has kept the player here, who may still stand on it when that is over.</summary>
    bool waits;

    protected override void OnEnabled()
    {
        base.OnEnabled();
        waits = false;
        Hear(Entity.LeftCombat, it =>
        {
            if (waits && it is { isMainPlayer: true, currentState: Entity.State.Alive }) Run(GoAfterFight());
        });
    }

    /// <summary>What the fight has blocked is free again only in the next frame.</summary>
    IEnumerator<Wait> GoAfterFight()
    {
        yield return Wait.NextFrame;
        if (playerOverlapping) OnPlayerEnter();
    }

    protected override void OnPlayerEnter()
    {
        waits = false;
        if (!World.Area.PlayerMayLeave()) return;
        if (NotAlowedDuringCombat && Entity.mainPlayer is { currentState: Entity.State.Combat })
        {
            Log.Info("Can't change maps while in combat");
            waits = true;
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
