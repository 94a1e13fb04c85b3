/*
 * Shows one list that holds either the goods of the shop or the sorted belongings of the player,
 * depending on the selected side. ShopWindow.setupShop stores the shop and then calls showList,
 * which is overridden here; a click on a side goes through ShowSide to the same method.
 */
using Everglow.Entities;
using Everglow.Ui;

namespace Everglow.Items;

/// <summary>A shop: its goods, and what the player can sell.</summary>
[Window("UI/Shop")]
public sealed class ItemShop : ShopWindow
{
    /// <summary>The tabs "Buy" and "Sell".</summary>
    [Required] public ListTabs sides = null!;
    [Required] public SceneObject buyBG = null!, sellBG = null!;
    [Required] public WebEditButton _webEdit = null!;

    bool IsSelling => sides.Selected == TabType.Sell;

    protected override void OnCreated() => sides.Select(TabType.Buy);

    protected override void OnEnabled()
    {
        base.OnEnabled();
        Hear(sides.OnTabClicked, _ => ShowSide());
        // IsSelling is read at the click, so the page opens in the mode of the side then shown.
        Hear(list.OnItemClicked, item => list.OpenPage(item, IsSelling ? ItemPreviewNew.previewMode.Sell : ItemPreviewNew.previewMode.Buy));
    }

    protected override void Cover(bool on)
    {
        base.Cover(on);
        sides.Object.IsActive = list.tabs!.Object.IsActive = !on;
    }

    public override void setupShop(shopData s)
    {
        base.setupShop(s);
        (_webEdit.AddURL, _webEdit.AddParam) = ("Shop/Edit", $"?shopID={s.shopID}");
    }

    void ShowSide()
    {
        // A page opened on the other side would still be in that side's mode.
        GameWindows.CloseChosen();
        list.tabs!.WhichTabsToShow(IsSelling ? InventoryPool.TabsOfBag : Enum.GetValues<TabType>());
        showList();
        list.RefreshCurrentTab();
    }

    protected override void showList()
    {
        base.showList();
        (buyBG.IsActive, sellBG.IsActive) = (!IsSelling, IsSelling);
        list.SetTheList(IsSelling ? ItemSort.SortList(Entity.myPlayerData.playerInventory.GetItems()).ToList() : shop.items ?? []);
    }
}
