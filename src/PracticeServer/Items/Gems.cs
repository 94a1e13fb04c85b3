namespace Everglow.PracticeServer;

/// <summary>A gem that a player owns, loose or set into an item.</summary>
sealed class Gem(int id, GemPattern pattern)
{
    [Kept] public int ID => id;
    [Kept] public GemPattern Pattern
    {
        get;
        set => (field, Rolled) = (value, null);
    } = pattern;

    /// <summary>The stats of a reroll that the player has neither accepted nor declined yet.</summary>
    [Kept] public GemPattern? Rolled { get; set; }

    /// <summary>Whether it goes into the gem bag when its place is lost. Plain gems do so only with a trait.</summary>
    public bool IsKept => !Pattern.IsDefault || Pattern.Traits.Length > 0;

    public JObject Loose(int loot = -1) => new() { ["CharPatternID"] = id, ["pattern"] = Pattern.Record(), ["LootID"] = loot };
}

/// <summary>Gems: buying, setting, upgrading, rerolling and dusting them, and their traits.</summary>
static class Gems
{
    /// <summary>The gem that an item comes with.</summary>
    public static Gem Make(GameWorld world, Item item) => new(world.NextNumber(), world.Data.Gems[item.PatternID ?? 0]);

    public static void Give(Hero hero, Gem gem)
    {
        hero.Gems[gem.ID] = gem;
        hero.Send(new JObject { ["Cmd"] = "addItems", ["patternItems"] = new JArray(gem.Loose()) });
    }

    public static void Sell(Hero hero, Gem gem, int cost)
    {
        hero.Gems[gem.ID] = gem;
        hero.Send(new JObject { ["Cmd"] = "buyPattern", ["Success"] = true, ["Cost"] = cost, ["patternItem"] = gem.Loose() });
    }

    /// <summary>Finds a gem by the pair of numbers that clients send: the item that it is set into, and its own number.</summary>
    /// <remarks>One of them is -1.</remarks>
    static (Gem? Gem, Thing? In) Find(GameWorld world, Hero hero, int itemID, int gemID) =>
        itemID < 0 ? (hero.Gems.GetValueOrDefault(gemID), null)
        : hero.Things.GetValueOrDefault(itemID) is { } gear ? (Inside(world, gear), gear) : (null, null);

    /// <summary>The gem in an item. The one that it came with gets a number of its own now.</summary>
    static Gem? Inside(GameWorld world, Thing gear) =>
        gear.Gem ??= gear.Pattern(world.Data) is { } pattern ? new(world.NextNumber(), pattern) : null;

    public static void Fail(Hero hero, string reason) =>
        hero.Send(new JObject { ["Cmd"] = "UpdatePattern", ["Success"] = false, ["errorMessage"] = reason });

    static void Money(Hero hero) =>
        hero.Send(new JObject { ["Cmd"] = "gemCurrency", ["bSuccess"] = true, ["Dust"] = hero.Dust, ["Gold"] = hero.Gold });

    /// <summary>Sends a changed gem, and the resulting stats of its owner.</summary>
    static void Show(GameWorld world, Hero hero, Gem gem, Thing? gear)
    {
        if (gear == null) Give(hero, gem);
        else Show(world, hero, gear);
    }

    static void Show(GameWorld world, Hero hero, Thing gear, bool silent = false)
    {
        Balance.Refresh(hero, world.Data);
        hero.Send(new JObject
        {
            ["Cmd"] = "UpdatePattern", ["Success"] = true, ["ItemID"] = gear.ID, ["pattern"] = gear.Pattern(world.Data)?.Record(),
            ["stats"] = Balance.Record(hero), ["silent"] = silent
        });
        if (gear.Equipped) hero.Area?.TellCell(hero.Frame, Balance.Update(hero));
    }

    /// <summary>Removes a loose gem.</summary>
    static void Lose(Hero hero, Gem gem)
    {
        if (hero.Gems.Remove(gem.ID)) hero.Send(new JObject { ["Cmd"] = "removePattern", ["CharPatternID"] = gem.ID });
    }

    public static void Set(GameWorld world, Hero hero, Thing gear, Gem gem)
    {
        Lose(hero, gem);
        if (Inside(world, gear) is { IsKept: true } older) Give(hero, older);
        gear.Gem = gem;
        Show(world, hero, gear);
    }

    /// <summary>Shop, offer and the item that takes the gem.</summary>
    [Request("buyGem")]
    static void Buy(GameWorld world, Hero hero, Request request)
    {
        var (offer, problem) = Shops.Check(world, hero, request.Int(0), request.Int(1));
        if (offer == null || problem != null || world.Data.Items[offer.ID] is not { PatternID: not null } item)
        {
            Fail(hero, problem ?? "That is no gem.");
            return;
        }
        var gem = Make(world, item);
        if (!hero.Things.TryGetValue(request.Int(2), out var gear) || !Fits(world, gear, gem)) Fail(hero, "It does not fit.");
        else
        {
            hero.Send(new JObject { ["Cmd"] = "buyPattern", ["Success"] = true, ["Cost"] = Shops.Pay(world, hero, offer) });
            Set(world, hero, gear, gem);
        }
    }

    static bool Fits(GameWorld world, Thing gear, Gem gem) => world.Data.Items[gear.ID].EquipSpot == gem.Pattern.EquipSpot;

    /// <summary>Item, gem and, for a gem that is still in the loot bag, its loot number.</summary>
    [Request("equipPattern")]
    static void Apply(GameWorld world, Hero hero, Request request)
    {
        var found = Loot.TakeGem(hero, request.Int(2, -1));
        var gem = hero.Gems.GetValueOrDefault(request.Int(1)) ?? found;
        if (gem == null || !hero.Things.TryGetValue(request.Int(0), out var gear)) Fail(hero, "The gem is gone.");
        else if (!Fits(world, gear, gem)) Fail(hero, "It does not fit.");
        else Set(world, hero, gear, gem);
    }

    /// <summary>Puts a plain gem into an item, and the one that was there into the gem bag.</summary>
    [Request("itemdefaultpattern")]
    static void TakeOut(GameWorld world, Hero hero, Request request)
    {
        if (!hero.Things.TryGetValue(request.Int(0), out var gear) || Plain(world, gear) is not { } plain)
            Fail(hero, "There is no place for a gem.");
        else Set(world, hero, gear, plain);
    }

    /// <summary>The plain gem for an item that has lost its own, or never had one.</summary>
    static Gem? Plain(GameWorld world, Thing gear) =>
        world.Data.Gems.Values.FirstOrDefault(gem => gem.IsDefault && gem.EquipSpot == world.Data.Items[gear.ID].EquipSpot) is { } pattern
            ? new(world.NextNumber(), pattern) : null;

    /// <summary>Upgrades, moving them and rerolls are for staff so far.</summary>
    static bool MayImprove(Hero hero)
    {
        if (hero.Access >= Access.Developer) return true;
        Fail(hero, "Not yet.");
        return false;
    }

    [Request("upgradePattern")]
    static void Upgrade(GameWorld world, Hero hero, Request request)
    {
        if (!MayImprove(hero)) return;
        var (gem, gear) = Find(world, hero, request.Int(0), request.Int(1));
        if (gem?.Pattern is not { } pattern || pattern.Upgrade >= pattern.MaxUpgrade) { Fail(hero, "It is as bright as it gets."); return; }
        if (hero.Dust < pattern.UpgradeDust || hero.Gold < pattern.UpgradeGold) { Fail(hero, "You need more dust, or more gold."); return; }
        hero.Dust -= pattern.UpgradeDust;
        hero.Gold -= pattern.UpgradeGold;
        gem.Pattern = Raise(pattern, pattern.Upgrade + 1);
        Money(hero);
        Show(world, hero, gem, gear);
        Tasks.Progress(world, hero, TaskKind.UpgradeItem, 0);
    }

    static GemPattern Raise(GemPattern pattern, int level)
    {
        var (by, stats) = (level - pattern.Upgrade, pattern.Stats.All());
        int[] most = pattern.MaxStats?.All() ?? new int[stats.Length];
        int[]? next = pattern.NextStats?.All();
        for (int stat = 0; stat < stats.Length; stat++)
        {
            if (most[stat] <= stats[stat] && (by >= 0 || stats[stat] == 0)) continue;
            stats[stat] = Math.Max(0, stats[stat] + by);
            if (next != null) next[stat] = Math.Min(stats[stat] + 1, most[stat]);
        }
        return pattern.With(GemStats.Of(stats)) with { Upgrade = level, NextStats = next == null ? null : GemStats.Of(next) };
    }

    /// <summary>Moves the upgrades of one gem to a newer one, and destroys the old one.</summary>
    [Request("transferPatternUpgrade")]
    static void Transfer(GameWorld world, Hero hero, Request request)
    {
        if (!MayImprove(hero)) return;
        var (source, sourceGear) = Find(world, hero, request.Int(0), request.Int(1));
        var (target, targetGear) = Find(world, hero, request.Int(2), request.Int(3));
        if (source == null || target == null || source == target || !Moves(source.Pattern, target.Pattern))
        {
            Fail(hero, "That light will not move over.");
            return;
        }
        // A higher level counts as an upgrade that the target has already.
        int level = source.Pattern.Upgrade + source.Pattern.Level - target.Pattern.Level;
        target.Pattern = Raise(target.Pattern, Math.Min(level, target.Pattern.MaxUpgrade));
        Lose(hero, source);
        if (sourceGear != null)
        {
            sourceGear.Gem = Plain(world, sourceGear);
            Show(world, hero, sourceGear, silent: true);
        }
        Show(world, hero, target, targetGear);
    }

    static bool Moves(GemPattern from, GemPattern to) =>
        !from.IsDefault && from.Upgrade > 0 && to is { IsDefault: false, Upgrade: 0, MaxUpgrade: > 0 }
        && (from.Quality, from.EquipSpot) == (to.Quality, to.EquipSpot) && to.Level >= from.Level && to.Level < from.Level + from.Upgrade;

    /// <summary>
    /// A roll that the player has not decided about is shown again, and costs nothing more: its answer may have been lost.
    /// </summary>
    [Request("rerollPattern")]
    static void Reroll(GameWorld world, Hero hero, Request request)
    {
        if (!MayImprove(hero)) return;
        var (gem, _) = Find(world, hero, request.Int(0), request.Int(1));
        if (gem?.Pattern is not { RerollDust: > 0 } pattern) { Fail(hero, "That gem has made up its mind."); return; }
        if (gem.Rolled == null)
        {
            if (hero.Dust < pattern.RerollDust) { Fail(hero, "You need more dust."); return; }
            hero.Dust -= pattern.RerollDust;
            Money(hero);
            gem.Rolled = Roll(pattern);
        }
        hero.Send(new JObject { ["Cmd"] = "rerollPattern", ["CharItemID"] = request.Int(0), ["CharPatternID"] = request.Int(1),
            ["pattern"] = gem.Rolled.Record() });
    }

    /// <summary>The same number of points, randomly distributed among the stats that the gem has.</summary>
    static GemPattern Roll(GemPattern pattern)
    {
        int[] stats = pattern.Stats.All();
        int[] used = Enumerable.Range(0, stats.Length).Where(stat => stats[stat] > 0).ToArray();
        int points = stats.Sum() - used.Length;
        foreach (int stat in used) stats[stat] = 1;
        for (; points > 0; points--) stats[used[Random.Shared.Next(used.Length)]]++;
        return pattern.With(GemStats.Of(stats));
    }

    [Request("rerollPatternChoice")]
    static void ChooseRoll(GameWorld world, Hero hero, Request request)
    {
        var (gem, gear) = Find(world, hero, request.Int(0), request.Int(1));
        if (gem?.Rolled is not { } rolled) return;
        gem.Rolled = null;
        if (request.Text(2) != "1") return;
        gem.Pattern = rolled;
        Show(world, hero, gem, gear);
    }

    [Request("dustPattern")]
    static void Dust(GameWorld world, Hero hero, Request request)
    {
        int loot = request.Int(1, -1);
        var gem = hero.Gems.GetValueOrDefault(request.Int(0)) ?? (hero.Loot.TryGetValue(loot, out var found) ? found.Gem : null);
        var answer = new JObject { ["Cmd"] = "dust", ["bSuccess"] = gem != null, ["CharPatternID"] = request.Int(0),
            ["message"] = gem == null ? "The gem is gone." : "" };
        if (gem != null)
        {
            hero.Dust += gem.Pattern.Dust;
            answer["Gained"] = gem.Pattern.Dust;
            Lose(hero, gem);
            if (hero.Loot.ContainsKey(loot)) Loot.DiscardGem(hero, gem, loot);
        }
        answer["Total"] = hero.Dust;
        hero.Send(answer);
    }

    /// <summary>Shop, offer, item and gem.</summary>
    [Request("applyTrait")]
    static void AddTrait(GameWorld world, Hero hero, Request request)
    {
        var (gem, gear) = Find(world, hero, request.Int(2), request.Int(3));
        var (offer, problem) = Shops.Check(world, hero, request.Int(0), request.Int(1));
        if (gem?.Pattern is not { } pattern || offer == null || problem != null) { Fail(hero, problem ?? "The gem is gone."); return; }
        var trait = world.Data.Items[offer.ID];
        if (trait.ItemType != ItemType.Trait || trait.EquipSpot != pattern.EquipSpot || pattern.Traits.Any(t => t.ID == trait.ID))
        {
            Fail(hero, "It does not fit.");
            return;
        }
        if (pattern.SlotsUsed + trait.Cost > pattern.MaxSlots) { Fail(hero, "There is no room left in that gem."); return; }

        Shops.Pay(world, hero, offer);
        gem.Pattern = pattern with
        {
            Traits = [.. pattern.Traits, new Trait(trait.ID, trait.Name, trait.Cost, trait.Description, 1)],
            SlotsUsed = pattern.SlotsUsed + trait.Cost
        };
        Show(world, hero, gem, gear);
    }

    /// <summary>Trait, item and gem.</summary>
    [Request("removeTrait")]
    static void RemoveTrait(GameWorld world, Hero hero, Request request)
    {
        var (gem, gear) = Find(world, hero, request.Int(1), request.Int(2));
        if (gem?.Pattern is not { } pattern || pattern.Traits.FirstOrDefault(t => t.ID == request.Int(0)) is not { } trait)
        {
            Fail(hero, "That trait is gone.");
            return;
        }
        gem.Pattern = pattern with
        {
            Traits = [.. pattern.Traits.Where(t => t != trait)], SlotsUsed = Math.Max(0, pattern.SlotsUsed - trait.Cost)
        };
        Show(world, hero, gem, gear);
    }
}
