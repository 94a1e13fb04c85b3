using Everglow.Entities;

namespace Everglow.Client.Tests.Items;

public sealed class ItemModelTests
{
    [Theory]
    [InlineData(iType.Sword, EquipSpots.Weapon, TabType.Weapon)]
    [InlineData(iType.Misc, EquipSpots.None, TabType.Misc)]
    [InlineData(iType.FloorItem, EquipSpots.HouseItem, TabType.FloorItem)]
    [InlineData(iType.House, EquipSpots.HouseItem, TabType.House)]
    [InlineData(iType.Resource, EquipSpots.Weapon, TabType.Misc)]
    [InlineData(iType.Trait, EquipSpots.Armor, TabType.Misc)]
    [InlineData(iType.Pattern, EquipSpots.Head, TabType.Gems)]
    public void Every_item_has_its_tab(iType type, EquipSpots spot, TabType tab) =>
        Assert.Equal(tab, new Item { ItemType = type, EquipSpot = spot }.getTabType());

    [Theory]
    [InlineData("NoSell , cid: 123", "nosell", "")]
    [InlineData("NoSell , cid: 123", "CID", "123")]
    [InlineData("a:b:c", "a", "b:c")]
    [InlineData("a:b", "b", null)]
    [InlineData(null, "b", null)]
    public void Meta_texts_are_read_by_key(string? meta, string key, string? value) => Assert.Equal(value, Item.ParseMeta(meta, key));

    [Theory]
    [InlineData(10, false, 0, 1, 2)]
    [InlineData(3, false, 0, 1, 0)]
    [InlineData(100, true, 23, 1, 90)]
    [InlineData(100, true, 25, 1, 25)]
    [InlineData(100, true, 23, 8939, 25)]
    [InlineData(100, true, -1, 1, -1)]
    [InlineData(-1, true, 23, 1, -1)]
    public void The_server_buys_back_for_part_of_the_price(int cost, bool coins, int hoursAgo, int id, int value)
    {
        var item = new InventoryItem { ID = id, Cost = cost, Coins = coins };
        if (hoursAgo >= 0) item.purchaseDate = DateTime.Now.AddHours(-hoursAgo);
        Assert.Equal(value, item.getSellValue());
    }

    [Theory]
    [InlineData(0, "Rank 1 : 0 / 50 (0%)")]
    [InlineData(49, "Rank 1 : 49 / 50 (98%)")]
    [InlineData(50, "Rank 2 : 0 / 50 (0%)")]
    [InlineData(120, "Rank 3 : 20 / 100 (20%)")]
    [InlineData(2299, "Rank 9 : 599 / 600 (99%)")]
    [InlineData(100000, "Rank 10 (MAX)")]
    public void Points_make_a_rank(int points, string text) => Assert.Equal(text, new Rank(points).getProgressToRank());

    [Theory]
    [InlineData(100, 25, 75)]
    [InlineData(3, 90, 1)]
    [InlineData(0, 50, 0)]
    [InlineData(40, 0, 40)]
    [InlineData(40, 300, 1)]
    public void A_discount_never_makes_dust_free(int dust, int percent, int cost) =>
        Assert.Equal(cost, GemUpgrade.DiscountedDust(dust, percent));

    [Fact]
    public void An_upgrade_moves_to_gems_of_little_higher_levels()
    {
        Pattern Gem(int level, int upgrade = 0) =>
            new() { Level = level, Upgrade = upgrade, MaxUpgrade = 5, Quality = 7, EquipSpot = EquipSpots.Weapon };
        var source = Gem(10, 3);
        Assert.Equal([10, 11, 12], Enumerable.Range(8, 7).Where(level => GemUpgrade.IsTransferTarget(source, Gem(level))));
        Assert.Equal(2, GemUpgrade.TransferResult(source, Gem(11)));
        Assert.False(GemUpgrade.IsTransferTarget(source, source));
    }
}
