using Everglow.Engine.Text;
using Everglow.Engine.Ui;
using Everglow.Entities;
using Everglow.Ui;

namespace Everglow.Items;

/// <summary>
/// Shows the items of its source that belong to the selected tab and contain the text of the search, in the source's order.
/// </summary>
public sealed class ItemList : Component
{
    [Required] public RowList rows = null!;
    /// <summary>Without tabs it shows all items.</summary>
    public ListTabs? tabs;
    public TextInput? filter;
    public TextLabel? filterPlaceholderText;
    /// <summary>Says why the list is empty.</summary>
    [Required] public TextLabel emptyText = null!;
    /// <summary>What it says when nothing is there at all.</summary>
    public string nothing = "Nothing here yet.";
    /// <summary>Whether a search finds what belongs to other tabs, too.</summary>
    public bool searchesAllTabs;

    IEnumerable<Item> listData = [];
    List<ItemLine> itemList = [];
    bool gemFamilyTabs, splitHouseTabs;
    Item? opened;
    UIWindow? page;

    /// <summary>Raised with an item that was clicked, or chosen with keys or a controller.</summary>
    public Signal<Item> OnItemClicked { get; } = new();

    public Item? SelectedItem
    {
        get => rows.Selected < 0 ? null : itemList[rows.Selected].Item;
        set => rows.Selected = itemList.FindIndex(line => line.Item == value);
    }

    public TabType currentTab => tabs.OrNull()?.Selected ?? TabType.All;

    protected override void OnEnabled()
    {
        Hear(rows.Pressed, row => OnItemClicked.Raise(itemList[row].Item));
        if (tabs.IsAlive()) Hear(tabs.OnTabClicked, _ => ShowTab());
        if (filter.IsAlive()) Hear(filter.Changed, _ => RefreshCurrentTab());
    }

    void ShowTab()
    {
        if (searchesAllTabs && filter.IsAlive()) filter.Text = "";
        RefreshCurrentTab();
    }

    /// <summary>Opens the page of an item, or the window of a gem, unless this list has opened it already.</summary>
    /// <inheritdoc cref="ItemPreviewNew.Open"/>
    public void OpenPage(Item item, ItemPreviewNew.previewMode mode = ItemPreviewNew.previewMode.ItemPreview, bool loot = false)
    {
        if (item == opened && page.IsAlive()
            && (page == ItemPreviewNew.current && PatternPreview.Instance == null || page == PatternPreview.Instance))
            return;
        page = item is InventoryItem { ItemType: iType.Pattern } ? PatternPreview.Open(item) : ItemPreviewNew.Open(item, mode, loot);
        opened = item;
    }

    /// <summary>Shows other items, or the same ones after a change, at the same scroll position.</summary>
    /// <param name="source">All items, sorted. Tabs and search choose from them.</param>
    /// <param name="gemFamilyTabs">Whether a gem belongs to the tab of the equipment that it fits.</param>
    /// <param name="splitHouseTabs">Whether houses and what stands and hangs in them have tabs of their own.</param>
    public void SetTheList(IEnumerable<Item> source, bool gemFamilyTabs = false, bool splitHouseTabs = false)
    {
        (listData, this.gemFamilyTabs, this.splitHouseTabs) = (source, gemFamilyTabs, splitHouseTabs);
        ShowTheList();
    }

    /// <summary>Shows the list again from its top.</summary>
    public void RefreshCurrentTab()
    {
        rows.ScrollTo(0);
        ShowTheList();
    }

    void ShowTheList()
    {
        string search = filter.OrNull()?.Text ?? "";
        bool isForAllTabs = searchesAllTabs && search != "";
        var shown = listData.Where(item =>
            (isForAllTabs || InCurrentTab(item)) && (item.Name ?? "").Contains(search, StringComparison.CurrentCultureIgnoreCase));
        if (MergedHouseTab) shown = shown.OrderBy(TabTypeOf);          // houses, then what stands there, then what hangs there
        itemList = [.. shown.Select(static item => new ItemLine(item))];
        rows.Show(itemList, static (row, line) => row.Get<inventoryListItem>()!.setItemData(line), ItemLine.IsSame);
        if (filterPlaceholderText.IsAlive()) RefreshSearchBarText(filterPlaceholderText);
        emptyText.Text = itemList.Count > 0 ? ""
            : !listData.Any() ? nothing
            : search != "" ? "Nothing here is called that." : "Nothing of this kind.";
    }

    TabType TabTypeOf(Item item) => gemFamilyTabs ? item.getGemTabType() : item.getTabType();
    bool MergedHouseTab => currentTab == TabType.House && !gemFamilyTabs && !splitHouseTabs;

    bool InCurrentTab(Item item) => currentTab switch
    {
        TabType.All => true,
        TabType.Equip => item.isEquipped(),
        TabType.House when MergedHouseTab => TabTypeOf(item) is TabType.House or TabType.FloorItem or TabType.WallItem,
        _ => TabTypeOf(item) == currentTab,
    };

    void RefreshSearchBarText(TextLabel placeholder) => placeholder.Text = gemFamilyTabs ? GemHint : currentTab switch
    {
        TabType.All => "Search All Items",
        TabType.Equip => "Search Equipped Items",
        TabType.Misc => "Search Miscellaneous",
        TabType.Class => "Search Classes",
        TabType.Weapon or TabType.Armor or TabType.Helm or TabType.Cape or TabType.Pet or TabType.Spellstone => $"Search {currentTab}s",
        TabType.Gems => "Search Gems",
        _ => "Search Items",
    };

    string GemHint => currentTab is TabType.All or TabType.Weapon or TabType.Armor or TabType.Helm or TabType.Cape
        ? $"Search {currentTab} Gems" : "Search Gems";
}
