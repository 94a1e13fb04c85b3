/*
 * Checks what the inventory window, the gem window and their shared list show for a fixed set of
 * belongings. No server takes part: the constructor builds a canvas on a headless host and puts
 * the items straight into Entity.myPlayerData. A test then opens a window, clicks tabs or pools,
 * types into the filter, and reads the rows back through Shown. The host moves only when Frames is
 * called, so changes that need a frame must be followed by one.
 */
using Everglow.Core;
using Everglow.Engine.Resources;
using Everglow.Engine.Scene;
using Everglow.Engine.Ui;
using Everglow.Entities;
using Everglow.Items;
using Everglow.Ui;

namespace Everglow.Client.Tests.Items;

/// <summary>What the inventory and its lists show.</summary>
public sealed class ItemListTests
{
    readonly Host host = new(HostOptions.Headless);

    public ItemListTests()
    {
        var ground = new SceneObject("WindowList").Add<UiRect>();
        ground.Object.Add<Canvas>().Mode = CanvasMode.Overlay;
        // The area is large enough for rows to be laid out; Shown can read a name only from a row
        // that exists.
        new SceneObject("SafeArea", ground).Add<UiRect>().SizeDelta = new(1600, 1200);
        var bag = new Inventory([Thing(1, "Sword", iType.Sword, EquipSpots.Weapon), Thing(2, "Axe", iType.Axe, EquipSpots.Weapon),
            Thing(3, "Soup", iType.Spellstone), Thing(4, "Letter", iType.Note)]);
        bag.InitClassItems([Thing(5, "Warden", iType.Class, EquipSpots.Class)]);
        bag.InitPatterns([new() { CharPatternID = 1, pattern = new() { Name = "Ember", EquipSpot = EquipSpots.Weapon, Quality = 6 } },
            new() { CharPatternID = 2, pattern = new() { Name = "Frost", EquipSpot = EquipSpots.Head, Quality = 9 } }]);
        // The warden now lies in the bag and among the classes, yet the lists must show it once.
        bag.AddOrUpdateItems([Thing(5, "Warden", iType.Class, EquipSpots.Class)], null);         // classes may lie in both tables
        Entity.myPlayerData = new()
        {
            playerInventory = bag, Info = new() { BagSlots = 40, HouseSlots = 9 },
            houseItems = [House(6, "Picture", iType.WallItem), House(7, "Hut", iType.House), House(8, "Chair", iType.FloorItem)],
        };
    }

    /// <summary>
    /// CharItemID falls as the ID rises, so sorting by age turns the order round: the axe with 8 is
    /// older than the sword with 9. House items start above 20 and are the newest.
    /// </summary>
    static InventoryItem Thing(int id, string name, iType type, EquipSpots spot = EquipSpots.None) =>
        new() { ID = id, CharItemID = 10 - id, Name = name, ItemType = type, EquipSpot = spot, Quantity = 1 };
    static HouseItem House(int id, string name, iType type) =>
        new() { ID = id, CharItemID = 20 + id, Name = name, ItemType = type, EquipSpot = EquipSpots.HouseItem, Quantity = 1 };

    UIInventory Open()
    {
        var window = GameWindows.Open<UIInventory>()!;
        Frames(3);
        return window;
    }

    void Frames(int count)
    {
        for (; count > 0; count--) host.RunFrame(0.02f);
    }

    /// <summary>
    /// Names are joined by spaces, so the items of the tests have names of one word. The ending
    /// that gems carry in a list is cut off, and a row without an item gives an empty name.
    /// </summary>
    static string Shown(ItemList list) =>
        string.Join(' ', Enumerable.Range(0, list.rows.Count)
            .Select(i => list.rows.RowOf(i)?.Get<inventoryListItem>()?.item?.Name?.Replace(" Gem", "")));

    void Click(UIInventory window, TabType tab) => Click(window.tabs, tab);

    /// <summary>
    /// Single throws if the tab is missing or there twice. The one frame lets the list follow the
    /// click.
    /// </summary>
    void Click(ListTabs tabs, TabType tab)
    {
        tabs.Transform.Children.Select(static it => it.Object.Get<ListTab>()!).Single(it => it.Type == tab).Button.Click();
        Frames(1);
    }

    // Pools: all, bag, misc, classes, house, gems.
    [Theory]
    [InlineData(TabType.All, 0, TabType.All, "Soup Ember Frost Letter Sword Axe Warden Hut Chair Picture", "4 / 40")]
    [InlineData(TabType.House, 0, TabType.House, "Hut Chair Picture", "3 / 9")]
    [InlineData(TabType.Weapon, 1, TabType.Weapon, "Sword Axe", "4 / 40")]
    [InlineData(TabType.Gems, 1, TabType.All, "Soup Sword Axe Warden", "4 / 40")]
    [InlineData(TabType.Weapon, 2, TabType.All, "Letter", "1 / 40")]
    [InlineData(TabType.Weapon, 3, TabType.All, "Warden", "1")]
    [InlineData(TabType.House, 4, TabType.House, "Hut", "3 / 9")]
    [InlineData(TabType.Weapon, 5, TabType.All, "Frost Ember", "2 / 100")]
    public void Each_pool_has_its_tabs_and_never_an_empty_one_that_nobody_can_leave(TabType before, int pool, TabType tab,
        string items, string count)
    {
        // The tab is chosen while the first pool is on, so that switching pools may find a tab
        // which the new pool lacks.
        var window = Open();
        Click(window, before);
        window.pools[pool].IsOn = true;
        Frames(1);
        // A tab is kept if the new pool has it, as Weapon in the bag. Otherwise the choice falls
        // back to All, as with Gems in the bag, so the player is not left on a tab that cannot be
        // seen.
        Assert.Equal((tab, items), (window.tabs.Selected, Shown(window.list)));
        // The bag counts sword, axe, soup and letter, but not the warden, hence 4 of 40. The
        // blanks keep 4 / 40 from matching inside 14 / 40.
        Assert.Contains($" {count} ", window.textItemCap.Text);
    }

    [Fact]
    public void Sorting_and_searching_lose_nothing_and_a_tab_can_be_chosen_again()
    {
        var window = Open();
        Click(window, TabType.Weapon);
        window.Sort(3);                            // oldest first
        Assert.Equal("Axe Sword", Shown(window.list));
        // Capitals do not matter to the search. It narrows the chosen tab, and clearing it brings
        // back the rows in the chosen order.
        window.list.filter!.Text = "SWO";
        Assert.Equal("Sword", Shown(window.list));
        window.list.filter.Text = "";
        Click(window, TabType.All);
        Assert.Equal("Ember Frost Warden Letter Soup Axe Sword Picture Hut Chair", Shown(window.list));
        Click(window, TabType.Weapon);
        // The order by age belongs to the window and not to a tab, so it still holds after the way
        // through All.
        Assert.Equal("Axe Sword", Shown(window.list));
        Assert.Equal("Search Weapons", window.list.filterPlaceholderText!.Text);
    }

    [Fact]
    public void Gems_show_the_dust_that_they_cost_and_an_empty_list_says_why()
    {
        var window = Open();
        Click(window, TabType.Gems);
        Assert.Equal((window.dustIconSprite, ""), (window.goldIcon.Sprite, window.list.emptyText.Text));
        window.list.filter!.Text = "Iron";
        // An empty list has three reasons and a text for each: a search without a find, a tab
        // without such things, and a pool that holds nothing at all.
        Assert.Equal("Nothing here is called that.", window.list.emptyText.Text);
        window.list.filter.Text = "";
        Click(window, TabType.Pet);
        Assert.Equal("Nothing of this kind.", window.list.emptyText.Text);
        // The dust icon belongs to the gems only, and another tab must put the other one back.
        Assert.NotEqual(window.dustIconSprite, window.goldIcon.Sprite);
        Entity.myPlayerData.houseItems.Clear();
        window.pools[4].IsOn = true;
        Assert.Equal("Nothing here yet.", window.list.emptyText.Text);
    }

    [Fact]
    public void A_search_finds_gems_of_all_tabs_and_a_tab_ends_it()
    {
        var list = GameWindows.Open<UIPattern>()!.list;
        Frames(3);
        Assert.Equal("Ember Frost", Shown(list));
        Click(list.tabs!, TabType.Helm);
        Assert.Equal(("Frost", "Search Helm Gems"), (Shown(list), list.filterPlaceholderText!.Text));
        // The Helm tab is still chosen, but the search looks through all gems and finds one for a
        // weapon.
        list.filter!.Text = "EMB";
        Assert.Equal("Ember", Shown(list));
        Click(list.tabs!, TabType.Weapon);
        // Clicking a tab clears the filter. Otherwise the old text would go on deciding what is
        // shown.
        Assert.Equal(("Ember", ""), (Shown(list), list.filter.Text));
    }

    [Fact]
    public void What_changes_is_seen_and_what_was_selected_stays_so()
    {
        var window = Open();
        Click(window, TabType.Weapon);
        window.list.rows.Selected = 0;
        // The sword comes as a new object with the same ID, so the selection must follow the item
        // and not the object or the row number.
        Entity.myPlayerData.playerInventory.AddOrUpdateItems([Thing(1, "Sword", iType.Sword, EquipSpots.Weapon),
            Thing(9, "Bow", iType.Axe, EquipSpots.Weapon)], null);
        Frames(1);
        // The names are sorted before comparing, so only the contents of the list are checked here
        // and not its order.
        Assert.Equal(("Sword", "Axe Bow Sword"), (window.list.SelectedItem?.Name, string.Join(' ', Shown(window.list).Split(' ').Order())));
        Loot.Bag.AddItem(new() { ID = 1, LootID = 4 });
        Assert.Equal("1 Item", window.list.Object.GetAbove<LootBanner>()!.lootAvailableCount.Text);
    }

    /// <summary>
    /// A number above 1 is added in grey after three dots, and a long name is cut to 18 characters
    /// before them. A gem's level, 7, takes the place of the item's 2. The quantity of a class is
    /// points, so it shows as a rank and not as a number of pieces. Red marks what is for upgrades
    /// only, and grey what is locked.
    /// </summary>
    public static TheoryData<Item, string, string> Rows => new()
    {
        { new InventoryItem { Name = "Iron Ore", StackSize = 99, Quantity = 5, Level = 2 },
            "Iron Ore...<color=#C3BCBC> x5</color>", "Level 2" },
        { new InventoryItem { Name = "A Very Long Name of Iron", StackSize = 99, Quantity = 3 },
            "A Very Long Name o...<color=#C3BCBC> x3</color>", "Level 0" },
        { new InventoryItem { Name = "Iron Ore", StackSize = 99, Quantity = 1, Level = 2, ItemPattern = new() { Level = 7 } },
            "Iron Ore", "Level 7" },
        { new HouseItem { Name = "Chair", Quantity = 2 }, "Chair...<color=#C3BCBC> x2</color>", "Level 0" },
        { new InventoryItem { Name = "Warden", ItemType = iType.Class, EquipSpot = EquipSpots.Class, StackSize = 9, Quantity = 60,
            classRank = new(60) }, "Warden", "Rank 2" },
        { new InventoryItem { Name = "Cape", UpgradeOnly = true }, "<color=#FF6666>Cape</color>", "Level 0" },
        { new ShopItem { Name = "Key", Locked = true }, "<color=#828282>Key</color>", "Level 0" },
    };

    [Theory]
    [MemberData(nameof(Rows))]
    public void A_row_tells_name_number_and_level(Item item, string name, string level)
    {
        var line = new ItemLine(item);
        Assert.Equal((name, level), (line.Name, $"{line.LevelLabel} {line.Level}"));
    }
}
