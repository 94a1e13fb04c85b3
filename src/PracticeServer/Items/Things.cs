namespace Everglow.PracticeServer;

/// <summary>An item that a player owns.</summary>
sealed class Thing(int id, int charItemID)
{
    [Kept] public int ID => id;
    [Kept] public int CharItemID => charItemID;
    [Kept] public int Quantity { get; set; } = 1;
    [Kept] public bool Equipped { get; set; }
    [Kept] public bool Banked { get; set; }

    /// <summary>The character who has got it, for statues.</summary>
    [Kept] public int CharID { get; init; }

    /// <summary>When it was bought for Glintmarks; null for everything else.</summary>
    [Kept] public DateTime? Bought { get; set; }

    /// <summary>The gem set into it; null for the one it came with.</summary>
    [Kept] public Gem? Gem { get; set; }

    /// <summary>The stats of its gem, or null without one.</summary>
    public GemPattern? Pattern(WorldData data) => Gem?.Pattern ?? (data.Items[id].PatternID is { } gem ? data.Gems[gem] : null);

    /// <summary>The level from which it can be worn: that of its gem, if it has one.</summary>
    public int Level(WorldData data) => Pattern(data)?.Level ?? data.Items[id].Level;

    /// <summary>The client's record of this item, with the changes that the player made to it.</summary>
    public JObject Record(WorldData data, int loot = -1)
    {
        var record = Statues.Of(CharID, data.ItemRecord(id));
        record["LootID"] = loot;
        record["CharItemID"] = charItemID;
        record["Quantity"] = Quantity;
        record["Equipped"] = Equipped;
        record["Banked"] = Banked;
        if (Bought is { } day) record["purchaseDate"] = day;
        if (Gem is { } gem) record["ItemPattern"] = gem.Pattern.Record();
        return record;
    }
}

/// <summary>Items that players own and wear.</summary>
static class Things
{
    /// <summary>Adds an item to a player without telling the client.</summary>
    public static Thing Own(GameWorld world, Hero hero, int id, int quantity)
    {
        if (!hero.Things.TryGetValue(id, out var thing))
            hero.Things[id] = thing = new Thing(id, world.NextNumber()) { Quantity = 0, CharID = hero.CharID };
        thing.Quantity = Math.Min(thing.Quantity + quantity, Math.Max(1, world.Data.Items[id].StackSize));
        return thing;
    }

    /// <summary>Adds an item to a player and tells the client.</summary>
    public static void Give(GameWorld world, Hero hero, int id, int quantity)
    {
        var item = world.Data.Items[id];
        if (item.ItemType == ItemType.Pattern) Gems.Give(hero, Gems.Make(world, item));
        else
        {
            int before = hero.Things.GetValueOrDefault(id)?.Quantity ?? 0;
            var thing = Own(world, hero, id, quantity);
            if (thing.Banked && thing.Quantity == before) return;
            // All of a kind lies in one place, so what was stored comes along.
            if (thing.Banked) Bank.Fetch(hero, thing);
            var record = thing.Record(world.Data);
            string kind = Kind(world.Data, id);
            // The client adds up quantities of house items, but replaces those of other items.
            if (kind == "houseItems") record["Quantity"] = thing.Quantity - before;
            hero.Send(new JObject { ["Cmd"] = "addItems", [kind] = new JArray(record) });
            Spellstones.TakeInHand(hero, thing, thing.Quantity - before, world.Data);
        }
        GiveRest(world, hero, item);
    }

    /// <summary>Tells the client once more how many of these items the player carries.</summary>
    public static void Tell(Hero hero, IEnumerable<int> ids, WorldData data)
    {
        var held = ids.Where(id => Count(hero, id) > 0 && Kind(data, id) == "items").Select(id => hero.Things[id].Record(data)).ToList();
        if (held.Count > 0) hero.Send(new JObject { ["Cmd"] = "addItems", ["items"] = new JArray(held) });
    }

    /// <summary>Gives the items that come with another one, and updates the quests that count items.</summary>
    public static void GiveRest(GameWorld world, Hero hero, Item item)
    {
        foreach (int more in item.gives ?? [])
            if (!hero.Things.ContainsKey(more)) Give(world, hero, more, 1);
        // Nobody has to say that he wants to live in his first house.
        if (item.EquipSpot == EquipSpot.House && hero.HouseItem < 0) MoveIn(hero, hero.Things[item.ID], world.Data);
        Achievements.CountOwned(world, hero);
    }

    /// <summary>The client's list that an item belongs to.</summary>
    public static string Kind(WorldData data, int id) =>
        data.Classes.ContainsKey(id) ? "classItems" : data.Items[id].HouseInventory == true ? "houseItems" : "items";

    /// <summary>How many a player can give away; what is worn stays.</summary>
    public static int Spare(Hero hero, int id) => hero.Things.TryGetValue(id, out var thing) && thing.Equipped ? 0 : Count(hero, id);

    public static int Count(Hero hero, int id) => hero.Things.TryGetValue(id, out var thing) && !thing.Banked ? thing.Quantity : 0;

    /// <summary>Removes items from a player and tells the client.</summary>
    public static void Lose(Hero hero, params (int ID, int Quantity)[] lost)
    {
        foreach (var (id, quantity) in lost)
        {
            if (hero.Things.TryGetValue(id, out var thing) && (thing.Quantity -= quantity) <= 0)
            {
                hero.Things.Remove(id);
                if (thing.Gem is { IsKept: true } gem) Gems.Give(hero, gem);
            }
            Houses.Clear(hero, id);
        }
        TellLost(hero, lost);
    }

    /// <summary>Tells a client how many of which items it has no more.</summary>
    public static void TellLost(Hero hero, params (int ID, int Quantity)[] lost) => hero.Send(new JObject { ["Cmd"] = "turnIn",
        ["items"] = new JArray(lost.Select(l => new JObject { ["ID"] = l.ID, ["Qty"] = l.Quantity })) });

    /// <summary>Equips an item in place of the previous one. Jewellery has no place of its own, so all of it can be worn.</summary>
    public static void PutOn(Hero hero, Thing thing, WorldData data)
    {
        if (data.Items[thing.ID].EquipSpot is not EquipSpot.Amulet and var spot && hero.Wears(spot, data) is { } older)
            older.Equipped = false;
        thing.Equipped = true;
    }

    static void MoveIn(Hero hero, Thing house, WorldData data)
    {
        PutOn(hero, house, data);
        hero.HouseItem = house.ID;
        hero.Send(new JObject { ["Cmd"] = "equipHouse", ["ItemID"] = house.ID,
            ["Msg"] = $"You live in {data.Items[house.ID].Name} now. The door is thrilled." });
    }

    [Request("equipItem")]
    static void Equip(GameWorld world, Hero hero, Request request)
    {
        if (!hero.Things.TryGetValue(request.Int(0), out var thing) || thing.Banked)
        {
            Talking.Warn(hero, "You do not have it with you.");
            return;
        }
        var item = world.Data.Items[thing.ID];
        if (item.EquipSpot == EquipSpot.House) MoveIn(hero, thing, world.Data);
        else if (item.IsWorn || item.EquipSpot == EquipSpot.Amulet)
        {
            int level = thing.Level(world.Data);
            if (level > hero.Level) { Talking.Warn(hero, $"{item.Name} is for level {level}."); return; }
            if (item.EquipSpot == EquipSpot.Class && hero is { Condition: Condition.Combat, Spars: false })
            {
                Talking.Warn(hero, "You can not change equipment in combat.");
                return;
            }
            Wear(world, hero, thing);
        }
        else Talking.Warn(hero, $"Nobody can wear {item.Name}.");
    }

    public static void Wear(GameWorld world, Hero hero, Thing thing)
    {
        var data = world.Data;
        var job = data.Classes.GetValueOrDefault(thing.ID);
        // A changed form ends with the class whose skill caused it.
        if (job != null && hero.Skills.Shape is { } shape) Casts.Unshape(world, hero, shape);
        PutOn(hero, thing, data);
        if (job != null)
        {
            Casts.Interrupt(hero);
            hero.Skills.Forget();
            Auras.Clear(hero);
            hero.Send(new JObject(new JProperty("Cmd", "sEAct"), Records.Actions(hero, data).Children()));
        }
        if (IsSeen(hero, data.Items[thing.ID])) hero.Area?.Tell(Worn(hero, thing, data));
        else hero.Send(Worn(hero, thing, data));
        Balance.Refresh(hero, data);
        if (job != null)
        {
            hero.RP = hero.Stats.MaxRP;
            hero.Area?.Tell(new JObject
            {
                ["Cmd"] = "updateClass", ["uid"] = hero.Uid, ["ResourceColor"] = job.resource.ResourceColor, ["RP"] = (int)hero.RP,
                ["MaxRP"] = hero.Stats.MaxRP, ["Threshold"] = job.resource.Threshold, ["ThresholdColor"] = job.resource.ThresholdColor
            });
        }
        Auras.TellSpeed(hero);
        if (job != null) TakeInHand(world, hero, job);
    }

    static JObject Worn(Hero hero, Thing thing, WorldData data) => new()
    {
        ["Cmd"] = "equipItem", ["equippedItem"] = data.WornRecord(thing.ID), ["player"] = hero.Target,
        ["equipSpot"] = (int)data.Items[thing.ID].EquipSpot, ["sClass"] = data.Classes.GetValueOrDefault(thing.ID)?.Name
    };

    static JObject TakenOff(Hero hero, Thing thing, WorldData data) => new()
        { ["Cmd"] = "unequipItem", ["uid"] = hero.Uid, ["ItemID"] = thing.ID, ["ES"] = (int)data.Items[thing.ID].EquipSpot };

    /// <summary>Whether others see an item that the hero wears. Helmets and capes their clients hide themselves.</summary>
    public static bool IsSeen(Hero hero, Item item) => item.EquipSpot != EquipSpot.Pet || hero.Preferences["ShowPet"];

    /// <summary>Shows others the hero's pet, or hides it from them, as he wants it now.</summary>
    public static void ShowPet(Hero hero, WorldData data)
    {
        if (hero.Wears(EquipSpot.Pet, data) is { } pet)
            hero.Area?.Tell(IsSeen(hero, data.Items[pet.ID]) ? Worn(hero, pet, data) : TakenOff(hero, pet, data), except: hero);
    }

    /// <summary>Archers shoot, and nobody else can: a new class takes another weapon in hand if it has to.</summary>
    static void TakeInHand(GameWorld world, Hero hero, HeroClass job)
    {
        var data = world.Data;
        if (hero.Wears(EquipSpot.Weapon, data) is { } held && Suits(data.Items[held.ID], job, data)) return;
        if (Best(hero, EquipSpot.Weapon, data) == null && hero.ArmedAs.Add(job.classID)) Give(world, hero, job.weapon, 1);
        if (Best(hero, EquipSpot.Weapon, data) is { } weapon) Wear(world, hero, weapon);
    }

    static bool Suits(Item weapon, HeroClass job, WorldData data) =>
        weapon.ItemType == ItemType.Bow == (data.Items[job.weapon].ItemType == ItemType.Bow);

    /// <summary>The best that the player carries for a spot, his level and his class.</summary>
    static Thing? Best(Hero hero, EquipSpot spot, WorldData data) => hero.Things.Values.Where(t => !t.Banked
        && data.Items[t.ID] is { IsWorn: true, MobileCompatibility: 2 } item && item.EquipSpot == spot && t.Level(data) <= hero.Level
        && (spot != EquipSpot.Weapon || Suits(item, Balance.Class(hero, data), data))).MaxBy(t => t.Pattern(data)?.Power ?? 0);

    [Request("unequipItem")]
    static void Unequip(GameWorld world, Hero hero, Request request)
    {
        if (!hero.Things.TryGetValue(request.Int(0), out var thing) || world.Data.Classes.ContainsKey(thing.ID))
        {
            Talking.Warn(hero, "That cannot be taken off.");
            return;
        }
        thing.Equipped = false;
        hero.Area?.Tell(TakenOff(hero, thing, world.Data));
        Balance.Refresh(hero, world.Data);
        hero.Area?.TellCell(hero.Frame, Balance.Update(hero));
    }

    [Request("equipBest")]
    static void EquipBest(GameWorld world, Hero hero, Request request)
    {
        foreach (var spot in new[] { EquipSpot.Weapon, EquipSpot.Head, EquipSpot.Back, EquipSpot.Armor })
            if (Best(hero, spot, world.Data) is { Equipped: false } best) Wear(world, hero, best);
    }

    [Request("removeItem")]
    static void Remove(GameWorld world, Hero hero, Request request)
    {
        var (id, quantity) = (request.Int(0), request.Int(1, 1));
        // Who removes what is gone has missed the first answer.
        if (!hero.Things.TryGetValue(id, out var thing)) TellLost(hero, (id, quantity));
        else if (thing.Equipped || world.Data.Classes.ContainsKey(id)) Talking.Warn(hero, "You would miss it.");
        else if (quantity <= 0 || Count(hero, id) < quantity) Talking.Warn(hero, "You do not have that many.");
        else Lose(hero, (id, quantity));
    }

    [Request("itemQuery")]
    static void Query(GameWorld world, Hero hero, Request request)
    {
        if (world.Data.Items.ContainsKey(request.Int(0)))
            hero.Send(new JObject { ["Cmd"] = "itemQuery", ["item"] = world.Data.ItemRecord(request.Int(0)) });
    }

    [Request("getItemSponsors")]
    static void Sponsors(GameWorld world, Hero hero, Request request) =>
        hero.Send(new JObject { ["Cmd"] = "getItemSponsors", ["ItemID"] = request.Int(0),
            ["Sponsors"] = new JArray(world.Data.Items.GetValueOrDefault(request.Int(0))?.sponsors ?? []) });

    [Request("setSpellstoneQuickslot")]
    static void SetQuickSlot(GameWorld world, Hero hero, Request request)
    {
        bool fits = world.Data.Items.TryGetValue(request.Int(0), out var item) && item.ItemType == ItemType.Spellstone
            && Count(hero, item.ID) > 0;
        hero.Send(new JObject { ["Cmd"] = "setSpellstoneQuickslot", ["Success"] = fits, ["itemID"] = request.Int(0),
            ["Message"] = fits ? "" : "That does not fit there." });
    }
}
