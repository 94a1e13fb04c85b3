namespace Everglow.PracticeServer;

enum ItemType
{
    None, Item, Note, QuestItem, Resource, Enhancement, Sword, Dagger, Axe, Mace, Staff, Wand, Helm, Ring, Necklace, Cape, None2, Belt, Pet,
    Gun, Polearm, Class, Armor, House, WallItem, FloorItem, ServerUse, ClientUse, Guild, Building, Bow, Whip, Gauntlet, HandGun, Rifle,
    Misc, Elixir = 42, Pattern, Spellstone, Trait
}

enum EquipSpot { None = 1, Weapon, Head, Back, Pet, Class, Armor, House, HouseItem, Amulet, GuildItem }

enum Element { None, Fire, Metal, Earth, Water, Ice, Darkness, Light, Energy, Wind }

/// <summary>All of "items.json".</summary>
sealed record ItemsFile(string about, Archive[] archives, Item[] items) : Entry;

sealed record Archive(int ID, string Name, string Filename) : Entry
{
    /// <summary>Set when the world loads; the same for all of a client's environments.</summary>
    internal int Version { get; set; }

    public JObject Record()
    {
        var record = Copy();
        record["VersionContent"] = record["VersionStage"] = record["VersionLive"] = Version;
        return record;
    }
}

sealed record Item(int ID, string Name, string Description, ItemType ItemType, EquipSpot EquipSpot, string Icon, int Level, int StackSize,
    int Cost, int Rarity, Element Element, int? Bundle, string? PrefabName, int? MobileCompatibility, int? DPS, float? DamageRange,
    int? PatternID, int[]? ReqQuests, string? strReqQuests, bool? Coins, bool? UpgradeOnly, int? ClassParticleBundle, string? Meta,
    ItemUse? use, Boosts? boostValues, bool? HouseInventory, bool? House, int[]? gives, string[]? sponsors) : Entry
{
    /// <summary>Whether it is visible on the player who wears it; for gems and traits the spot only says what they fit into.</summary>
    public bool IsWorn => EquipSpot is >= EquipSpot.Weapon and <= EquipSpot.Armor && ItemType is not (ItemType.Pattern or ItemType.Trait);
}

/// <summary>The effect of using the item: 'Nodes' are the steps that clients show.</summary>
sealed record ItemUse(int? heal, int cd, JObject[] Nodes);
sealed record Boosts(float? exp, float? gold);
