namespace Everglow.PracticeServer;

/// <summary>Shops: buying, selling, crafting at the bench, and changing hair at the mirror.</summary>
static class Shops
{
    // Opening the bench counts as opening its keeper's dialog, for daily tasks.
    const int BenchDialog = 207;

    [Request("loadShop")]
    static void Open(GameWorld world, Hero hero, Request request)
    {
        if (!world.Data.Shops.TryGetValue(request.Int(0), out var shop))
        {
            Talking.Warn(hero, "That shop is closed. It was never open.");
            hero.Send(new JObject { ["Cmd"] = "loadShop" });
            return;
        }
        // A press on a statue asks for that of its character.
        var model = world.Accounts.Character(request.Int(1)) ?? hero;
        JObject Show(Offer offer) => Statues.Of(model.CharID, Record(world.Data, offer), model == hero ? "You" : model.Name);
        hero.Send(new JObject
        {
            ["Cmd"] = "loadShop",
            ["shop"] = new JObject
            {
                ["shopID"] = shop.shopID, ["Name"] = shop.Name, ["staffOnly"] = shop.staffOnly, ["upgradeOnly"] = shop.upgradeOnly,
                ["houseShop"] = shop.houseShop, ["mergeShop"] = shop.mergeShop, ["Location"] = shop.Location,
                ["items"] = new JArray(shop.items.Select(Show)),
                ["lockedItems"] = new JArray(shop.lockedItems.Where(id => IsLocked(hero, shop, id)))
            },
            ["gemPreviews"] = new JObject(shop.gemPreviews.Select(g => new JProperty(g.Key.ToString(), world.Data.Gems[g.Value].Record())))
        });
        if (shop.mergeShop) Tasks.Progress(world, hero, TaskKind.OpenApop, BenchDialog);
    }

    static JObject Record(WorldData data, Offer offer)
    {
        var record = data.ItemRecord(offer.ID);
        record.Merge(offer.Json);
        record["QuantityRemain"] = offer.QuantityRemain;
        record.Remove(nameof(offer.HasFilm));           // only the server's business
        return record;
    }

    static bool IsLocked(Hero hero, Shop shop, int offer) => shop.unlocks.TryGetValue(offer, out var wants)
        && !hero.Quests.Complete.Contains(wants.QuestID ?? 0);

    [Request("loadHairShop")]
    static void OpenMirror(GameWorld world, Hero hero, Request request)
    {
        if (!world.Data.HairShops.TryGetValue(request.Int(0), out var hair)) { Talking.Warn(hero, "There is no such mirror."); return; }
        hero.Send(new JObject { ["Cmd"] = "loadHairShop", ["HairShopID"] = request.Int(0),
            ["hair"] = new JArray(hair.Select(h => world.Data.WithArchives(h.Copy()))) });
    }

    /// <summary>Finds an offer by the numbers of shop and offer; if the player cannot buy it, also returns the reason.</summary>
    public static (Offer? Offer, string? Problem) Check(GameWorld world, Hero hero, int shopID, int offerID)
    {
        if (!world.Data.Shops.TryGetValue(shopID, out var shop) || shop.items.FirstOrDefault(o => o.ShopItemID == offerID) is not { } offer)
            return (null, "That is not for sale.");
        int purse = world.Data.Items[offer.ID].Coins == true ? hero.Coins : hero.Gold;
        string? problem = IsLocked(hero, shop, offerID) ? offer.RequireText ?? "Not yet."
            : offer.QuantityRemain == 0 ? "Sold out."
            : Price(world, offer) > purse ? "You cannot afford that."
            : offer.Tokens.Any(t => Things.Spare(hero, t.ID) < t.Quantity) ? "You do not have everything it takes."
            : null;
        return (offer, problem);
    }

    /// <summary>Takes the price of an offer from the player; returns the amount of money.</summary>
    public static int Pay(GameWorld world, Hero hero, Offer offer)
    {
        int price = Price(world, offer);
        if (world.Data.Items[offer.ID].Coins == true) hero.Coins -= price;
        else hero.Gold -= price;
        if (offer.QuantityRemain > 0) offer.QuantityRemain--;
        if (offer.Tokens is { Length: > 0 } tokens) Things.Lose(hero, tokens);
        return price;
    }

    /// <summary>The price in money. What a trait costs are slots of a gem.</summary>
    static int Price(GameWorld world, Offer offer) => world.Data.Items[offer.ID].ItemType == ItemType.Trait ? 0 : offer.Cost;

    [Request("buyItem")]
    static void Buy(GameWorld world, Hero hero, Request request)
    {
        var (offer, problem) = Check(world, hero, request.Int(1), request.Int(2));
        var answer = new JObject
        {
            ["Cmd"] = "buyItem",
            ["Success"] = problem == null,
            ["Message"] = problem ?? "",
            ["Show"] = offer is not { HasFilm: true },
        };
        if (offer == null || problem != null) { hero.Send(answer); return; }

        var (id, item, kind) = (offer.ID, world.Data.Items[offer.ID], Things.Kind(world.Data, offer.ID));
        if (hero.Things.TryGetValue(id, out var owned) && (owned.Banked || owned.Quantity >= item.StackSize))
        {
            (answer["Success"], answer["InBank"], answer["Message"]) = (false, owned.Banked, "You have one already.");
            hero.Send(answer);
            return;
        }

        int cost = Pay(world, hero, offer);
        if (item.ItemType == ItemType.Pattern) Gems.Sell(hero, Gems.Make(world, item), cost);
        else
        {
            var thing = Things.Own(world, hero, id, 1);
            if (item.Coins == true && cost > 0) thing.Bought = DateTime.UtcNow;
            var record = thing.Record(world.Data);
            record["Quantity"] = 1;
            answer["Cost"] = cost;
            answer[kind switch { "classItems" => "classItem", "houseItems" => "houseItem", _ => "item" }] = record;
            hero.Send(answer);
            Spellstones.TakeInHand(hero, thing, 1, world.Data);
        }
        Things.GiveRest(world, hero, item);
        if (offer.turnins != null) Tasks.Progress(world, hero, TaskKind.CraftItem, id);
    }

    /// <summary>What shops pay for an item. Glintmarks come back only to those who paid them, on the first day nearly all.</summary>
    static int? Value(Item item, Thing thing) => item.Coins != true ? item.Cost / 4
        : thing.Bought is not { } day ? null
        : DateTime.UtcNow - day <= TimeSpan.FromDays(1) ? item.Cost * 9 / 10 : item.Cost / 4;

    [Request("sellItem")]
    static void Sell(GameWorld world, Hero hero, Request request)
    {
        var (id, quantity) = (request.Int(0), request.Int(1, 1));
        var answer = new JObject { ["Cmd"] = "sellItem", ["Success"] = false,
            ["Message"] = hero.Things.GetValueOrDefault(id)?.Equipped != true ? "That cannot be sold."
                : world.Data.Items[id].EquipSpot == EquipSpot.Weapon ? "Equip another weapon first." : "Take it off first." };
        if (quantity > 0 && Things.Spare(hero, id) >= quantity && world.Data.Items[id] is var item
            && Value(item, hero.Things[id]) is { } value
            && !world.Data.Classes.ContainsKey(id) && item.Meta?.Contains("NoSell") != true)
        {
            var (price, inCoins) = (value * quantity, item.Coins == true);
            if (inCoins) hero.Coins += price;
            else hero.Gold += price;
            answer = new JObject { ["Cmd"] = "sellItem", ["Success"] = true, ["Amount"] = price, ["Coins"] = inCoins,
                ["CharItemID"] = hero.Things[id].CharItemID };
            Things.Lose(hero, (id, quantity));
        }
        hero.Send(answer);
    }
}
