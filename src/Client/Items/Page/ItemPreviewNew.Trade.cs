using System.Numerics;
using Everglow.Engine.Text;
using Everglow.Entities;
using Everglow.Ui;

namespace Everglow.Items;

// Buying from a shop, and selling to it.
public sealed partial class ItemPreviewNew
{
    const float LockSpace = 34;

    [Required] public SceneObject requirementBox = null!, buttonLockIcon = null!;
    [Required] public TextLabel requirementMessage = null!;
    [Required] public CurrencySign currency = null!;
    [Required] public ItemListTurnin requiredItems = null!;

    /// <summary>What is for sale on this page.</summary>
    public ShopItem? Offer => pMode == previewMode.Buy ? item as ShopItem : null;

    int SellValue => (item as InventoryItem)?.getSellValue() ?? -1;

    /// <summary>Shows what the player gives for an offer, or why it cannot be bought.</summary>
    void ApplyShopState(OfferState? state)
    {
        bool isLocked = item is ShopItem { Locked: true };
        if (buttonLockIcon.IsActive != isLocked)
        {
            buttonLockIcon.IsActive = isLocked;
            ButtonLabel.Rect.OffsetMin += new Vector2(isLocked ? LockSpace : -LockSpace, 0);
        }
        requirementBox.IsActive = state?.Message != null;
        requirementMessage.Text = state?.Message ?? "";
        requiredItems.setList(state?.Needed ?? []);
    }

    void Sell()
    {
        var (sold, value) = (item, SellValue);
        if (value < 0)
        {
            UIMessageBox.Show("Whoops!", "You can not sell this item.", Refused);
            return;
        }
        string question = $"Are you sure you want to sell {sold.Name} for {value:N0}{(sold.Coins ? " GM" : " Gold")}?";
        UIConfirmation.Ask("Sell", question, "Yes", () =>
        {
            Shop.sellItem(sold.ID);
            if (this.IsAlive() && item == sold) CloseClicked();
        }, "No");
    }

    void Buy()
    {
        if (item is not ShopItem offer) return;
        Shop.buyItem(offer, () =>
        {
            // The window that asks what a gem or a trait is for takes the place of this one. Of other things, the next press buys one more.
            if (this.IsAlive() && !offer.isTrait && offer.ItemType != iType.Pattern && !Shop.HasMore(offer)) CloseClicked();
        });
    }
}
