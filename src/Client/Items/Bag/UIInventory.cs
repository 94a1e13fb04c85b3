using Everglow.Engine.Graphics;
using Everglow.Engine.Text;
using Everglow.Engine.Ui;
using Everglow.Entities;
using Everglow.Input;
using Everglow.Ui;

namespace Everglow.Items;

/// <summary>All that the player owns.</summary>
[Window("UI/Inventory")]
public sealed class UIInventory : ItemWindow
{
    const float SlideTime = 0.2f;

    [Required] public ItemList list = null!;
    [Required] public ListTabs tabs = null!;
    /// <summary>A button for each of <see cref="InventoryPool.All"/>.</summary>
    [Required] public Toggle[] pools = [];
    [Required] public TextLabel textItemCap = null!;
    [Required] public TextPlayerMoney goldMoney = null!;
    [Required] public Image goldIcon = null!;
    [Required] public Sprite dustIconSprite = null!;
    /// <summary>Slides the window away when it closes.</summary>
    [Required] public UIMovementTransform slide = null!;

    Sprite? goldIconSprite;
    InventoryPool pool = InventoryPool.All[0];
    bool isClosing;

    /// <summary>Whether it shows the loose gems, which have orders of their own.</summary>
    public bool ShowingGems => pool.IsGems;
    /// <summary>Whether any window shows the loose gems.</summary>
    public static bool GemPageOpen => GameWindows.Find<UIPattern>() != null || GameWindows.Find<UIInventory>() is { ShowingGems: true };

    protected override void OnCreated()
    {
        goldIconSprite = goldIcon.Sprite;
        for (int i = 0; i < pools.Length; i++)
        {
            var its = InventoryPool.All[i];
            pools[i].Changed.Add(isOn =>
            {
                if (isOn) ShowPool(its);
            });
        }
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        FollowItems();
        Hear(Entity.myPlayerData.playerInventory.patternItemUpdated, ShowListNoScrollReset);
        Hear(PlayerInfo.MoneyUpdated, ShowListNoScrollReset);        // a reward may raise the rank of a class
        Hear(tabs.OnTabClicked, _ => RefreshItemCap());
        Hear(list.OnItemClicked, item => list.OpenPage(item));
        ShowPool(pool);
    }

    void ShowPool(InventoryPool next)
    {
        // The tabs of the gems have the same signs as others, but mean the equipment that a gem fits.
        if (next.IsGems && !pool.IsGems) tabs.Select(TabType.All);
        pool = next;
        tabs.WhichTabsToShow(pool.Tabs);
        showList();
        list.RefreshCurrentTab();
    }

    protected override void showList()
    {
        list.SetTheList(pool.Sorted().ToList(), pool.IsGems, pool.View == TabType.House);
        RefreshItemCap();
    }

    /// <summary>Shows how many there are, and the money for them: gems cost dust.</summary>
    void RefreshItemCap()
    {
        textItemCap.Text = pool.CountText(tabs.Selected);
        SetCurrencyDust(pool.IsGems || tabs.Selected == TabType.Gems);
    }

    void SetCurrencyDust(bool dust)
    {
        goldMoney.SetDustMode(dust);
        goldIcon.Sprite = dust ? dustIconSprite : goldIconSprite;
    }

    /// <summary>Lets the player choose an order.</summary>
    [Bindable]
    public void CallSortList() =>
        PopupMenu.Open([.. ItemSort.Orders(ShowingGems).Select((name, order) => (name, (Action)(() => Sort(order)))),
            ("Close", static () => { })]);

    /// <summary>Sorts the items, or the gems while they are shown.</summary>
    /// <param name="order">An index into the <see cref="ItemSort.Orders"/> of what is shown.</param>
    public void Sort(int order)
    {
        ItemSort.Choose(ShowingGems, order);
        showList();
        list.RefreshCurrentTab();
    }

    protected override void OnUpdate()
    {
        bool isCovered = GameWindows.Find<UILoot>() != null || PatternPreview.CoversList;
        if (tabs.Object.IsActive == isCovered) tabs.Object.IsActive = list.rows.Enabled = !isCovered;
        if (isCovered || UIGamepadNav.FocusedWindowNav != null || GameInput.Instance is not { Ready: true, IsUIMapActive: true } input
            || UIManager.IsDialogOpen)
            return;
        if (input.UIFocusLeftPressedThisFrame()) StepPool(-1);
        else if (input.UIFocusRightPressedThisFrame()) StepPool(1);
    }

    void StepPool(int by)
    {
        int count = pools.Length, at = Array.FindIndex(pools, static it => it.IsOn);
        pools[(at + by + count) % count].IsOn = true;
    }

    /// <summary>Opens the loot bag over it.</summary>
    [Bindable] public void OpenLootFromButton() => GameWindows.Open<UILoot>();

    /// <summary>Slides away, with all that was opened from it.</summary>
    public override void closeClick()
    {
        if (isClosing) return;
        isClosing = true;
        GameWindows.Close<UILoot>();
        GameWindows.CloseChosen();
        slide.MakeMove("InventoryDeSpawnPos");
        Object.Destroy(SlideTime);
    }
}
