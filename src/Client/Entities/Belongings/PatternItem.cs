using System.ComponentModel;

namespace Everglow.Entities;

/// <summary>A gem that is not set into any equipment.</summary>
public sealed class PatternItem
{
    public int CharPatternID;
    public Pattern? pattern;
    [DefaultValue(-1)] public int LootID = -1;

    public string Name => pattern?.DisplayName ?? "Unknown";
    public int Level => pattern?.Level ?? -1;
    public TabType getTabType() => Pattern.TabOf(pattern?.EquipSpot);
}

/// <summary>A gem in the dress of an item, so that lists of items can show it.</summary>
public sealed class PatternInventoryItem : InventoryItem
{
    public PatternInventoryItem(PatternItem gem)
    {
        SourcePattern = gem;
        (ID, CharItemID) = (gem.CharPatternID, gem.CharPatternID);
        (Name, Level, ItemPattern) = (gem.Name + " Gem", gem.Level, gem.pattern);
        (EquipSpot, ItemType, Quantity) = (gem.pattern?.EquipSpot ?? EquipSpots.None, iType.Pattern, 1);
    }

    public PatternItem SourcePattern { get; }
}
