/*
 * Shows the offers of an exchange shop beside the details of the selected one. Each late update,
 * Follow compares the selection of the list with itemSelected and passes a new offer to
 * ItemSelected, which fills in the fixed details and calls showList. showList also works alone, to
 * renew costs, ingredients and the button when the player's things change.
 */
using Everglow.Engine.Text;
using Everglow.Engine.Ui;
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

    /// <summary>The offer that the player looks at.</summary>
    public ShopItem? itemSelected { get; private set; }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        Hear(buy.Clicked, onBuyClicked);
    }

    public override void setupShop(shopData s)
    {
        base.setupShop(s);
        // Must follow base.setupShop, which writes the full name. A name of 20 characters loses
        // its last 2.
        if (shopName.Text.Length > LongestName) shopName.Text = shopName.Text[..LongestName];
        list.SetTheList(s.items ?? []);
        // An existing selection is kept; only without one is the first offer taken.
        list.SelectedItem ??= s.items?.FirstOrDefault();
        prevWindow.IsActive = s.items is [_, ..];
        Follow();
    }

    protected override void OnLateUpdate()
    {
        Follow();
        base.OnLateUpdate();
    }

    /// <summary>Shows what is selected, by a click or with keys. What a search hides stays.</summary>
    void Follow()
    {
        // Without the comparison, labels and preview would be set up again at each late update.
        if (list.SelectedItem is ShopItem offer && offer != itemSelected) ItemSelected(offer);
    }

    void ItemSelected(ShopItem offer)
    {
        itemSelected = offer;
        selectedItemName.Text = offer.Name ?? "";
        string[] details = [$"Lv. {offer.EffectiveLevel}", offer.RarityText(), offer.ItemType.ToString()];
        // Empty parts are dropped, so a missing rarity gives "Lv. 5, Pattern" without a doubled
        // comma.
        itemDetails.Text = string.Join(", ", details.Where(static it => it != ""));
        previewImage.setup(offer);
        currency.Show(offer);
        showList();
    }

    protected override void showList()
    {
        base.showList();
        // base.setupShop calls this before the first offer is picked, so only the item count is
        // renewed then.
        if (itemSelected is not { } offer) return;
        string but = ItemWords.NotYet(offer) is { } lacking ? $"\n<color=#FF6666>{lacking}</color>" : "";
        itemCost.Text = $"{offer.Cost}{Token(offer)}{but}";
        turninList.setList(offer.turnins ?? []);
        var state = OfferState.Of(offer);
        (buy.Text, buy.IsDimmed) = (state.Label, state.IsBlocked);          // a press tells why
    }

    static string Token(ShopItem offer)
    {
        if (!offer.HasToken) return "";
        // A temporary turn-in lends its checks of what is owned and worn to the token. TokName is
        // printed directly, so Name stays unset.
        var token = new mergeItemTurnin { ItemID = offer.TokID, quantity = offer.TokQty };
        string color = token.IsThere ? "#66FF66" : "#FF6666";
        return $"\n<color={color}>Requires {offer.TokQty}x {offer.TokName}{(token.IsWorn ? " (unequip to trade)" : "")}</color>";
    }

    void onBuyClicked()
    {
        if (itemSelected is { } offer) Shop.buyItem(offer);
    }
}
