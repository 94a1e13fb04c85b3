using Newtonsoft.Json.Linq;

namespace Everglow.PracticeServer.Play;

/// <summary>What players own, wear, find and throw away.</summary>
static class Things
{
    const int GemType = 43;

    /// <summary>Puts something into somebody's hands without telling the client.</summary>
    public static Thing Own(GameWorld world, Hero hero, int id, int quantity)
    {
        if (!hero.Things.TryGetValue(id, out var thing)) hero.Things[id] = thing = new Thing(id, world.NextNumber()) { Quantity = 0 };
        thing.Quantity = Math.Min(thing.Quantity + quantity, Math.Max(1, (int)world.Data.Item[id]["StackSize"]!));
        return thing;
    }

    /// <summary>Gives something for good and tells the client.</summary>
    public static void Give(GameWorld world, Hero hero, int id, int quantity)
    {
        var item = world.Data.Item[id];
        var news = new JObject { ["Cmd"] = "addItems" };
        if ((int)item["ItemType"]! == GemType)
        {
            var gem = new Gem(world.NextNumber(), world.Data.Gem((int)item["PatternID"]!)!);
            hero.Gems[gem.ID] = gem;
            news["patternItems"] = new JArray(gem.Loose());
        }
        else
        {
            var before = hero.Things.GetValueOrDefault(id)?.Quantity ?? 0;
            var thing = Own(world, hero, id, quantity);
            if (thing.Banked) return;
            var record = thing.Record(world.Data);
            var kind = Kind(world.Data, id);
            // House things are added up by the client, bag and classes are replaced.
            if (kind == "houseItems") record["Quantity"] = thing.Quantity - before;
            news[kind] = new JArray(record);
        }
        hero.Send(news);
        foreach (var more in item["gives"] ?? new JArray())
            if (!hero.Things.ContainsKey((int)more)) Give(world, hero, (int)more, 1);
        Tasks.CountOwned(world, hero);
    }

    public static string Kind(WorldData data, int id) =>
        data.Class.ContainsKey(id) ? "classItems" : (bool?)data.Item[id]["HouseInventory"] == true ? "houseItems" : "items";

    public static int Count(Hero hero, int id) => hero.Things.TryGetValue(id, out var thing) && !thing.Banked ? thing.Quantity : 0;

    /// <summary>Takes things away and tells the client.</summary>
    public static void Lose(Hero hero, params (int ID, int Quantity)[] lost)
    {
        foreach (var (id, quantity) in lost)
            if (hero.Things.TryGetValue(id, out var thing) && (thing.Quantity -= quantity) <= 0) hero.Things.Remove(id);
        hero.Send(new JObject { ["Cmd"] = "turnIn", ["items"] = new JArray(lost.Select(l => new JObject { ["ID"] = l.ID, ["Qty"] = l.Quantity })) });
    }

    /// <summary>Wears a thing in place of what was there.</summary>
    public static void PutOn(Hero hero, Thing thing, WorldData data)
    {
        if (hero.Wears((int)data.Item[thing.ID]["EquipSpot"]!, data) is { } older) older.Equipped = false;
        thing.Equipped = true;
    }

    public static void Equip(GameWorld world, Hero hero, Request request)
    {
        if (!hero.Things.TryGetValue(request.Int(0), out var thing) || thing.Banked) return;
        var item = world.Data.Item[thing.ID];
        var spot = (int)item["EquipSpot"]!;
        if (spot == 8)
        {
            PutOn(hero, thing, world.Data);
            hero.HouseItem = thing.ID;
            hero.Send(new JObject { ["Cmd"] = "equipHouse", ["ItemID"] = thing.ID, ["Msg"] = $"You live in {item["Name"]} now. The door is thrilled." });
        }
        else if (spot is >= 2 and <= 7 or 10 && (int)item["ItemType"]! is not (43 or 45))
        {
            if ((int)item["Level"]! > hero.Level) { Talking.Notice(hero, $"{item["Name"]} is for level {item["Level"]}.", "warning"); return; }
            Wear(world, hero, thing);
        }
    }

    static void Wear(GameWorld world, Hero hero, Thing thing)
    {
        var data = world.Data;
        var spot = (int)data.Item[thing.ID]["EquipSpot"]!;
        PutOn(hero, thing, data);
        var job = data.Class.GetValueOrDefault(thing.ID);
        if (job is not null)
        {
            Fights.Interrupt(hero);
            hero.Skills.Forget();
            hero.Auras.Clear();
            hero.Send(new JObject(new JProperty("Cmd", "sEAct"), Records.Actions(job).Children()));
        }
        hero.Area?.Tell(new JObject { ["Cmd"] = "equipItem", ["equippedItem"] = data.WornRecord(thing.ID), ["player"] = hero.Target,
            ["equipSpot"] = spot, ["sClass"] = job?["Name"] });
        Balance.Refresh(hero, data);
        if (job is not null)
        {
            var resource = job["resource"]!;
            hero.RP = hero.Stats.MaxRP;
            hero.Area?.Tell(new JObject
            {
                ["Cmd"] = "updateClass", ["uid"] = hero.Uid, ["ResourceColor"] = resource["ResourceColor"], ["RP"] = (int)hero.RP,
                ["MaxRP"] = hero.Stats.MaxRP,
                ["Threshold"] = resource["Threshold"], ["ThresholdColor"] = resource["ThresholdColor"]
            });
        }
        hero.Area?.TellCell(hero.Frame, Balance.Update(hero));
    }

    public static void Unequip(GameWorld world, Hero hero, Request request)
    {
        if (!hero.Things.TryGetValue(request.Int(0), out var thing) || !thing.Equipped || world.Data.Class.ContainsKey(thing.ID)) return;
        thing.Equipped = false;
        hero.Area?.Tell(new JObject { ["Cmd"] = "unequipItem", ["uid"] = hero.Uid, ["ItemID"] = thing.ID,
            ["ES"] = world.Data.Item[thing.ID]["EquipSpot"] });
        Balance.Refresh(hero, world.Data);
        hero.Area?.TellCell(hero.Frame, Balance.Update(hero));
    }

    public static void EquipBest(GameWorld world, Hero hero, Request request)
    {
        var data = world.Data;
        int Worth(Thing t) => (int?)(t.Gem?.Record ?? (data.Item[t.ID]["PatternID"] is { } gem ? data.Gem((int)gem) : null))?["Power"] ?? 0;
        foreach (var spot in new[] { 2, 3, 4, 7 })
        {
            var best = hero.Things.Values.Where(t => !t.Banked && (int)data.Item[t.ID]["EquipSpot"]! == spot && (int)data.Item[t.ID]["ItemType"]! != 45
                && (int)data.Item[t.ID]["Level"]! <= hero.Level && (int?)data.Item[t.ID]["MobileCompatibility"] == 2).MaxBy(Worth);
            if (best is { Equipped: false }) Wear(world, hero, best);
        }
    }

    public static void Remove(GameWorld world, Hero hero, Request request)
    {
        var (id, quantity) = (request.Int(0), request.Int(1, 1));
        if (quantity > 0 && Count(hero, id) >= quantity && !hero.Things[id].Equipped && !world.Data.Class.ContainsKey(id)) Lose(hero, (id, quantity));
    }

    public static void Query(GameWorld world, Hero hero, Request request)
    {
        if (world.Data.Item.ContainsKey(request.Int(0)))
            hero.Send(new JObject { ["Cmd"] = "itemQuery", ["item"] = world.Data.ItemRecord(request.Int(0)) });
    }

    public static void Sponsors(GameWorld world, Hero hero, Request request) =>
        hero.Send(new JObject { ["Cmd"] = "getItemSponsors", ["ItemID"] = request.Int(0), ["Sponsors"] = new JArray() });

    public static void SetQuickSlot(GameWorld world, Hero hero, Request request)
    {
        var fits = world.Data.Item.TryGetValue(request.Int(0), out var item) && (int)item["ItemType"]! == 44 && Count(hero, request.Int(0)) > 0;
        hero.Send(new JObject { ["Cmd"] = "setSpellstoneQuickslot", ["Success"] = fits, ["itemID"] = request.Int(0), ["Message"] = fits ? ""
            : "That does not fit there." });
    }

    // --- loot: found, but not taken yet ---

    public static int AddLoot(GameWorld world, Hero hero, Thing? thing, Gem? gem)
    {
        var id = world.NextNumber();
        hero.Loot[id] = (thing, gem);
        return id;
    }

    public static JObject LootRecord(int loot, (Thing? Thing, Gem? Gem) found, WorldData data)
    {
        if (found.Thing is { } thing) return thing.Record(data, loot);
        var gem = found.Gem!;
        // A gem in the loot bag looks like the item whose box it would come in.
        return new JObject
        {
            ["ID"] = GemItem(gem), ["Name"] = gem.Record["Name"], ["Description"] = "A loose gem.", ["ItemType"] = GemType,
            ["EquipSpot"] = gem.Record["EquipSpot"],
            ["Icon"] = "fire-gem", ["Level"] = gem.Record["Level"], ["StackSize"] = 1, ["Rarity"] = 30, ["Quantity"] = 1, ["LootID"] = loot,
            ["CharItemID"] = gem.ID,
            ["MobileCompatibility"] = 2, ["ItemPattern"] = gem.Record.DeepClone()
        };
    }

    static int GemItem(Gem gem) => 2_000_000 + gem.ID;

    /// <summary>Takes found things by pairs of item and loot number.</summary>
    public static void TakeLoot(GameWorld world, Hero hero, Request request)
    {
        for (var i = 0; i + 1 < request.Count; i += 2)
        {
            var (item, loot) = (request.Int(i), request.Int(i + 1));
            var there = hero.Loot.Remove(loot, out var found);
            hero.Send(new JObject { ["Cmd"] = "getLoot", ["bSuccess"] = there, ["message"] = there ? "" : "It is gone.", ["ItemID"] = item,
                ["LootID"] = loot });
            if (there) Keep(world, hero, found);
        }
    }

    static void Keep(GameWorld world, Hero hero, (Thing? Thing, Gem? Gem) found)
    {
        if (found.Thing is { } thing) Give(world, hero, thing.ID, thing.Quantity);
        else if (found.Gem is { } gem)
        {
            hero.Gems[gem.ID] = gem;
            hero.Send(new JObject { ["Cmd"] = "addItems", ["patternItems"] = new JArray(gem.Loose()) });
        }
        Tasks.Progress(world, hero, TaskKind.GetLoot, found.Thing?.ID ?? 0);
    }

    public static void DropLoot(GameWorld world, Hero hero, Request request) => hero.Send(new JObject
    {
        ["Cmd"] = "discardDrop", ["bSuccess"] = hero.Loot.Remove(request.Int(1)), ["message"] = "It is gone.", ["ItemID"] = request.Int(0),
        ["LootID"] = request.Int(1)
    });

    public static void AllLoot(GameWorld world, Hero hero, Request request)
    {
        var take = request.Text(0) == "1";
        var all = hero.Loot.ToList();
        hero.Loot.Clear();
        hero.Send(new JObject
        {
            ["Cmd"] = "bulkOperation", ["Success"] = true, ["IsLootAll"] = take, ["Message"] = "",
            ["consumedLoot"] = new JArray(all.Select(l => LootRecord(l.Key, l.Value, world.Data)))
        });
        if (take) foreach (var (_, found) in all) Keep(world, hero, found);
    }
}
