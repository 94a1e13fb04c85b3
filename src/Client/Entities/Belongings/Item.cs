namespace Everglow.Entities;

/// <summary>The definition of an item.</summary>
public class Item : EquipItem
{
    /// <summary>The names of rarities; codes that are not here have none.</summary>
    public static IReadOnlyDictionary<int, string> RarityValues { get; } = new Dictionary<int, string>
    {
        [10] = "Unknown", [11] = "Common", [12] = "Weird", [13] = "Awesome", [14] = "1% Drop", [15] = "5% Drop", [16] = "Boss Drop",
        [17] = "Secret", [18] = "Junk", [19] = "Impossible", [20] = "Artifact", [21] = "Broken", [22] = "Dumb", [23] = "Crazy",
        [24] = "Expensive", [30] = "Rare", [35] = "Epic", [40] = "Import Item", [50] = "Seasonal Item", [55] = "Seasonal Rare",
        [60] = "Event Item", [65] = "Event Rare", [70] = "Limited Rare", [75] = "Collector's Rare", [80] = "Promotional Item",
        [90] = "Ultra Rare", [95] = "Super Mega Ultra Rare",
        [100] = "Legendary Item",
    };

    public string? Name;
    public string? Description;
    public float DamageRange;
    public int DPS;
    public string? Filename;
    public string? Linkage;
    public string? Icon;
    public int Level;
    public int StackSize;
    /// <summary>In the premium currency when <see cref="Coins"/> is set, else in gold.</summary>
    public int Cost;
    public int Rarity;
    public Entity.Element Element;
    public int Faction;
    public int RequiredRep;
    public int requiredClass;
    public int requiredCP;
    public bool tempItem;
    public bool UpgradeOnly;
    public bool Coins;
    public bool Staff;
    public bool House;
    public int PatternID;
    public int ProcID;
    public int NpcID;
    public string? RequireText;
    /// <summary>Entries "key:value" or "key", separated by commas. For a class item it is the class, for a trait the skill.</summary>
    public string? Meta;
    public string? MetaString;
    public bool HouseInventory;
    public List<int>? ReqQuests;
    public string? strReqQuests;
    /// <summary>Whether this client has its art: 0 not, 1 partly, 2 all of it.</summary>
    public int MobileCompatibility;
    public Dictionary<string, float>? boostValues;
    /// <summary>How many; for a class item its points.</summary>
    public int Quantity;
    public Pattern? ItemPattern;

    public virtual Pattern? GetPattern() => null;
    public virtual bool isEquipped() => false;

    public bool isClass => EquipSpot == EquipSpots.Class;
    public bool isTrait => ItemType == iType.Trait;
    public int ClassID => isClass ? MetaNumber : -1;
    public int SkillID => isTrait ? MetaNumber : -1;
    public int EffectiveLevel => GetPattern()?.Level ?? Level;
    public bool isGM() => Coins;

    int MetaNumber => Meta == null ? 0 : int.TryParse(Meta, NumberStyles.Integer, null, out int number) ? number : -1;

    /// <summary>The value of a key; empty for a key without one, null where the key is missing.</summary>
    public static string? ParseMeta(string? meta, string key)
    {
        foreach (string entry in (meta ?? "").Split(','))
        {
            int colon = entry.IndexOf(':');
            if ((colon < 0 ? entry : entry[..colon]).Trim().Equals(key, StringComparison.OrdinalIgnoreCase))
                return colon < 0 ? "" : entry[(colon + 1)..].Trim();
        }
        return null;
    }

    string? MetaText => string.IsNullOrEmpty(MetaString) ? Meta : MetaString;
    public bool HasMeta(string key) => ParseMeta(MetaText, key) != null;
    /// <summary>The character whose statue it is.</summary>
    public string? StatueCid => StatueCidOf(MetaText);
    public static string? StatueCidOf(string? meta) =>
        ParseMeta(meta, "cid") is { Length: > 0 } id && id.All(char.IsAsciiDigit) ? id : null;

    /// <summary>Whether a gem can be set into it, or it is one.</summary>
    public bool isEnhanceable() =>
        ItemType == iType.Pattern || !isTrait && EquipSpot is EquipSpots.Weapon or EquipSpots.Head or EquipSpots.Back or EquipSpots.Armor;

    /// <summary>Whether it is drawn on its wearer.</summary>
    public bool HasAsset() => !isTrait && ItemType != iType.Pattern && EquipSpot is >= EquipSpots.Weapon and <= EquipSpots.Armor;
    public int getCompatibility() => HasAsset() ? MobileCompatibility : 2;

    public static bool isMiscTabType(iType t) => t is iType.Item or iType.Note or iType.QuestItem or iType.Resource;

    /// <summary>Whether it is kept apart from the bag and takes none of its slots.</summary>
    public bool isMiscPool =>
        ItemType is iType.Note or iType.QuestItem or iType.Resource
            || ItemType == iType.Item && !int.TryParse(MetaString, NumberStyles.Integer, null, out _);

    public TabType getTabType() => ItemType switch
    {
        iType.Pattern => TabType.Gems,
        iType.Spellstone => TabType.Spellstone,
        iType.Trait => TabType.Misc,
        _ when isMiscTabType(ItemType) => TabType.Misc,
        _ => EquipSpot switch
        {
            EquipSpots.Weapon => TabType.Weapon,
            EquipSpots.Head => TabType.Helm,
            EquipSpots.Back => TabType.Cape,
            EquipSpots.Pet => TabType.Pet,
            EquipSpots.Class => TabType.Class,
            EquipSpots.Armor => TabType.Armor,
            EquipSpots.HouseItem when ItemType == iType.WallItem => TabType.WallItem,
            EquipSpots.HouseItem when ItemType == iType.FloorItem => TabType.FloorItem,
            EquipSpots.House or EquipSpots.HouseItem => TabType.House,
            EquipSpots.Amulet => TabType.Amulet,
            _ => TabType.Misc,
        },
    };

    /// <summary>For a gem, the tab of the equipment that it fits.</summary>
    public TabType getGemTabType() => ItemType == iType.Pattern ? Pattern.TabOf(EquipSpot) : getTabType();

    public string TraitFamilyName() => EquipSpot switch
    {
        EquipSpots.Weapon => "Weapon", EquipSpots.Head => "Helm", EquipSpots.Back => "Cape", EquipSpots.Armor => "Armor", _ => "Gem",
    };

    public string RarityText() => RarityValues.GetValueOrDefault(Rarity, "");
    public static Color GetItemRarityColor(Item item) => Util.JustGetTheRarityColor(item.Rarity);
}
