using Everglow.Engine.Text;
using Everglow.Entities;
using Everglow.Ui;

namespace Everglow.Items;

/// <summary>What the windows of all shops have in common.</summary>
public abstract class ShopWindow : ItemWindow
{
    [Required] public ItemList list = null!;
    [Required] public TextLabel shopName = null!, textItemCap = null!;

    protected shopData shop { get; private set; } = new();

    /// <summary>Opens a shop in place of any other, or shows what has changed in it.</summary>
    internal static void Open<T>(shopData s) where T : ShopWindow
    {
        if (GameWindows.Find<T>() is { } open && open.shop.shopID != s.shopID) GameWindows.Close(open.Object);
        else GameWindows.CloseChosen();            // the page of an offer that may be unlocked or sold out by now
        GameWindows.Open<T>()?.setupShop(s);
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        GameWindows.Close<UILoot>();               // it lay over the inventory, and would cover this list
        FollowItems();
        Hear(PlayerInfo.MoneyUpdated, ShowListNoScrollReset);
    }

    public virtual void setupShop(shopData s)
    {
        shop = s;
        shopName.Text = s.Name ?? "";
        showList();
    }

    /// <summary>Shows what the player has now.</summary>
    protected override void showList() => textItemCap.Text = InventoryPool.All[0].CountText(TabType.All);

    protected override void OnUpdate()
    {
        bool isCovered = PatternPreview.CoversList;
        if (list.rows.Enabled == isCovered) Cover(isCovered);
    }

    /// <summary>Hides what would stand out from under the list of items for a gem, or take its keys.</summary>
    protected virtual void Cover(bool on) => list.rows.Enabled = !on;

    public override void closeClick()
    {
        GameWindows.CloseChosen();
        base.closeClick();
    }
}
