using Everglow.Entities;

namespace Everglow.Houses;

/// <summary>What the list of furniture asks of the room that the player furnishes.</summary>
public static class HouseEditor
{
    /// <summary>Raised when pieces were added or removed, or the house was cleared: the list shows its numbers again.</summary>
    public static Signal CountsChanged { get; } = new();

    /// <summary>Whether the player furnishes a room now. The list opens and closes with it.</summary>
    public static bool IsEditMode => HouseItemManager.IsEditMode;

    /// <summary>Whether the room has changes that are not saved.</summary>
    public static bool IsDirty => HouseItemManager.Instance is { IsDirty: true };

    /// <summary>How many pieces of an item stand in the whole house.</summary>
    public static int GetPlacedCount(int itemID) => HouseItemManager.Instance?.GetPlacedCount(itemID) ?? 0;

    /// <summary>Puts a piece into the middle of the room. Whether the player has one left, the list has asked.</summary>
    public static void Place(InventoryItem item)
    {
        if (item is HouseItem furniture) HouseItemManager.Instance?.PlaceNewItem(furniture);
    }

    /// <summary>Ends furnishing, and asks first if something is not saved.</summary>
    public static void Exit() => HouseUICanvasController.Instance?.ExitEditMode();

    /// <summary>Lets a line rise over the room, such as "You have no more of that item."</summary>
    public static void ShowStatusText(string message) => HouseUICanvasController.Instance?.ShowStatusText(message);
}
