/*
 * Handles a player's gem requests: each public method reads numbered arguments from a Request,
 * checks them, changes the Hero's state and sends JSON messages back. A gem is held loose in
 * hero.Gems, inside a Thing's Gem or in hero.Loot, and moving one means taking it out of one place
 * and putting it in the next. Find looks up loose and set gems, Set swaps one into gear, Raise
 * shifts levels and stats, and Show reports the outcome. Reroll and ChooseRoll form a pair: the
 * first leaves a pending record in gem.Rolled, the second takes or drops it.
 */
using Newtonsoft.Json.Linq;

namespace Everglow.PracticeServer.Play;

/// <summary>Gems: buying, setting, raising, rolling and dusting them, and the traits that sit in them.</summary>
static class GemWork
{
    static readonly string[] stats = ["STR", "END", "DEX", "INT", "WIS", "LUK"];

    /// <summary>
    /// Looks for the owned piece by CharItemID, not by ID, which is the key into the item data that
    /// Fits uses.
    /// </summary>
    static Thing? Gear(Hero hero, int charItemID) => hero.Things.Values.FirstOrDefault(t => t.CharItemID == charItemID);

    /// <summary>A gem by its number, loose or set into something.</summary>
    static (Gem? Gem, Thing? In) Find(Hero hero, int gemID) =>
        hero.Gems.TryGetValue(gemID, out var loose) ? (loose, null) : hero.Things.Values.FirstOrDefault(t => t.Gem?.ID == gemID) is { } gear
            ? (gear.Gem, gear) : (null, null);

    /// <summary>
    /// Shares its Cmd with the success message in Show; only the Success flag tells the two apart.
    /// </summary>
    static void Fail(Hero hero, string reason) => hero.Send(new JObject { ["Cmd"] = "UpdatePattern", ["Success"] = false, ["errorMessage"] = reason });

    static void Money(Hero hero) => hero.Send(new JObject { ["Cmd"] = "gemCurrency", ["bSuccess"] = true, ["Dust"] = hero.Dust, ["Gold"] = hero.Gold });

    /// <summary>Tells about a changed gem, and what it does to its owner.</summary>
    static void Show(GameWorld world, Hero hero, Gem? gem, Thing? gear)
    {
        // Without gear the gem is loose, so it is sent as an added item and the hero's balance is
        // left alone. With gear, the balance is refreshed first so that the stats sent already
        // count the change.
        if (gear is null)
        {
            if (gem is not null) hero.Send(new JObject { ["Cmd"] = "addItems", ["patternItems"] = new JArray(gem.Loose()) });
            return;
        }
        Balance.Refresh(hero, world.Data);
        hero.Send(new JObject
        {
            ["Cmd"] = "UpdatePattern", ["Success"] = true, ["ItemID"] = gear.ID, ["pattern"] = gear.Record(world.Data)["ItemPattern"],
            ["stats"] = Balance.Record(hero)
        });
    }

    /// <summary>
    /// Expects the caller to have checked Fits. The gem leaves hero.Gems before it enters the gear,
    /// so it is never held in both places, and a gem already in the gear goes back to the loose
    /// ones instead of being lost.
    /// </summary>
    static void Set(GameWorld world, Hero hero, Thing gear, Gem gem)
    {
        hero.Gems.Remove(gem.ID);
        hero.Send(new JObject { ["Cmd"] = "removePattern", ["CharPatternID"] = gem.ID });
        if (gear.Gem is { } older)
        {
            hero.Gems[older.ID] = older;
            Show(world, hero, older, null);
        }
        gear.Gem = gem;
        Show(world, hero, gem, gear);
    }

    public static void Buy(GameWorld world, Hero hero, Request request)
    {
        var (offer, problem) = Shops.Check(world, hero, request.Int(0), request.Int(1));
        // A problem reported by the shop wins over the local message, which is left for an offer
        // whose item has no PatternID.
        if (offer is null || problem is not null || world.Data.Item[(int)offer["ID"]!]["PatternID"] is not { } kind)
        {
            Fail(hero, problem ?? "That is no gem.");
            return;
        }
        var gem = new Gem(world.NextNumber(), world.Data.Gem((int)kind)!);
        hero.Gems[gem.ID] = gem;
        // Shops.Pay runs while this message is being built, and what it returns becomes the Cost.
        hero.Send(new JObject { ["Cmd"] = "buyPattern", ["Success"] = true, ["Cost"] = Shops.Pay(world, hero, offer), ["patternItem"] = gem.Loose() });
        // Setting the gem at once is optional: if the third argument names no owned gear, or the
        // gem does not fit, it simply stays loose.
        if (Gear(hero, request.Int(2)) is { } gear && Fits(world, gear, gem)) Set(world, hero, gear, gem);
    }

    static bool Fits(GameWorld world, Thing gear, Gem gem) => (int)world.Data.Item[gear.ID]["EquipSpot"]! == gem["EquipSpot"];

    /// <summary>Gear, gem and, for a gem that waits in the loot bag, its loot number.</summary>
    public static void Apply(GameWorld world, Hero hero, Request request)
    {
        // The gem moves from the loot to the loose gems before gear and fit are checked, so a
        // refusal further down still leaves the hero owning it.
        if (hero.Loot.TryGetValue(request.Int(2, -1), out var found) && found.Gem is { } picked)
        {
            hero.Loot.Remove(request.Int(2));
            hero.Gems[picked.ID] = picked;
            hero.Send(new JObject { ["Cmd"] = "getLoot", ["bSuccess"] = true, ["ItemID"] = 2_000_000 + picked.ID, ["LootID"] = request.Int(2) });
        }
        var gem = hero.Gems.GetValueOrDefault(request.Int(1)) ?? found.Gem;
        if (gem is null || Gear(hero, request.Int(0)) is not { } gear) Fail(hero, "The gem is gone.");
        else if (!Fits(world, gear, gem)) Fail(hero, "It does not fit.");
        else Set(world, hero, gear, gem);
    }

    public static void TakeOut(GameWorld world, Hero hero, Request request)
    {
        if (!hero.Things.TryGetValue(request.Int(0), out var gear) || gear.Gem is not { } gem) return;
        // The gear is emptied before either Show call, because the second one refreshes the
        // balance and sends the gear's record. The first call announces the loose gem, the second
        // the gear without it.
        gear.Gem = null;
        hero.Gems[gem.ID] = gem;
        Show(world, hero, gem, null);
        Show(world, hero, null, gear);
    }

    public static void Upgrade(GameWorld world, Hero hero, Request request)
    {
        var (gem, gear) = Find(hero, request.Int(1));
        // Both checks come before anything is deducted, so a refused upgrade costs nothing.
        if (gem is null || gem["Upgrade"] >= gem["MaxUpgrade"]) { Fail(hero, "It is as bright as it gets."); return; }
        if (hero.Dust < gem["UpgradeDust"] || hero.Gold < gem["UpgradeGold"]) { Fail(hero, "You need more dust, or more gold."); return; }
        hero.Dust -= gem["UpgradeDust"];
        hero.Gold -= gem["UpgradeGold"];
        Raise(gem, gem["Upgrade"] + 1);
        Money(hero);
        Show(world, hero, gem, gear);
        Tasks.Progress(world, hero, TaskKind.UpgradeItem, 0);
    }

    /// <summary>
    /// Moves a gem to the given level, changing stats by the difference in levels. Going from 2 to
    /// 3 with STR 3 and a maximum of 5 gives STR 4 and a NextStats entry of 5; going from 3 to 0
    /// with STR 4 gives 1.
    /// </summary>
    static void Raise(Gem gem, int level)
    {
        var (by, record) = (level - gem["Upgrade"], gem.Record);
        foreach (var stat in stats)
        {
            // Going up, only stats below their maximum change, and one missing from MaxStats
            // counts as maximum 0. Going down, a stat already at its maximum must shrink too,
            // hence the second half.
            var grows = ((int?)record["MaxStats"]?[stat] ?? 0) > gem[stat] || by < 0 && gem[stat] > 0;
            if (!grows) continue;
            record[stat] = Math.Max(0, gem[stat] + by);
            if (record["NextStats"] is JObject next) next[stat] = Math.Min(gem[stat] + 1, (int?)record["MaxStats"]?[stat] ?? 0);
        }
        // Written last, since the difference above is taken from the old level.
        record["Upgrade"] = level;
    }

    public static void Transfer(GameWorld world, Hero hero, Request request)
    {
        var (source, sourceGear) = Find(hero, request.Int(1));
        var (target, targetGear) = Find(hero, request.Int(3));
        // The source needs a level to give, and the target must be below that level yet able to
        // hold it. A source at 3 suits a target at 1 with a maximum of 5, but not one already at
        // 3.
        if (source is null || target is null || source == target || source["Upgrade"] == 0 || target["MaxUpgrade"] < source["Upgrade"]
            || target["Upgrade"] >= source["Upgrade"])
        {
            Fail(hero, "That light will not move over.");
            return;
        }
        // The target goes first: lowering the source sets its Upgrade to 0, and that level is what
        // the target receives.
        Raise(target, source["Upgrade"]);
        Raise(source, 0);
        Show(world, hero, source, sourceGear);
        Show(world, hero, target, targetGear);
    }

    public static void Reroll(GameWorld world, Hero hero, Request request)
    {
        var (gem, _) = Find(hero, request.Int(1));
        if (gem is null || gem["RerollDust"] == 0) { Fail(hero, "That gem has made up its mind."); return; }
        if (hero.Dust < gem["RerollDust"]) { Fail(hero, "You need more dust."); return; }
        // The dust is spent on the roll itself, whether or not ChooseRoll later accepts the
        // result.
        hero.Dust -= gem["RerollDust"];
        Money(hero);

        // The same number of points, handed out anew among the stats the gem has.
        gem.Rolled = (JObject)gem.Record.DeepClone();
        var used = stats.Where(s => gem[s] > 0).ToArray();
        // One point per used stat is held back so that none drops to 0. STR 4 and END 2 make 6
        // points: each starts at 1 and the other 4 fall at random. With no used stats there are 0
        // points, so the loop never picks from an empty array.
        var points = used.Sum(s => gem[s]) - used.Length;
        foreach (var stat in used) gem.Rolled[stat] = 1;
        for (; points > 0; points--)
        {
            var stat = used[Random.Shared.Next(used.Length)];
            gem.Rolled[stat] = (int)gem.Rolled[stat]! + 1;
        }
        // The message gets its own copy, keeping the pending roll a separate object that can
        // become the gem's record.
        hero.Send(new JObject { ["Cmd"] = "rerollPattern", ["CharItemID"] = request.Int(0), ["CharPatternID"] = gem.ID,
            ["pattern"] = gem.Rolled.DeepClone() });
    }

    public static void ChooseRoll(GameWorld world, Hero hero, Request request)
    {
        var (gem, gear) = Find(hero, request.Int(1));
        if (gem?.Rolled is not { } rolled) return;
        // Cleared before the answer is read, so a roll can be answered once; anything but "1"
        // keeps the old record.
        gem.Rolled = null;
        if (request.Text(2) != "1") return;
        gem.Record = rolled;
        Show(world, hero, gem, gear);
    }

    public static void Dust(GameWorld world, Hero hero, Request request)
    {
        var loot = request.Int(1, -1);
        // Find is not used here, so a gem set in gear is not found and cannot be dusted until it
        // is taken out.
        var gem = hero.Gems.GetValueOrDefault(request.Int(0)) ?? (hero.Loot.TryGetValue(loot, out var found) ? found.Gem : null);
        var answer = new JObject { ["Cmd"] = "dust", ["bSuccess"] = gem is not null, ["CharPatternID"] = request.Int(0), ["message"] = gem is null
            ? "The gem is gone." : "" };
        if (gem is not null)
        {
            hero.Dust += gem["Dust"];
            answer["Gained"] = gem["Dust"];
            if (hero.Gems.Remove(gem.ID)) hero.Send(new JObject { ["Cmd"] = "removePattern", ["CharPatternID"] = gem.ID });
            if (hero.Loot.Remove(loot))
                hero.Send(new JObject { ["Cmd"] = "discardDrop", ["bSuccess"] = true, ["ItemID"] = 2_000_000 + gem.ID, ["LootID"] = loot });
        }
        answer["Total"] = hero.Dust;
        hero.Send(answer);
    }

    /// <summary>Shop, offer, gear and gem.</summary>
    public static void AddTrait(GameWorld world, Hero hero, Request request)
    {
        var (gem, gear) = Find(hero, request.Int(3));
        var (offer, problem) = Shops.Check(world, hero, request.Int(0), request.Int(1));
        if (gem is null || offer is null || problem is not null) { Fail(hero, problem ?? "The gem is gone."); return; }
        var trait = world.Data.Item[(int)offer["ID"]!];
        var (cost, traits) = ((int)trait["Cost"]!, (JArray)gem.Record["Traits"]!);
        // A trait must match the gem's EquipSpot, and its ID may appear only once in a gem.
        if ((int)trait["ItemType"]! != 45 || (int)trait["EquipSpot"]! != gem["EquipSpot"] || traits.Any(t => (int)t["ID"]! == (int)trait["ID"]!))
        {
            Fail(hero, "It does not fit.");
            return;
        }
        // Filling the gem exactly is allowed: with 2 of 4 slots used, a cost of 2 passes and 3 is
        // refused. Payment comes only after this last check.
        if (gem["SlotsUsed"] + cost > gem["MaxSlots"]) { Fail(hero, "There is no room left in that gem."); return; }

        Shops.Pay(world, hero, offer);
        traits.Add(new JObject { ["ID"] = trait["ID"], ["Name"] = trait["Name"], ["Cost"] = cost, ["Desc"] = trait["Description"], ["Lvl"] = 1 });
        gem.Record["SlotsUsed"] = gem["SlotsUsed"] + cost;
        Money(hero);
        Show(world, hero, gem, gear);
    }

    public static void RemoveTrait(GameWorld world, Hero hero, Request request)
    {
        var (gem, gear) = Find(hero, request.Int(2));
        if (gem?.Record["Traits"]!.FirstOrDefault(t => (int)t["ID"]! == request.Int(0)) is not { } trait) return;
        // Frees the Cost stored with the trait when it was added, read before the entry is
        // detached from its array. Nothing is paid back.
        gem.Record["SlotsUsed"] = Math.Max(0, gem["SlotsUsed"] - (int)trait["Cost"]!);
        trait.Remove();
        Show(world, hero, gem, gear);
    }
}
