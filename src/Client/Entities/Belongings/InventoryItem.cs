using System.ComponentModel;

namespace Everglow.Entities;

/// <summary>An item that the player owns.</summary>
public class InventoryItem : Item
{
    /// <summary>The entry of the loot bag it waits in; -1 for what is owned.</summary>
    [DefaultValue(-1)] public int LootID = -1;
    public int CharItemID;
    public bool Banked;
    public bool Equipped;
    public DateTime purchaseDate;
}
