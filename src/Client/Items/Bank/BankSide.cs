using Everglow.Engine.Platform;
using Everglow.Engine.Ui;
using Everglow.Entities;
using Everglow.Input;

namespace Everglow.Items;

/// <summary>One side of the bank window: a list, and the item that is chosen in it.</summary>
public sealed class BankSide : Component
{
    [Required] public ItemList list = null!;
    /// <summary>Opens the page of the marked item.</summary>
    [Required] public Button preview = null!;
    /// <summary>The controller's button for it, on the side that the controller is in.</summary>
    [Required] public SceneObject previewKey = null!;
    /// <summary>Where the page stands, seen from the middle of the window, so that it leaves this side free.</summary>
    public float pageAt;

    int? chosen;
    ItemPreviewNew? opened;

    /// <summary>The marked item, once the player has pressed it. A controller also marks those that it only passes.</summary>
    public Item? Chosen => chosen != null && list.SelectedItem is { } marked && marked.ID == chosen ? marked : null;

    protected override void OnEnabled()
    {
        Hear(list.OnItemClicked, ItemClicked);
        Hear(preview.Clicked, ShowPreview);
        Hear(Screen.Resized, PlacePage);
    }

    /// <summary>Chooses an item; pressed again, it is no longer chosen.</summary>
    void ItemClicked(Item item)
    {
        if (Chosen == null) chosen = item.ID;
        else Drop();
    }

    public void Drop()
    {
        chosen = null;
        if (!GameInput.LeadsWindows) list.rows.Selected = -1;
    }

    /// <summary>Shows other items. When the marked one has gone, a controller continues with the next.</summary>
    public void Show(IEnumerable<InventoryItem> items)
    {
        int at = list.rows.Selected;
        list.SetTheList(ItemSort.SortList(items).ToList());
        if (at >= 0 && list.rows.Selected < 0 && GameInput.LeadsWindows) list.rows.Selected = Math.Min(at, list.rows.Count - 1);
    }

    /// <summary>Leads the controller to the marked item, or to the first one.</summary>
    public void Lead()
    {
        list.rows.Lead();
        if (list.rows.Selected < 0) list.rows.Walk(1);
    }

    protected override void OnLateUpdate()
    {
        if (Chosen == null) chosen = null;
        if (list.filter is { IsEditing: true }) list.rows.Lead();
        preview.Interactable = list.SelectedItem != null;
    }

    void ShowPreview()
    {
        if (list.SelectedItem is not { } item) return;
        list.OpenPage(item);
        opened = ItemPreviewNew.current;
        PlacePage();
    }

    void PlacePage()
    {
        if (opened.OrNull()?.Transform is not UiRect { Parent: UiRect screen } page
            || Object.GetAbove<UIBank>()?.Transform is not UiRect window)
            return;
        // Beside a dialog the window stands on the right.
        float middle = screen.ToLocal(window.ToWorld(window.Area.Center)).X, edge = MathF.Max(0, (screen.Size.X - page.Size.X) / 2);
        page.Place = new(Math.Clamp(middle + pageAt, -edge, edge), 0);
    }
}
