using Everglow.Core.Util;
using Everglow.Ui.Windows;

namespace Everglow.Combat;

/// <summary>Drives the player's own fighting.</summary>
public sealed class Combat : Singleton<Combat>
{
    /// <summary>Whether the server knows the shape of the map, so that it wants to know where feet stand.</summary>
    [CodeOnly] public bool mapHasGeometry;

    /// <summary>Whether the player fights, or lies on the ground.</summary>
    public bool inCombat() => Entity.mainPlayer is { currentState: not Entity.State.Alive };

    /// <summary>Whether the player is free to leave the cell.</summary>
    public static bool CanChangeCells => Entity.mainPlayer is { isMovementBlocked: false };

    /// <summary>Tells the player why something does not work now.</summary>
    public void DisplayCombatMessage(string message, bool center) => UINotify.Show($"<color=red>{message}</color>");
}
