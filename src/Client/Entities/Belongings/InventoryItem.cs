using System.ComponentModel;

namespace Everglow.Entities;

/// <summary>An item that the player owns.</summary>
public class InventoryItem : Item
{
    /// <summary>The entry of the loot bag that it is in; -1 for an item that the player owns.</summary>
    [DefaultValue(-1)] public int LootID = -1;
    public int CharItemID;
    public bool Banked;
    public bool Equipped;
    public DateTime purchaseDate;
}
