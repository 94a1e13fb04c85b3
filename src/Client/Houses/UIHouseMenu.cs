using System.Numerics;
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
    /// <summary>Slides the list away, beside a room.</summary>
    [Required] public Button slideButton = null!;
    /// <summary>Says why the list is empty.</summary>
    [Required] public TextLabel emptyText = null!;

    /// <summary>Where keys or a controller have left the list.</summary>
    Control? lastThing;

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

    protected override void init() => LeadIn();

    /// <summary>Lets keys and controllers go on in the list, or at its tab while it is empty.</summary>
    void LeadIn() => nav.SelectButtonOf(il.Count > 0 ? il.Object : tabs.Button?.Object);

    protected override void OnEnabled()
    {
        base.OnEnabled();
        nav.Guide = Lead;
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

    protected override void OnDisabled()
    {
        base.OnDisabled();
        nav.Guide = null;                                // it also leads over the owner's buttons when he has stopped furnishing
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
        if (step == 0 || IsAway) return;
        tabs.Step(step);
        LeadIn();
    }

    /// <summary>
    /// Up from the list leads to its tabs, left from it to the buttons around the room, and right from the last of those back.
    /// </summary>
    Control? Lead(Control from, Vector2 way)
    {
        if (from.Transform.IsBelow(il.Transform)) return LeadThroughList(from, way);
        if (from == tabs.Button)
        {
            if (way.X != 0) tabs.Step((int)way.X);
            return way.Y < 0 ? il.Object.GetBelow<Button>() : tabs.Button;
        }
        if (UIGamepadNav.Nearest(AroundRoom(), from, way) is { } next) return next;
        return way.X > 0 && il.Count > 0 && !IsAway ? lastThing is { IsUsable: true } ? lastThing : il.Object.GetBelow<Button>() : from;
    }

    Control? LeadThroughList(Control from, Vector2 way)
    {
        lastThing = from;
        var thing = from.Transform.Parent!;
        var row = thing.Parent!;
        if (way.Y > 0 && il.RowOf(0) == row.Object) return tabs.Button;
        if (way.Y != 0) return UIGamepadNav.Nearest(ButtonsBelow(il.Object), from, way) ?? from;
        var beside = row.Children[way.X < 0 ? 0 : 1];
        if (beside != thing) return ButtonsBelow(beside.Object).FirstOrDefault() ?? from;
        // The button that slides the list away lies between; right of the others it is found too.
        return way.X > 0 ? from
            : AroundRoom().Where(it => it != slideButton).MinBy(it => MathF.Abs(Height(it) - Height(from))) ?? from;
    }

    /// <summary>Whether the player has slid the list away.</summary>
    bool IsAway => Object.Get<UISlidingPanel>() is { isIn: true };

    static float Height(Control it) => it.Transform.WorldPosition.Y;

    /// <summary>What can be pressed beside the list while a room is being furnished.</summary>
    List<Control> AroundRoom() =>
        ButtonsBelow(nav.Object).FindAll(it => it == slideButton || !it.Transform.IsBelow(Transform));

    static List<Control> ButtonsBelow(SceneObject it)
    {
        var buttons = new List<Control>();
        it.GetAllBelow(buttons);
        return buttons.FindAll(static control => control is Button { IsUsable: true });
    }

    /// <summary>Moves into a house, or puts a piece into the room that is being furnished.</summary>
    internal void OnItemClicked(InventoryListItemHouse slot)
    {
        if (slot.thing is not { } item) return;
        var room = HouseItemManager.IsEditMode ? HouseItemManager.Instance : null;
        if (room != null && Refusal(room, item, slot.IsLoaded) is { } why)
            HouseUICanvasController.ShowStatusText($"<color=yellow>{why}</color>");
        else if (item.ItemType == iType.House) ItemPreviewNew.EquipHouseWithConfirm(item, room is { IsDirty: true });
        else if (room != null) room.PlaceNewItem(item);
        else UINotify.Show("Furniture goes into your own house. Press \"Furnish\" there.");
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
