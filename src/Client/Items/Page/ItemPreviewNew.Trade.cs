using Everglow.Entities;
using Everglow.Ui;

namespace Everglow.Items;

// Buying from a shop, and selling to it.
public sealed partial class ItemPreviewNew
{
    const string InBankWarning = "You already own this item. It is in your bank.";

    /// <summary>Raised with what the player wants to buy, and with the id of what is to be sold. The open shop hears them.</summary>
    public static Signal<ShopItem> OnBuyItem { get; } = new();
    /// <inheritdoc cref="OnBuyItem"/>
    public static Signal<int> OnSellItem { get; } = new();
    /// <summary>What the player reads when the server says that the item is in the bank.</summary>
    public static string? BuyInBankWarning { get; private set; }

    int SellValue => (item as InventoryItem)?.getSellValue() ?? -1;

    (string Label, bool IsUsable) BuyLabel => item.isTrait ? ("Apply", item is not ShopItem { Locked: true }) : (item.Cost > 0 ? "Buy" : "Get", true);

    void Sell()
    {
        var (sold, value) = (item, SellValue);
        if (value < 0)
        {
            UIMessageBox.Show("Whoops!", "You can not sell this item.", Refused);
            return;
        }
        UIConfirmation.Ask("Sell", string.Create(CultureInfo.InvariantCulture, $"Are you sure you want to sell {sold.Name} for {value:N0}{(sold.Coins ? " GM" : " Gold")}?"), "Yes", () =>
        {
            OnSellItem.Raise(sold.ID);
            if (this.IsAlive() && item == sold) CloseClicked();
        }, "No");
    }

    void Buy()
    {
        if (item is not ShopItem offer) return;
        if (offer.isTrait || offer.ItemType == iType.Pattern)
        {
            ChooseTarget(offer);
            return;
        }
        if (offer.isClass || HasPoolSpaceFor(offer))
        {
            BuyInBankWarning = InBankWarning;
            OnBuyItem.Raise(offer);
        }
        else UIMessageBox.Show("Whoops!", "You don't have enough space to purchase this item.", Refused);
        CloseClicked();
    }

    /// <summary>Lets the player choose what a gem or a trait is for, in place of this page.</summary>
    static void ChooseTarget(ShopItem offer)
    {
        if (offer is { isTrait: true, Locked: true }) UIMessageBox.Show("Locked", "You haven't unlocked this trait yet.", Refused);
        else if (!offer.hasRequirement(Entity.mainPlayer)) UIMessageBox.Show("Shop", offer.failMessage(), Refused);
        else PatternPreview.Open(offer);
    }

    /// <summary>Whether the player has room for one more of it.</summary>
    static bool HasPoolSpaceFor(Item offer)
    {
        var data = Entity.myPlayerData;
        if (offer.HouseInventory) return data.houseItems.Count < data.Info?.HouseSlots || data.houseItems.Exists(owned => owned.ID == offer.ID);
        if (offer.ItemType == iType.Pattern) return data.playerInventory.PatternCount < Inventory.GemSlots;
        return offer.isMiscPool ? data.playerInventory.MiscCount < data.Info?.BagSlots : data.hasInventorySpace(1);
    }
}
