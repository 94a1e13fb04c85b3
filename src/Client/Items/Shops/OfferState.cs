using Everglow.Entities;

namespace Everglow.Items;

/// <summary>What the button for an offer says: what the player gives for it, or why it cannot be bought now.</summary>
/// <param name="Label">The text of the button.</param>
/// <param name="IsBlocked">Whether it cannot be bought.</param>
/// <param name="Message">What stands above the button, if anything.</param>
public sealed record OfferState(string Label, bool IsBlocked = false, string? Message = null)
{
    /// <summary>The things that the player gives for it.</summary>
    public IReadOnlyList<mergeItemTurnin> Needed { get; init; } = [];

    public static OfferState Of(ShopItem offer)
    {
        if (offer.Locked) return new("Locked", true, offer.LockedText);
        if (TryGetShopOwnership(offer, out var owned) && owned.Full) return new(owned.FullText, true);
        var needed = TradeItems(offer);
        string? lacking = Short(needed) ?? (offer.IsAffordable ? null : offer.Coins ? "Not Enough GM" : "Not Enough Gold");
        string label = offer.isTrait ? "Apply" : offer.ItemType == iType.Pattern ? "Buy & Apply"
            : Counted(needed.Count == 0 ? offer.Cost > 0 ? "Buy" : "Get" : TradeFor(offer), owned);
        return new(lacking ?? label, lacking != null, needed.Count == 0 ? null : "<b>Required Items</b>") { Needed = needed };
    }

    static string TradeFor(ShopItem offer) =>
        offer.Cost < 1 ? "Trade" : $"Trade {offer.Cost:N0}{(offer.Coins ? " GM" : " Gold")}";

    /// <summary>The token and the ingredients of an offer.</summary>
    internal static List<mergeItemTurnin> TradeItems(ShopItem offer)
    {
        List<mergeItemTurnin> needed = offer.HasToken
            ? [new() { ItemID = offer.TokID, quantity = offer.TokQty, Name = offer.TokName }] : [];
        needed.AddRange(offer.turnins ?? []);
        return needed;
    }

    static string? Short(List<mergeItemTurnin> needed)
    {
        var missing = needed.FindAll(static part => !part.IsThere);
        return missing.Count == 0 ? null : missing.TrueForAll(static part => part.IsWorn) ? "Unequip to Trade" : "More Items Required";
    }

    static string Counted(string label, ShopOwnership owned) => owned.Max >= 2 ? $"{label} ({owned.Count}/{owned.Max})" : label;

    /// <summary>How many of an item the player has, in bag and bank, and how many he can have.</summary>
    readonly record struct ShopOwnership(int Count, int Max, bool InBank = false)
    {
        public bool Full => Count >= Max;
        public string FullText => Max >= 2 ? $"You already own {Count}/{Max}" : InBank ? "Already owned in bank" : "Already owned";
    }

    /// <summary>What the player reads who wants to buy more than he can have; null if he may.</summary>
    public static string? WhyOwned(ShopItem offer) =>
        offer.Locked || !TryGetShopOwnership(offer, out var owned) || !owned.Full ? null
        : owned.InBank ? ResponseBuyItem.BuyInBankWarning : "You already own this item!";

    /// <summary>False for what the player can have any number of.</summary>
    static bool TryGetShopOwnership(ShopItem offer, out ShopOwnership owned)
    {
        owned = default;
        if (offer.HouseInventory || offer.isTrait || offer.ItemType == iType.Pattern) return false;
        var inventory = Entity.myPlayerData.playerInventory;
        var (own, stored) = (inventory[offer.ID], inventory.getBankedItem(offer.ID));
        owned = !offer.isClass && offer.StackSize > 1 ? new((own?.Quantity ?? 0) + (stored?.Quantity ?? 0), offer.StackSize)
            : new(own == null && stored == null ? 0 : 1, 1, own == null && stored != null);
        return true;
    }
}
