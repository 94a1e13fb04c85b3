using Everglow.Engine.Text;
using Everglow.Engine.Ui;
using Everglow.Entities;
using Everglow.Input;
using Everglow.Items;
using Everglow.Ui;
using Everglow.World;

namespace Everglow.Houses;

/// <summary>The player's houses and furniture. Beside a room that he furnishes, a click puts a piece there.</summary>
[Window("UI/HouseInventory")]
public sealed class UIHouseMenu : ItemWindow
{
    [Required] public RowList il = null!;
    [Required] public ListTabs tabs = null!;
    [Required] public TextInput searchField = null!;
    /// <summary>Leads over the list. Beside a room, one for the buttons around the room takes its place.</summary>
    [Required] public UIGamepadNav nav = null!;
    [Required] public TextLabel itemCountText = null!;
    /// <summary>Says why the list is empty.</summary>
    [Required] public TextLabel emptyText = null!;

    // Beside a room it belongs to the buttons around the room, not to the other windows.
    public override bool CentreOnScreen => HouseItemManager.IsEditMode;

    public override void setParent(Transform parent)
    {
        if (!HouseItemManager.IsEditMode) base.setParent(parent);
    }

    protected override void OnCreated()
    {
        nav = Transform.Parent?.Object.GetAbove<UIGamepadNav>() ?? nav;
        nav.defaultSelection = il.Object;                // after a question too
        tabs.Select(Area.isHouseOwner ? TabType.All : TabType.House);
    }

    protected override void init() => nav.SelectButtonOf(il.Object);

    protected override void OnEnabled()
    {
        base.OnEnabled();
        if (HouseItemManager.IsEditMode) this.OnCancel(closeClick);
        FollowItems();
        Hear(HouseItemManager.CountsChanged, ShowListNoScrollReset);
        // Beside a room, the keys of all other windows are held.
        Hear(GameInput.Steering, static input =>
        {
            if (HouseItemManager.IsEditMode) input.LeadThroughOneWindow();
        });
        Hear(tabs.OnTabClicked, _ => ShowFromTop());
        Hear(searchField.Changed, _ => ShowFromTop());
        showList();
    }

    void ShowFromTop()
    {
        il.ScrollTo(0);
        showList();
    }

    protected override void showList()
    {
        string search = searchField.Text;
        var filteredItems = Entity.myPlayerData.houseItems.Where(item => IsInTab(item.ItemType))
            .Where(item => (item.Name ?? "").Contains(search, StringComparison.CurrentCultureIgnoreCase));
        // Two side by side are one entry of the list.
        il.Show([.. filteredItems.OrderBy(static item => item.Name, NameComparer.Default).Chunk(2)], ShowPair);
        bool hasFurniture = Entity.myPlayerData.houseItems.Any(static item => item.ItemType != iType.House);
        emptyText.Text = il.Count > 0 ? "" : search != "" ? "Nothing here is called that."
            : hasFurniture || tabs.Selected == TabType.House ? "Nothing of this kind."
            : "You have no furniture yet. Look for some in the shops.";
        UpdateItemCount();
    }

    void UpdateItemCount()
    {
        var owned = Entity.myPlayerData;
        int pieces = owned.houseItems.Sum(static item => item.Quantity), slots = owned.Info?.HouseSlots ?? 0;
        itemCountText.Text = $"<color=#B8B8B8>{pieces} / {slots}</color> House Items";
    }

    bool IsInTab(iType type) => tabs.Selected switch
    {
        TabType.House => type == iType.House,
        TabType.FloorItem => type == iType.FloorItem,
        TabType.WallItem => type == iType.WallItem,
        _ => type != iType.House,
    };

    void ShowPair(SceneObject row, HouseItem[] pair)
    {
        for (int i = 0; i < 2; i++) row.Transform.Children[i].Object.Get<InventoryListItemHouse>()!.Show(pair.ElementAtOrDefault(i));
    }

    protected override void OnUpdate()
    {
        if (GameInput.Instance is not { Ready: true, IsUIMapActive: true } input || UIManager.IsDialogOpen) return;
        int step = input.UITabPrevPressedThisFrame() ? -1 : input.UITabNextPressedThisFrame() ? 1 : 0;
        if (step == 0) return;
        tabs.Step(step);
        nav.SelectButtonOf(il.Object);
    }

    /// <summary>Moves into a house, or puts a piece into the room that is being furnished.</summary>
    internal void OnItemClicked(InventoryListItemHouse slot)
    {
        if (slot.thing is not { } item) return;
        var room = HouseItemManager.IsEditMode ? HouseItemManager.Instance : null;
        if (room != null && Refusal(room, item, slot.IsLoaded) is { } why)
            HouseUICanvasController.ShowStatusText($"<color=yellow>{why}</color>");
        else if (item.ItemType == iType.House) ItemPreviewNew.EquipHouseWithConfirm(item, room is { IsDirty: true });
        else room?.PlaceNewItem(item);
    }

    static string? Refusal(HouseItemManager room, HouseItem item, bool isLoaded) =>
        item.ItemType == iType.House ? item.Equipped || item.MobileCompatibility == 1 ? null : "This house has not yet been converted."
        : item.MobileCompatibility != 1 && string.IsNullOrEmpty(item.Meta) ? "This item has not yet been converted."
        : !isLoaded ? "Item is still loading."
        : room.GetPlacedCount(item.ID) >= item.Quantity ? "You have no more of that item."
        : null;

    /// <summary>Beside a room, ends furnishing.</summary>
    public override void closeClick()
    {
        if (HouseItemManager.IsEditMode) HouseUICanvasController.Instance?.ExitEditMode();
        else base.closeClick();
    }
}
