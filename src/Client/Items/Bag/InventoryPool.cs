using Everglow.Entities;

namespace Everglow.Items;

/// <summary>A part of what the player owns, with the tabs that it needs.</summary>
public sealed class InventoryPool(TabType view, TabType[] tabs, Func<Inventory, IEnumerable<InventoryItem>> items)
{
    /// <summary>The pools in the order of their buttons.</summary>
    public static IReadOnlyList<InventoryPool> All { get; } =
    [
        new(TabType.All, [TabType.All, TabType.Weapon, TabType.Armor, TabType.Helm, TabType.Cape, TabType.Pet, TabType.Misc, TabType.Gems,
            TabType.Spellstone, TabType.Class, TabType.House], Everything),
        new(TabType.All, [TabType.All, TabType.Weapon, TabType.Armor, TabType.Helm, TabType.Cape, TabType.Pet, TabType.Spellstone],
            static bag => bag.GetBagItems()),
        new(TabType.Misc, [], static bag => bag.GetMiscItems()),
        new(TabType.Class, [], static bag => bag.GetClassItems()),
        new(TabType.House, [TabType.All, TabType.House, TabType.FloorItem, TabType.WallItem], static _ => Entity.myPlayerData.houseItems),
        new(TabType.Gems, [TabType.All, TabType.Weapon, TabType.Armor, TabType.Helm, TabType.Cape, TabType.Misc],
            static bag => bag.GetPatternInventoryItems()),
    ];

    /// <summary>The tabs for what can be sold or stored. Gems, classes and furniture have places of their own.</summary>
    public static IReadOnlyCollection<TabType> TabsOfBag { get; } = [.. All[1].Tabs, TabType.Misc];

    /// <summary>What it is about; everything and the bag are about all kinds.</summary>
    public TabType View => view;
    /// <summary>The tabs beside it; none where one list says it all.</summary>
    public TabType[] Tabs => tabs;
    public bool IsGems => view == TabType.Gems;

    public IEnumerable<InventoryItem> Sorted() => IsGems ? ItemSort.SortGems(items(Bag)) : ItemSort.SortList(items(Bag));

    static Inventory Bag => Entity.myPlayerData.playerInventory;

    /// <summary>A class may lie in the bag and among the classes.</summary>
    static IEnumerable<InventoryItem> Everything(Inventory bag) =>
        bag.GetItemsWithPatterns().Concat(bag.GetClassItems()).Concat(Entity.myPlayerData.houseItems)
            .DistinctBy(static item => (item.ID, item.GetType()));

    /// <summary>How many things of a kind there are, and how many fit in.</summary>
    public string CountText(TabType tab)
    {
        var info = Entity.myPlayerData.Info;
        return (tab == TabType.All || IsGems ? view : tab) switch
        {
            TabType.Gems => Text($"{Bag.PatternCount} / {Inventory.GemSlots}", "Gems"),
            TabType.House or TabType.FloorItem or TabType.WallItem => Text($"{Entity.myPlayerData.houseItems.Count} / {info?.HouseSlots}",
                "House Items"),
            TabType.Class => Text($"{Bag.ClassCount}", "Classes"),
            TabType.Misc => Text($"{Bag.MiscCount} / {info?.BagSlots}", "Items"),
            _ => Text($"{Bag.ItemCount} / {info?.BagSlots}", "Items"),
        };
    }

    static string Text(string count, string what) => $"<color=#B8B8B8> {count} </color> {what}";
}
