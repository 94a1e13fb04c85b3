using System.ComponentModel;
using Everglow.Entities;
using Newtonsoft.Json;

namespace Everglow.Items;

public sealed class ShopItem : Item, Requirement
{
    public int ShopItemID;
    /// <summary>The shop that it belongs to.</summary>
    [JsonIgnore] public int shopID;
    /// <summary>The stock that is left; -1 for no limit.</summary>
    [DefaultValue(-1)] public int QuantityRemain = -1;
    /// <summary>Why the player could not buy it when that was last asked.</summary>
    public string? fail;
    public string? FactionName;
    public List<mergeItemTurnin>? turnins;
    public int TokID;
    public int TokQty;
    public string? TokName;
    public bool Locked;

    public override Pattern? GetPattern() => ItemPattern;

    /// <summary>Whether the player has the money for it. What a trait costs are slots of a gem.</summary>
    internal bool IsAffordable => isTrait || Entity.myPlayerData.Info?.hasMoney(this) != false;
    internal bool HasToken => TokID > 0 && TokQty > 0;
    internal string LockedText => string.IsNullOrEmpty(RequireText) ? "You haven't unlocked this item yet." : RequireText;

    public bool hasRequirement(Player? p)
    {
        fail = Refusal(Entity.myPlayerData.playerInventory);
        return fail == null;
    }

    public string failMessage() => fail ?? "";

    string? Refusal(Inventory owned) =>
        Locked ? LockedText
        : !IsAffordable ? "You do not have enough money!"
        : HasToken && owned.getTradeableQuantity(TokID) < TokQty
            ? owned.wornBlocksTrade(TokID, TokQty) ? $"Unequip your {TokName} to trade it." : $"You need {TokQty}x {TokName}."
        : turnins?.Exists(static part => !part.IsThere) == true ? "Missing required items."
        : null;
}
