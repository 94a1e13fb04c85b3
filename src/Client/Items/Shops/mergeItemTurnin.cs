using Everglow.Entities;

namespace Everglow.Items;

/// <summary>Things that the player gives for an offer, such as an ingredient of a recipe.</summary>
public sealed class mergeItemTurnin
{
    public int ItemID;
    public int quantity;
    public string? Name;

    static Inventory Bag => Entity.myPlayerData.playerInventory;

    internal int Owned => Bag.getTradeableQuantity(ItemID);
    internal bool IsThere => Owned >= quantity;
    /// <summary>Whether there would be enough, if the player took it off.</summary>
    internal bool IsWorn => Bag.wornBlocksTrade(ItemID, quantity);
}
