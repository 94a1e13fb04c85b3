namespace Everglow.PracticeServer;

/// <summary>The loot bag: items and gems that a player has found, but not taken yet.</summary>
static class Loot
{
    // In the loot bag, gems have item numbers from this one on.
    const int FirstGemItem = 2_000_000;

    /// <summary>Whether the player could keep one more; nobody owns more of a kind than one stack.</summary>
    public static bool HasRoom(Hero hero, Item item) => item.ItemType == ItemType.Pattern
        || (hero.Things.GetValueOrDefault(item.ID)?.Quantity ?? 0)
        + hero.Loot.Values.Sum(found => found.Thing?.ID == item.ID ? found.Thing.Quantity : 0) < Math.Max(1, item.StackSize);

    /// <summary>Adds an item or a gem to the loot bag; returns its record.</summary>
    public static JObject Add(GameWorld world, Hero hero, Thing? thing, Gem? gem)
    {
        int id = world.NextNumber();
        hero.Loot[id] = (thing, gem);
        return Record(id, (thing, gem), world.Data);
    }

    public static JObject Record(int loot, (Thing? Thing, Gem? Gem) found, WorldData data)
    {
        if (found.Thing is { } thing) return thing.Record(data, loot);
        var (gem, pattern) = (found.Gem!, found.Gem!.Pattern);
        // It looks like the item that contains such a gem.
        return new JObject
        {
            ["ID"] = FirstGemItem + gem.ID, ["Name"] = pattern.Name, ["Description"] = "A loose gem.", ["ItemType"] = (int)ItemType.Pattern,
            ["EquipSpot"] = (int)pattern.EquipSpot, ["Icon"] = "fire-gem", ["Level"] = pattern.Level, ["StackSize"] = 1, ["Rarity"] = 30,
            ["Quantity"] = 1, ["LootID"] = loot, ["CharItemID"] = gem.ID, ["MobileCompatibility"] = 2, ["ItemPattern"] = pattern.Record()
        };
    }

    /// <summary>Takes items out of the loot bag; the words are pairs of item and loot number.</summary>
    [Request("getDrop", "getDrops")]
    static void Take(GameWorld world, Hero hero, Request request)
    {
        for (int i = 0; i + 1 < request.Count; i += 2)
        {
            var (item, loot) = (request.Int(i), request.Int(i + 1));
            bool there = hero.Loot.Remove(loot, out var found);
            hero.Send(new JObject { ["Cmd"] = "getLoot", ["bSuccess"] = there, ["message"] = there ? "" : "It is gone.", ["ItemID"] = item,
                ["LootID"] = loot });
            if (there) Keep(world, hero, found);
        }
    }

    /// <summary>Takes a gem out of the loot bag to use it at once; returns null if it is not there.</summary>
    public static Gem? TakeGem(Hero hero, int loot)
    {
        if (!hero.Loot.TryGetValue(loot, out var found) || found.Gem is not { } gem) return null;
        hero.Loot.Remove(loot);
        hero.Gems[gem.ID] = gem;
        hero.Send(new JObject { ["Cmd"] = "getLoot", ["bSuccess"] = true, ["ItemID"] = FirstGemItem + gem.ID, ["LootID"] = loot });
        return gem;
    }

    static void Keep(GameWorld world, Hero hero, (Thing? Thing, Gem? Gem) found)
    {
        if (found.Thing is { } thing) Things.Give(world, hero, thing.ID, thing.Quantity);
        else if (found.Gem is { } gem) Gems.Give(hero, gem);
        Tasks.Progress(world, hero, TaskKind.GetLoot, found.Thing?.ID ?? 0);
    }

    /// <summary>Moves what quests and workbenches want from the loot bag to the player's own, so that it counts at once.</summary>
    public static void KeepResources(GameWorld world, Hero hero)
    {
        foreach (var (loot, found) in hero.Loot.ToList())
        {
            if (found.Thing is not { } thing) continue;
            if (world.Data.Items[thing.ID].ItemType is not (ItemType.QuestItem or ItemType.Resource)) continue;
            hero.Loot.Remove(loot);
            hero.Send(new JObject { ["Cmd"] = "getLoot", ["bSuccess"] = true, ["ItemID"] = thing.ID, ["LootID"] = loot });
            Keep(world, hero, found);
        }
    }

    [Request("discardDrop")]
    static void Discard(GameWorld world, Hero hero, Request request) => Discard(hero, request.Int(0), request.Int(1));

    static void Discard(Hero hero, int item, int loot) => hero.Send(new JObject
    {
        ["Cmd"] = "discardDrop", ["bSuccess"] = hero.Loot.Remove(loot), ["message"] = "It is gone.", ["ItemID"] = item, ["LootID"] = loot
    });

    public static void DiscardGem(Hero hero, Gem gem, int loot) => Discard(hero, FirstGemItem + gem.ID, loot);

    [Request("bulkOperation")]
    static void TakeAll(GameWorld world, Hero hero, Request request)
    {
        bool take = request.Text(0) == "1";
        var all = hero.Loot.ToList();
        hero.Loot.Clear();
        hero.Send(new JObject
        {
            ["Cmd"] = "bulkOperation", ["Success"] = true, ["IsLootAll"] = take, ["Message"] = "",
            ["consumedLoot"] = new JArray(all.Select(l => Record(l.Key, l.Value, world.Data)))
        });
        if (take) foreach (var (_, found) in all) Keep(world, hero, found);
    }
}
