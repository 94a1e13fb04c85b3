using Everglow.Engine.Text;
using Everglow.Engine.Ui;
using Everglow.Entities;
using Everglow.Ui;

namespace Everglow.Items;

/// <summary>An exchange shop, which takes things for things.</summary>
[Window("UI/MergeShop 2026")]
public sealed class MergeShop : ShopWindow
{
    const int LongestName = 18;

    [Required] public ItemListTurnin turninList = null!;
    [Required] public TextLabel selectedItemName = null!, itemDetails = null!, itemCost = null!;
    /// <summary>What is shown of the selected item.</summary>
    [Required] public SceneObject prevWindow = null!;
    [Required] public PreviewSpriteImage previewImage = null!;
    [Required] public CurrencySign currency = null!;
    [Required] public Button buy = null!;

    ShopItem? itemSelected;

    protected override void OnEnabled()
    {
        base.OnEnabled();
        Hear(list.Chosen, item => ItemSelected(item as ShopItem));
        Hear(buy.Clicked, onBuyClicked);
    }

    public override void setupShop(shopData s)
    {
        int before = itemSelected?.ShopItemID ?? 0;
        base.setupShop(s);
        if (shopName.Text.Length > LongestName) shopName.Text = shopName.Text[..LongestName];
        list.SetTheList(s.items ?? []);
        ItemSelected(s.items?.Find(offer => offer.ShopItemID == before) ?? s.items?.FirstOrDefault());
    }

    void ItemSelected(ShopItem? offer)
    {
        list.SelectedItem = itemSelected = offer;
        prevWindow.IsActive = offer != null;
        if (offer == null) return;
        selectedItemName.Text = offer.Name ?? "";
        string[] details = [string.Create(CultureInfo.InvariantCulture, $"Lv. {offer.EffectiveLevel}"), offer.RarityText(), offer.ItemType.ToString()];
        itemDetails.Text = string.Join(", ", details.Where(static it => it != ""));
        previewImage.setup(offer);
        currency.Show(offer);
        Refresh();
    }

    protected override void Refresh()
    {
        base.Refresh();
        if (itemSelected is not { } offer) return;
        itemCost.Text = offer.Cost.ToString("N0", CultureInfo.InvariantCulture) + Token(offer);
        turninList.setList(offer.turnins ?? []);
        var state = OfferState.Of(offer);
        buy.Text = state.Label;
        buy.Interactable = !state.IsBlocked || offer.Locked;           // a press on a locked one tells why it is locked
    }

    static string Token(ShopItem offer)
    {
        if (!offer.HasToken) return "";
        var token = new mergeItemTurnin { ItemID = offer.TokID, quantity = offer.TokQty };
        return $"\n<color={(token.IsThere ? "#66FF66" : "#FF6666")}>Requires {offer.TokQty}x {offer.TokName}{(token.IsWorn ? " (unequip to trade)" : "")}</color>";
    }

    void onBuyClicked()
    {
        if (itemSelected is { } offer) Shop.Buy(offer);
    }
}
