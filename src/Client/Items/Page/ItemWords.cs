/*
 * Builds the texts of an item's page, with colour tags for the labels that show them. Price puts a
 * price together with at most one reason why the player can't buy or equip the item, which it
 * takes from IsNotForSale and NotYet. The texts read the player, the account and the staff mode at
 * the time of the call, so they must be built again when one of these changes.
 */
using Everglow.Entities;

namespace Everglow.Items;

/// <summary>What the page of an item says about it.</summary>
public static class ItemWords
{
    /// <summary>
    /// Formats in the current culture, which decides the group separators of the N0 prices.
    /// </summary>
    static string Of(FormattableString text) => text.ToString();

    public static string Level(Item item) =>
        item.isTrait ? Of($"Lvl {item.EffectiveLevel}, {item.TraitFamilyName()} Trait")
            : Of($"Lvl {item.EffectiveLevel}, {item.ItemType}, {item.Rarity}");

    /// <summary>The server's numbers of it, for staff.</summary>
    public static string Numbers(Item item)
    {
        // Must come before the test for InventoryItem, so that the ID of such an item is labelled
        // as a pattern's.
        if (item is PatternInventoryItem) return Of($"CharPatternID: {item.ID}");
        string numbers = Of($"Item ID: {item.ID}");
        if (item is not InventoryItem owned) return numbers;
        // A CharItemID of 0 and a LootID of -1 count as none and get no line.
        return numbers + (owned.CharItemID == 0 ? "" : Of($"\nCharItemID: {owned.CharItemID}"))
            + (owned.LootID == -1 ? "" : Of($"\nLootID: {owned.LootID}"));
    }

    /// <summary>
    /// The switch binds tighter than +, so it picks only the ending, from getCompatibility: 0 and 1
    /// add a notice, other values nothing.
    /// </summary>
    public static string Description(Item item) =>
        (DevMode.IsOn ? Of($"<b>ITEM ID# <color=#FFFFFF>{item.ID}</color></b>\n") : "") + item.Description + item.getCompatibility() switch
        {
            0 => " \n \nITEM ART NOT CONVERTED",
            1 => "\n \nART PARTIALLY CONVERTED",
            _ => "",
        };

    /// <summary>What a shop asks for it. The sign of the premium currency stands on its picture.</summary>
    public static string Price(Item item)
    {
        // A trait's Cost counts gem slots: 1 gives "1 Gem Slot", 2 gives "2 Gem Slots". It returns
        // before the checks on sale and equipping.
        if (item.isTrait) return Of($"<color=#FFFFFF>{item.Cost}</color><color=#FFC023> Gem Slot{(item.Cost == 1 ? "" : "s")}</color>");
        string price = Of($"<color=#FFFFFF>{item.Cost:N0}</color><color=#FFC023>{(item.Coins ? "" : "g")}</color> Price");
        // Not being for sale hides what NotYet would say.
        string? but = IsNotForSale(item) ? "This item cannot be purchased." : NotYet(item);
        return but == null ? price : $"{price}\n<color=#FF6666>{but}</color>";
    }

    /// <summary>What the player still lacks to equip something; null if it is nothing.</summary>
    public static string? NotYet(Item item)
    {
        if (item.isTrait || item.ItemType == iType.Pattern) return null;
        // The range compares enum values, so the order of EquipSpots decides which spots are
        // checked.
        if (item.EquipSpot is not (>= EquipSpots.Weapon and <= EquipSpots.Armor or EquipSpots.Amulet)) return null;
        // Without a main player the comparison with null is false, and the check goes on to the
        // class.
        if (item.EffectiveLevel > Entity.mainPlayer?.Level) return Of($"You can equip it from level {item.EffectiveLevel}.");
        bool hasClass = Entity.myPlayerData.playerInventory.hasClassPoints(item.requiredClass, item.requiredCP);
        return hasClass ? null : "You can equip it once you have learned the class for it.";
    }

    /// <summary>
    /// A negative value stands for an item that can't be sold; 0 still shows as a price.
    /// </summary>
    public static string Sellback(Item item, int value) =>
        value < 0 ? "<color=#FF6666>You can not sell this item.</color>"
            : Of($"<color=#FFFFFF>{value:N0}</color><color=#FFC023>{(item.Coins ? "" : "g")}</color> Sellback");

    /// <summary>Some furniture, such as a statue, is sold to one character only.</summary>
    public static bool IsNotForSale(Item item)
    {
        if (!item.HouseInventory || !item.HasMeta("NoSell")) return false;
        // The account's first character must be the statue's owner: with charid 12, a StatueCid of
        // "12" is for sale. Without characters or a StatueCid it is not.
        return SessionState.LoginData?.account?.chars is not [{ } first, ..] || item.StatueCid is not { } owner
            || first.charid.ToString() != owner;
    }

    public static string Damage(Pattern gem) =>
        gem.EquipSpot == EquipSpots.Weapon ? Of($"{gem.GetMinWeaponRange()} - {gem.GetMaxWeaponRange()} DAMAGE") : Of($"{gem.Base} HEALTH");
}
