using Everglow.Entities;
using Everglow.Ui;

namespace Everglow.Items;

/// <summary>Buying from shops and selling to them. Each offer names its shop, so a second shop can open over the first.</summary>
public static class Shop
{
    const string Refused = "SFX_Error";

    public static bool IsOpen => GameWindows.Find<ItemShop>() != null || GameWindows.Find<MergeShop>() != null;

    /// <summary>Buys an offer. For a gem or a trait the player first chooses what it is for.</summary>
    /// <param name="offer">The offer.</param>
    /// <param name="done">Called unless the player thinks better of it.</param>
    public static void buyItem(ShopItem offer, Action? done = null)
    {
        if (offer is { isTrait: true, Locked: true }) UIMessageBox.Show("Locked", "You haven't unlocked this trait yet.", Refused);
        else if (OfferState.WhyOwned(offer) is { } owned) UIMessageBox.Show("Whoops!", owned, Refused);
        else if (!offer.hasRequirement(Entity.mainPlayer)) UIMessageBox.Show("Shop", offer.failMessage() + HowToFree(offer), Refused);
        else if (offer.isTrait || offer.ItemType == iType.Pattern) PatternPreview.Open(offer);
        else if (!offer.isClass && !HasPoolSpaceFor(offer))
            UIMessageBox.Show("Whoops!", "You don't have enough space to purchase this item.", Refused);
        else if (Doubt(offer) is var (what, question))
        {
            UIConfirmation.Ask(what, question, what, () =>
            {
                Send(offer);
                done?.Invoke();
            }, "Cancel");
            return;
        }
        else Send(offer);
        done?.Invoke();
    }

    /// <summary>What the player is asked before he gives a thing that he could wear, or gets one that he cannot wear yet.</summary>
    static (string What, string Question)? Doubt(ShopItem offer)
    {
        var worth = OfferState.TradeItems(offer).Select(static part => Entity.myPlayerData.playerInventory[part.ItemID])
            .Where(static own => own is { EquipSpot: > EquipSpots.None }).Select(static own => own!.Name).ToList();
        string? lacking = ItemWords.NotYet(offer);
        if (worth.Count == 0) return lacking == null ? null : ("Buy", $"{lacking} Buy {offer.Name} all the same?");
        string trade = $"Give {string.Join(" and ", worth)} for {offer.Name}";
        return ("Trade", lacking == null ? $"{trade}?" : $"{lacking} {trade} all the same?");
    }

    /// <summary>A weapon is only taken off for another one.</summary>
    static string HowToFree(ShopItem offer) =>
        OfferState.TradeItems(offer).Exists(static part => part.IsWorn
            && Entity.myPlayerData.playerInventory[part.ItemID] is { EquipSpot: EquipSpots.Weapon })
            ? " To free your weapon, equip another one." : "";

    static void Send(ShopItem offer) => PendingRequests.Send(new RequestBuyItem(offer.ID, offer.shopID, offer.ShopItemID));

    /// <summary>Whether a player can own many of an offer, and so may want to buy it again at once.</summary>
    internal static bool HasMore(ShopItem offer) => offer is { StackSize: > 1, isClass: false };

    /// <summary>Whether the player can buy one more of a thing with the next press. No message may get between.</summary>
    internal static bool OffersMore(int itemID) =>
        (ItemPreviewNew.current?.Offer ?? GameWindows.Find<MergeShop>()?.itemSelected) is { } offer && offer.ID == itemID && HasMore(offer);

    /// <summary>Sells one of what the player owns of an item.</summary>
    public static void sellItem(int itemID)
    {
        if (Entity.myPlayerData.playerInventory.isItemInInventory(itemID)) PendingRequests.Send(new RequestSellItem(itemID, 1));
    }

    /// <summary>Whether the player has room for one more of it. It may also take the place of something that he gives for it.</summary>
    static bool HasPoolSpaceFor(ShopItem offer)
    {
        var data = Entity.myPlayerData;
        if (offer.HouseInventory)
            return data.houseItems.Count < data.Info?.HouseSlots || data.houseItems.Exists(owned => owned.ID == offer.ID);
        var bag = data.playerInventory;
        if (bag.isItemInInventory(offer.ID) || (offer.isMiscPool ? bag.MiscCount : bag.ItemCount) < data.Info?.BagSlots) return true;
        var given = OfferState.TradeItems(offer);
        return (offer.isMiscPool ? bag.GetMiscItems() : bag.GetBagItems())
            .Any(it => given.Exists(part => part.ItemID == it.ID && part.quantity >= it.Quantity));
    }
}
