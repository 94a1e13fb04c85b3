using System.Collections;
using Everglow.Audio;
using Everglow.Engine.Platform;
using Everglow.Skills;

namespace Everglow.Entities;

/// <summary>What a character owns: the bag, the bank, classes, gems, and what is worn. The server's answers change it.</summary>
public sealed class Inventory : IEnumerable<InventoryItem>
{
    /// <summary>The most loose gems that a player can hold.</summary>
    public const int GemSlots = 100;
    /// <summary>Takes no slot of the bag.</summary>
    const int TakesNoSlot = 104072;

    readonly Dictionary<int, InventoryItem> items = [], classItems = [];
    Dictionary<int, InventoryItem> bankedItems = [];
    readonly Dictionary<int, PatternItem> patternItems = [];
    Dictionary<int, Dictionary<int, ResponseActions.SkillData>> classSkillsByItem = [];
    Dictionary<int, List<ClassPassive>> classPassivesByItem = [];
    string? quickslotPrefKey;

    public Inventory() { }

    public Inventory(IEnumerable<InventoryItem> owned)
    {
        foreach (var item in owned)
        {
            items[item.ID] = item;
            item.RankClass();
            if (item.Equipped) equippedItems[item.EquipSpot] = item.ID;
        }
    }

    public ItemEquips equippedItems { get; } = new();
    /// <summary>The ids of the classes, as <see cref="Item.ClassID"/> tells them.</summary>
    public HashSet<int> ClassesOwned { get; } = [];
    /// <summary>Whether the server has told what lies in the bank.</summary>
    public bool BankLoaded { get; private set; }
    /// <summary>The item of the sixth skill slot; 0 for none.</summary>
    public int QuickslotSpellstoneID { get; private set; }

    /// <summary>Raised with an item that was added, changed, moved or removed; with null when any of them may have changed.</summary>
    public Signal<InventoryItem?> itemUpdated { get; } = new();
    /// <summary>Raised when something went into the bank, or came out of it.</summary>
    public Signal BankChanged { get; } = new();
    /// <summary>Raised when the loose gems have changed.</summary>
    public Signal patternItemUpdated { get; } = new();
    /// <summary>Raised when something was put on or taken off.</summary>
    public Signal RefreshEquips { get; } = new();
    public Signal QuickslotChanged { get; } = new();

    /// <summary>An item of the bag, or a class. The bank is not looked into.</summary>
    public InventoryItem? this[int id] => items.GetValueOrDefault(id) ?? classItems.GetValueOrDefault(id);
    public InventoryItem? getItem(int id) => this[id];
    public InventoryItem? getItem(EquipSpots spot) => this[equippedItems[spot]];
    public InventoryItem? Class => getItem(EquipSpots.Class);
    public string GetClassName() => Class?.Name ?? "Unknown";
    public string getClassRank() => Class?.classRank?.getRankString() ?? "0";

    public int getItemQuantity(int id) => this[id]?.Quantity ?? 0;

    /// <summary>How many of an item can be given away; what is worn cannot.</summary>
    public int getTradeableQuantity(int id) => this[id] is { } item && (!item.Equipped || NeverTraded(item)) ? item.Quantity : 0;
    public static bool NeverTraded(Item item) => item.isClass || item.Coins && item.Cost > 0;
    /// <summary>Whether there would be enough, if the item were not worn.</summary>
    public bool wornBlocksTrade(int id, int qty) => this[id] is { Equipped: true } item && !NeverTraded(item) && item.Quantity >= qty;

    public bool hasClass(int classID) => classItems.Values.Any(item => item.ClassID == classID);
    public bool hasClassPoints(int classID, int points) =>
        classID < 1 || classItems.Values.Any(item => item.ClassID == classID && item.Quantity >= points);
    public bool isItemInInventory(int id) => this[id] != null;
    public bool IsItemEquipped(int id) => this[id] is { Equipped: true };

    /// <summary>The items that take slots of the bag.</summary>
    public int ItemCount => items.Values.Count(static item => !item.isMiscPool && !isHouseType(item.ItemType) && item.ID != TakesNoSlot);
    public int MiscCount => items.Values.Count(static item => item.isMiscPool && item.ID != TakesNoSlot);
    public int BankCount => bankedItems.Count;
    public int PatternCount => patternItems.Count;
    public int ClassCount => classItems.Count;
    public static bool isHouseType(iType t) => t is iType.House or iType.WallItem or iType.FloorItem;

    public IEnumerable<InventoryItem> getBankedItems() => bankedItems.Values;
    public InventoryItem? getBankedItem(int id) => bankedItems.GetValueOrDefault(id);

    public IEnumerable<InventoryItem> GetItems() => items.Values;
    public IEnumerator<InventoryItem> GetEnumerator() => items.Values.GetEnumerator();
    IEnumerator IEnumerable.GetEnumerator() => GetEnumerator();
    public IEnumerable<InventoryItem> GetBagItems() => items.Values.Where(static item => !item.isMiscPool);
    public IEnumerable<InventoryItem> GetMiscItems() => items.Values.Where(static item => item.isMiscPool);
    public IEnumerable<InventoryItem> GetClassItems() => classItems.Values;
    public PatternItem? getPattern(int charPatternID) => patternItems.GetValueOrDefault(charPatternID);
    public IEnumerable<PatternItem> GetPatterns() => patternItems.Values;
    public IEnumerable<PatternInventoryItem> GetPatternInventoryItems() =>
        patternItems.Values.Select(static gem => new PatternInventoryItem(gem));
    public IEnumerable<InventoryItem> GetItemsWithPatterns() => items.Values.Concat(GetPatternInventoryItems());

    public Dictionary<int, ResponseActions.SkillData>? GetClassSkills(int itemID) => classSkillsByItem.GetValueOrDefault(itemID);
    public List<ClassPassive>? GetClassPassives(int itemID) => classPassivesByItem.GetValueOrDefault(itemID);

    public void InitPatterns(IEnumerable<PatternItem>? gems)
    {
        foreach (var gem in gems ?? []) patternItems[gem.CharPatternID] = gem;
    }

    public void InitClassItems(IEnumerable<InventoryItem>? classes)
    {
        foreach (var item in classes ?? []) StoreClass(item);
    }

    void StoreClass(InventoryItem item)
    {
        item.RankClass();
        classItems[item.ID] = item;
        if (items.ContainsKey(item.ID)) items[item.ID] = item;         // a class may lie in the bag, too
        StayWorn(item);
        if (int.TryParse(item.Meta, NumberStyles.Integer, null, out int id)) ClassesOwned.Add(id);
    }

    /// <summary>Marks what the server tells anew of a worn item, for only "unequipItem" takes it off.</summary>
    void StayWorn(InventoryItem item)
    {
        if (item.Equipped || equippedItems[item.EquipSpot] == item.ID) Wear(item);
    }

    void Wear(InventoryItem item)
    {
        if (getItem(item.EquipSpot) is { } before) before.Equipped = false;
        equippedItems[item.EquipSpot] = item.ID;
        item.Equipped = true;
    }

    public void InitClassSkills(Dictionary<int, Dictionary<int, ResponseActions.SkillData>>? skills) => classSkillsByItem = skills ?? [];
    public void InitClassPassives(Dictionary<int, List<ClassPassive>>? passives) => classPassivesByItem = passives ?? [];

    public void StoreClassSkills(int itemID, Dictionary<int, ResponseActions.SkillData>? skills)
    {
        if (skills != null) classSkillsByItem[itemID] = skills;
    }

    public void StoreClassPassives(int itemID, List<ClassPassive>? passives)
    {
        if (passives != null) classPassivesByItem[itemID] = passives;
    }

    /// <summary>Replaces what the bag knows of these items, or adds them.</summary>
    public void AddOrUpdateItems(IEnumerable<InventoryItem>? changed, IEnumerable<PatternItem>? gems)
    {
        foreach (var item in changed ?? [])
        {
            items[item.ID] = item;
            if (classItems.ContainsKey(item.ID)) classItems[item.ID] = item;
            StayWorn(item);
            itemUpdated.Raise(item);
        }
        foreach (var gem in gems ?? []) addPattern(gem);
    }

    /// <summary>Adds an item, or its quantity to the item that is there.</summary>
    /// <returns>The item that is held.</returns>
    public InventoryItem addItem(InventoryItem newItem)
    {
        if (items.TryGetValue(newItem.ID, out var held))
        {
            held.CharItemID = newItem.CharItemID;
            held.addQuantity(newItem.Quantity);
        }
        else items[newItem.ID] = held = newItem;
        itemUpdated.Raise(held);
        return held;
    }

    public void addClassItem(InventoryItem newItem)
    {
        StoreClass(newItem);
        itemUpdated.Raise(newItem);
    }

    /// <summary>Adds to the points of a class item; below 1 it is the worn one.</summary>
    public void AddClassPoints(int itemID, int points) => (itemID < 1 ? Class : this[itemID])?.addQuantity(points);

    /// <summary>Takes items away; a class goes whole.</summary>
    public void removeItem(int id, int qty)
    {
        if (this[id] is not { } item) return;
        item.addQuantity(-qty);
        if (item.isClass) classItems.Remove(id);
        if (item.isClass || item.Quantity < 1)
        {
            items.Remove(id);
            if (equippedItems[item.EquipSpot] == id) equippedItems.Clear(item.EquipSpot);
        }
        itemUpdated.Raise(item);
    }

    public void addPattern(PatternItem gem)
    {
        patternItems[gem.CharPatternID] = gem;
        patternItemUpdated.Raise();
    }

    public void removePattern(int charPatternID)
    {
        patternItems.Remove(charPatternID);
        patternItemUpdated.Raise();
    }

    /// <summary>Sets another gem into an item.</summary>
    /// <returns>The item, which may lie in the bank; null when it is not owned.</returns>
    public InventoryItem? UpdatePattern(int itemID, Pattern? gem)
    {
        if ((this[itemID] ?? getBankedItem(itemID)) is not { } item) return null;
        item.ItemPattern = gem;
        itemUpdated.Raise(item);
        return item;
    }

    /// <summary>Marks what the player put on.</summary>
    public void EquipItem(EquipItem equipItem)
    {
        if (this[equipItem.ID] is not { } item)
        {
            Log.Error($"EquipItem({equipItem.ID}) called for an item not in local inventory; "
                + "skipping to avoid creating a blank InventoryItem.");
            return;
        }
        item.EquipSpot = equipItem.EquipSpot;
        Wear(item);
        PlayItemSound("SFX_Equip", item);
        RefreshEquips.Raise();
    }

    public void UnequipItem(int id)
    {
        if (this[id] is not { } item) return;
        item.Equipped = false;
        if (equippedItems[item.EquipSpot] == id) equippedItems.Clear(item.EquipSpot);
        RefreshEquips.Raise();
    }

    public void NotifyItemsUpdated() => itemUpdated.Raise(null);

    /// <summary>Takes what lies in the bank.</summary>
    public void setupBank(IEnumerable<InventoryItem>? banked)
    {
        var stored = new Dictionary<int, InventoryItem>();
        foreach (var item in banked ?? [])
        {
            item.Banked = true;
            stored[item.ID] = item;
        }
        if (BankLoaded) CatchUp(stored);
        (bankedItems, BankLoaded) = (stored, true);
        itemUpdated.Raise(null);
        BankChanged.Raise();
    }

    /// <summary>What lies elsewhere than before was moved by a request whose answer got lost.</summary>
    void CatchUp(Dictionary<int, InventoryItem> stored)
    {
        foreach (int id in bankedItems.Keys.Except(stored.Keys).ToList()) bankToInv(id);
        foreach (int id in stored.Keys.Except(bankedItems.Keys)) items.Remove(id);
    }

    /// <returns>Whether it was in the bank.</returns>
    public bool bankToInv(int id) => Move(id, bankedItems, items);
    /// <returns>Whether it was in the bag.</returns>
    public bool InvToBank(int id) => Move(id, items, bankedItems);
    /// <returns>Whether both were there.</returns>
    public bool BankSwap(int invID, int bankID) =>
        items.ContainsKey(invID) && bankedItems.ContainsKey(bankID) && InvToBank(invID) && bankToInv(bankID);

    bool Move(int id, Dictionary<int, InventoryItem> from, Dictionary<int, InventoryItem> to)
    {
        if (!from.Remove(id, out var item)) return false;
        if (item.StackSize > 1 && to.TryGetValue(id, out var there)) item.addQuantity(there.Quantity);
        item.Banked = to == bankedItems;
        to[id] = item;
        itemUpdated.Raise(item);
        BankChanged.Raise();
        return true;
    }

    public InventoryItem? QuickslotItem =>
        QuickslotSpellstoneID != 0 && this[QuickslotSpellstoneID] is { ItemType: iType.Spellstone } item ? item : null;

    public void LoadQuickslot(int charID)
    {
        quickslotPrefKey = $"SpellstoneQuickslot_{charID}";
        int stored = Util.ParseInt(ServerStore.GetText(quickslotPrefKey));
        SetQuickslotSpellstone(this[stored] is { ItemType: iType.Spellstone } ? stored : 0);
    }

    public void SetQuickslotSpellstone(int itemID)
    {
        QuickslotSpellstoneID = itemID;
        if (quickslotPrefKey != null)
        {
            ServerStore.SetText(quickslotPrefKey, itemID == 0 ? "" : $"{itemID}");
            Store.Save();
        }
        QuickslotChanged.Raise();
    }

    /// <summary>The sound for this type of item, else for where it is worn, else for all.</summary>
    public static string ItemSound(string soundName, Item? item) => item == null ? soundName
        : AudioManager.FirstEngineSound($"{soundName}_{item.ItemType}", $"{soundName}_{item.EquipSpot}", soundName) ?? soundName;

    public static void PlayItemSound(string soundName, Item? item) => AudioManager.Play(ItemSound(soundName, item));
}
