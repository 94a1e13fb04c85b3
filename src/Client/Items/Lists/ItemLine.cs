using Everglow.Engine.Graphics;
using Everglow.Entities;

namespace Everglow.Items;

/// <summary>What a row shows of an item. It is made once for each item of a list, so that scrolling makes no garbage.</summary>
public sealed class ItemLine
{
    const int LongestCounted = 18;

    public ItemLine(Item item)
    {
        Item = item;
        (Name, Icon) = (NameOf(item), IconOf(item));
        Power = Gem?.Power.ToString() ?? "";
        bool isRanked = item is InventoryItem { isClass: true, classRank: not null };
        LevelLabel = isRanked ? "Rank" : "Level";
        Level = isRanked ? ((InventoryItem)item).classRank!.getRankString() : item.EffectiveLevel.ToString();
    }

    public Item Item { get; }
    public string Name { get; }
    public string LevelLabel { get; }
    public string Level { get; }
    public string Power { get; }
    public Sprite? Icon { get; }
    public Pattern? Gem => Item.ItemType == iType.Pattern ? Item.GetPattern() : null;
    public Color RarityColor => Gem?.GetColorCode() ?? Item.GetItemRarityColor(Item);
    public bool IsLocked => Item is ShopItem { Locked: true };

    /// <summary>Whether both show the same thing, which may have changed meanwhile.</summary>
    public static bool IsSame(ItemLine a, ItemLine b) => KeyOf(a.Item) == KeyOf(b.Item);

    static (int, int?, bool) KeyOf(Item item) => (item.ID, (item as InventoryItem)?.LootID, item is PatternInventoryItem);

    static string NameOf(Item item)
    {
        string name = item.Name ?? "";
        if (item.UpgradeOnly) name = $"<color={(Entity.mainPlayer?.isMember() == true ? "#FFCC33" : "#FF6666")}>{name}</color>";
        bool isCounted = item.ItemType != iType.Class && (item.StackSize > 1 || item is HouseItem) && item.Quantity > 1;
        if (isCounted)
            name = $"{(name.Length > LongestCounted ? name[..LongestCounted] : name)}...<color=#C3BCBC> x{item.Quantity}</color>";
        return item is ShopItem { Locked: true } ? $"<color=#828282>{name}</color>" : name;
    }

    /// <summary>The sign of its kind. Classes are listed by themselves, so each shows its own.</summary>
    public static Sprite? IconOf(Item item) =>
        item.ItemType == iType.Class ? PictureOf(item)
        : item.isTrait ? Library.Load<Sprite>("UI/Traits/Trait01") ?? ListTab.LoadIcon(TabType.All)
        : ListTab.LoadIcon(item.ItemType == iType.Pattern && item.GetPattern() is { } gem ? Pattern.TabOf(gem.EquipSpot)
            : item.getTabType());

    /// <summary>The small picture that the server names for it, or the sign of its kind.</summary>
    public static Sprite? PictureOf(Item item) => Library.Load<Sprite>("UI/Icons/" + item.Icon) ?? ListTab.LoadIcon(item.getTabType());
}
