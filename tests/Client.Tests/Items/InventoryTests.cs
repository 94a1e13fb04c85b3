/*
 * Checks the bookkeeping of Inventory and Loot by direct calls, with neither a game nor a server
 * running. xUnit builds a new instance for each test, so the constructor gives every test a fresh
 * bag of soup, two weapons and one worn class. The static items are only patterns shared by the
 * tests; what goes into the bag is a Copy. A listener on itemUpdated notes the IDs in told, which
 * shows how often the bag announces a change.
 */
using Everglow.Core;
using Everglow.Engine.Core;
using Everglow.Entities;
using Everglow.Items;

namespace Everglow.Client.Tests.Items;

public sealed class InventoryTests
{
    static readonly InventoryItem Soup = new() { ID = 1, Quantity = 3, ItemType = iType.Spellstone }, Sword = Weapon(2), Bow = Weapon(3);
    /// <summary>
    /// The quantity of a class is its points: 60 of them make rank 2. Meta holds the number by
    /// which hasClass finds it.
    /// </summary>
    static readonly InventoryItem Warden = new() { ID = 4, Quantity = 60, EquipSpot = EquipSpots.Class, Meta = "11", Equipped = true };

    readonly Inventory bag;
    readonly List<int?> told = [];

    public InventoryTests()
    {
        bag = new([Copy(Soup), Copy(Sword), Copy(Bow)]);
        bag.InitClassItems([Copy(Warden)]);
        bag.itemUpdated.Add(item => told.Add(item?.ID));
    }

    static InventoryItem Weapon(int id) => new() { ID = id, Quantity = 1, ItemType = iType.Sword, EquipSpot = EquipSpots.Weapon };
    /// <summary>
    /// Without a quantity the copy keeps that of the pattern; with one it plays a server message
    /// about the same item.
    /// </summary>
    static InventoryItem Copy(InventoryItem it, int? quantity = null) =>
        new()
        {
            ID = it.ID,
            Quantity = quantity ?? it.Quantity,
            ItemType = it.ItemType,
            EquipSpot = it.EquipSpot,
            Meta = it.Meta,
            Equipped = it.Equipped,
        };

    /// <summary>
    /// AddOrUpdateItems sets the total, so 3 becomes 4, while addItem adds, so 4 becomes 6. Taking
    /// 5 and then 1 empties the stack, and the entry disappears. Each of the five calls is
    /// announced once.
    /// </summary>
    [Fact]
    public void The_server_tells_totals_of_what_it_adds_and_the_number_of_what_is_bought()
    {
        bag.AddOrUpdateItems([Copy(Soup, 4)], null);
        Assert.Equal(4, bag.getItemQuantity(1));
        bag.addItem(Copy(Soup, 2));
        Assert.Equal(6, bag.getItemQuantity(1));
        bag.removeItem(1, 5);
        bag.removeItem(1, 1);
        bag.removeItem(4, 1);                      // a class goes whole
        Assert.Equal((null, null, false), (bag[1], bag[4], bag.hasClass(11)));
        Assert.Equal([1, 1, 1, 1, 4], told);
    }

    /// <summary>
    /// Both weapons want the same place, so the bow pushes out the sword. The one bow is worn,
    /// which leaves 0 to trade, while the sword is free again.
    /// </summary>
    [Fact]
    public void One_item_is_worn_in_a_place_and_is_not_traded()
    {
        foreach (var item in new[] { Sword, Bow }) bag.EquipItem(item);
        Assert.Equal([3], bag.Where(static item => item.Equipped).Select(static item => item.ID));
        Assert.Equal((0, true, 1), (bag.getTradeableQuantity(3), bag.wornBlocksTrade(3, 1), bag.getTradeableQuantity(2)));
        bag.UnequipItem(2);                        // late news about what was taken off long ago
        Assert.Equal(3, bag.equippedItems[EquipSpots.Weapon]);
        bag.UnequipItem(3);
        // A place that was emptied holds -1, while one that was not filled holds 0. Code that
        // looks for a free place must accept both.
        Assert.Equal((-1, 4, 0),
            (bag.equippedItems[EquipSpots.Weapon], bag.equippedItems[EquipSpots.Class], bag.equippedItems[EquipSpots.Amulet]));
        Assert.Equal("2", bag.getClassRank());
    }

    [Fact]
    public void What_is_worn_stays_so_while_the_server_tells_other_news_of_it_and_no_longer_than_it_is_there()
    {
        bag.EquipItem(Sword);
        // Neither message says that the item is worn, and the bag must keep what it knows. The
        // class also enters the main table here, now with 99 points.
        bag.AddOrUpdateItems([Copy(Sword), new() { ID = 4, Quantity = 99, EquipSpot = EquipSpots.Class }], null);
        Assert.Equal((true, true), (bag.IsItemEquipped(2), bag.IsItemEquipped(4)));
        // A class in the bag is the same as the one among the classes.
        bag.AddClassPoints(-1, 1);
        Assert.Equal((100, 100, true), (bag[4]!.Quantity, bag.GetClassItems().Single().Quantity, bag.GetClassItems().Single().Equipped));
        // Removing the last sword empties its place. An equal one that comes later starts unworn,
        // though it has the same ID.
        bag.removeItem(2, 1);
        bag.addItem(Copy(Sword));
        Assert.Equal((-1, null, false), (bag.equippedItems[EquipSpots.Weapon], bag.getItem(EquipSpots.Weapon), bag.IsItemEquipped(2)));
    }

    [Fact]
    public void An_item_is_in_the_bag_or_in_the_bank()
    {
        bag.setupBank([Copy(Weapon(9))]);
        // Sword 2 goes to the bank and 9 to the bag. The repeated call must not swap them back,
        // and the unknown 77 changes nothing.
        bag.BankSwap(2, 9);
        bag.BankSwap(2, 9);                        // the same answer once more
        bag.InvToBank(3);
        bag.bankToInv(77);
        Assert.Equal("1 9, 2 3", Places());
        Assert.Equal((false, true), (bag[9]!.Banked, bag.getBankedItem(2)!.Banked));
        // The list is the whole bank: 3 is missing from it and so returns to the bag, and the soup
        // is in it and so leaves the bag.
        bag.setupBank([Copy(Weapon(2)), Copy(Soup)]);           // two answers were lost
        Assert.Equal("3 9, 1 2", Places());
        string Places() =>
            string.Join(' ', bag.Select(static item => item.ID).Order()) + ", "
                + string.Join(' ', bag.getBankedItems().Select(static item => item.ID).Order());
    }

    [Fact]
    public void The_sixth_slot_is_remembered_for_each_character()
    {
        bag.LoadQuickslot(5);
        bag.SetQuickslotSpellstone(1);
        bag.LoadQuickslot(6);
        Assert.Null(bag.QuickslotItem);
        bag.LoadQuickslot(5);
        Assert.Equal(1, bag.QuickslotItem?.ID);
        // All three soups go, and after the next load the stored choice for character 5 is empty
        // too.
        bag.removeItem(1, 3);
        bag.LoadQuickslot(5);
        Assert.Equal((0, ""), (bag.QuickslotSpellstoneID, ServerStore.GetText("SpellstoneQuickslot_5")));
    }

    [Fact]
    public void The_loot_bag_holds_each_entry_once()
    {
        var loot = new Loot();
        int changes = 0;
        loot.LootUpdated.Add(() => changes++);
        InventoryItem Won(int id, int lootID, int rarity = 11) => new() { ID = id, LootID = lootID, Rarity = rarity };
        // An entry is known by ID and LootID together, so the third is a duplicate and the second
        // is not. The batch counts as one change; removing a stranger and adding nothing count as
        // none.
        loot.AddItems([Won(1, 1), Won(1, 2, 30), Won(1, 1)]);
        loot.RemoveAll([Won(7, 1)]);
        loot.AddItems([]);
        Assert.Equal((2, 1, Item.GetItemRarityColor(Won(1, 1, 30))), (loot.getLootCount(), changes, loot.getHighestRarity()));
        loot.removeLoot(1, 2);
        loot.Clear();
        // One removal and the clearing bring the changes to 3, and an empty bag falls back to
        // white.
        Assert.Equal((false, 3, Color.White), (loot.hasLoot(), changes, loot.getHighestRarity()));
    }
}
