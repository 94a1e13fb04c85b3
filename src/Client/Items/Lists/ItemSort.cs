/*
 * Orders the player's items and gems by an index kept in the Store, under one key for items and
 * another for gems. Choose writes the index, and SortList and SortGems read it anew on each call,
 * taking 0 when none is stored. The positions in Orders must therefore agree with the switch arms
 * that interpret them. The sorting itself runs only when the result is enumerated.
 */
using Everglow.Engine.Platform;
using Everglow.Engine.Text;
using Everglow.Entities;

namespace Everglow.Items;

/// <summary>The orders in which lists show items. The player chooses one for items and one for gems.</summary>
public static class ItemSort
{
    const string ItemSortPref = "invSort", GemSortPref = "gemSort";
    /// <summary>
    /// Rarity, index 0, has no constant: it falls to the default arm of SortGems, as does any index
    /// outside 1 to 4.
    /// </summary>
    const int GemSortLevel = 1, GemSortAlpha = 2, GemSortNewest = 3, GemSortOldest = 4;
    /// <summary>
    /// Must stay above the last index of SortOrder, so that kinds missing there come last.
    /// </summary>
    const int Unknown = 999;

    /// <summary>
    /// The index of a kind is its sort key, for example Spellstone 0, Sword 8 and Helm 23, so
    /// moving an entry reorders both items and gems.
    /// </summary>
    static readonly iType[] SortOrder =
    [
        iType.Spellstone, iType.Pattern, iType.Note, iType.Resource, iType.Item, iType.QuestItem, iType.ServerUse, iType.Enhancement,
        iType.Sword, iType.Axe, iType.Gauntlet, iType.Dagger, iType.HandGun, iType.Rifle, iType.Gun, iType.Whip, iType.Bow, iType.Mace,
        iType.Polearm, iType.Staff, iType.Wand, iType.Class, iType.Armor, iType.Helm, iType.Cape, iType.Misc, iType.Necklace, iType.Belt,
        iType.Ring, iType.Pet, iType.House, iType.FloorItem, iType.WallItem,
    ];

    /// <summary>The names of the orders, for a menu.</summary>
    public static IReadOnlyList<string> Orders(bool ofGems) =>
        ofGems ? ["Rarity", "Level", "A to Z", "Newest", "Oldest"] : ["Normal", "A to Z", "Newest", "Oldest"];

    /// <summary>Keeps the player's choice, an index into <see cref="Orders"/>.</summary>
    public static void Choose(bool ofGems, int order) => Store.SetInt(ofGems ? GemSortPref : ItemSortPref, order);

    /// <summary>Sorts items in the order that the player chose.</summary>
    public static IEnumerable<InventoryItem> SortList(IEnumerable<InventoryItem> items) => (Store.GetInt(ItemSortPref) ?? 0) switch
    {
        0 => items.OrderBy(GetSortOrder).ThenBy(GetPatternSubSort).ThenBy(Name, NameComparer.Default),
        1 => items.OrderBy(Name, NameComparer.Default),
        2 => items.OrderBy(Age).Reverse(),
        3 => items.OrderBy(Age),
        _ => items,
    };

    /// <summary>Sorts gems in the order that the player chose.</summary>
    public static IEnumerable<InventoryItem> SortGems(IEnumerable<InventoryItem> gems) => (Store.GetInt(GemSortPref) ?? 0) switch
    {
        GemSortLevel => gems.OrderByDescending(Level).ThenByDescending(GemQuality).ThenBy(GetPatternSubSort)
            .ThenBy(Name, NameComparer.Default),
        GemSortAlpha => gems.OrderBy(Name, NameComparer.Default),
        GemSortNewest => gems.OrderByDescending(Age),
        GemSortOldest => gems.OrderBy(Age),
        _ => gems.OrderByDescending(GemQuality).ThenByDescending(Level).ThenBy(GetPatternSubSort).ThenBy(Name, NameComparer.Default),
    };

    static string? Name(Item item) => item.Name;
    static int Level(Item item) => item.Level;
    /// <summary>
    /// A higher CharItemID counts as newer, so ascending order puts the oldest first.
    /// </summary>
    static int Age(InventoryItem item) => item.CharItemID;
    static int GemQuality(Item item) => item.GetPattern()?.Quality ?? 0;

    /// <summary>
    /// IndexOf gives -1 for a missing kind, which would sort before all others; Unknown puts it at
    /// the end instead.
    /// </summary>
    static int Place(iType kind) => Array.IndexOf(SortOrder, kind) is >= 0 and var at ? at : Unknown;
    static int GetSortOrder(Item item) => Place(item.ItemType);

    /// <summary>Gems follow each other like the equipment that they fit.</summary>
    static int GetPatternSubSort(Item item)
    {
        if (item.ItemType != iType.Pattern || item.GetPattern() is not { } gem) return 0;
        // A Weapon gem gets the place of Sword, 8, and a Head gem that of Helm, 23, so the weapon
        // gem comes first. Spots without an arm share the place of Misc, 25.
        return Place(gem.EquipSpot switch
        {
            EquipSpots.Weapon => iType.Sword, EquipSpots.Head => iType.Helm, EquipSpots.Back => iType.Cape, EquipSpots.Pet => iType.Pet,
            EquipSpots.Class => iType.Class, EquipSpots.Armor => iType.Armor, EquipSpots.Amulet => iType.Necklace, _ => iType.Misc,
        });
    }
}
