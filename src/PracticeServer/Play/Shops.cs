/*
 * Shows shops to a hero and carries out buying and selling. Check finds an offer and names the
 * first reason against it, Pay takes the price, and Buy joins the two and hands over the goods.
 * Pay tests nothing itself, so Check must come before it. Offers are the live objects in
 * world.Data, so stock that Pay counts down is gone for every hero in that world.
 */
using Newtonsoft.Json.Linq;

namespace Everglow.PracticeServer.Play;

/// <summary>Buying, selling, making at the bench, and the mirror.</summary>
static class Shops
{
    // How much is left of offers that run out, by offer.
    static int Left(GameWorld world, JToken offer) => (int)offer["QuantityRemain"]!;

    public static void Open(GameWorld world, Hero hero, Request request)
    {
        if (!world.Data.Shop.TryGetValue(request.Int(0), out var shop))
        {
            Talking.Notice(hero, "That shop is closed. It was never open.", "warning");
            return;
        }
        var record = new JObject();
        // Only the named fields are copied, so the shop's own unlocks table is not sent. The
        // client gets the numbers of the locked offers instead, worked out for this hero at the
        // time of opening.
        foreach (var name in new[] { "shopID", "Name", "staffOnly", "upgradeOnly", "houseShop", "mergeShop", "Location" }) record[name] = shop[name];
        record["items"] = new JArray(shop["items"]!.Select(o => Offer(world.Data, (JObject)o)));
        record["lockedItems"] = new JArray(shop["lockedItems"]!.Where(id => IsLocked(hero, shop, (int)id)));
        hero.Send(new JObject
        {
            ["Cmd"] = "loadShop", ["shop"] = record,
            ["gemPreviews"] = new JObject(((JObject)shop["gemPreviews"]!).Properties().Select(g => new JProperty(g.Name, world.Data.Gem((int)g.Value))))
        });
        if ((bool)shop["mergeShop"]!) Tasks.Progress(world, hero, TaskKind.OpenApop, 207);
    }

    /// <summary>
    /// The item's record is the base and the offer is merged over it, so where both have a Cost the
    /// shop's price is shown, the same one that Check and Pay use.
    /// </summary>
    static JObject Offer(WorldData data, JObject offer)
    {
        var record = data.ItemRecord((int)offer["ID"]!);
        record.Merge(offer);
        return record;
    }

    /// <summary>
    /// An offer without an entry under unlocks is open to all. One with an entry stays locked until
    /// its quest is in the hero's Complete set.
    /// </summary>
    static bool IsLocked(Hero hero, JObject shop, int offer) => shop["unlocks"]![offer.ToString()] is { } wants
        && !hero.Quests.Complete.Contains((int)wants["QuestID"]!);

    public static void OpenMirror(GameWorld world, Hero hero, Request request)
    {
        // The hairs are cloned before WithArchives gets them, so it works on copies and not on the
        // shared shop data.
        if (!world.Data.HairShop.TryGetValue(request.Int(0), out var mirror)) return;
        hero.Send(new JObject
        {
            ["Cmd"] = "loadHairShop", ["HairShopID"] = request.Int(0),
            ["hair"] = new JArray(mirror["hair"]!.Select(h => world.Data.WithArchives((JObject)h.DeepClone())))
        });
    }

    /// <summary>Finds an offer by shop and offer number; says why it cannot be had, if so.</summary>
    public static (JObject? Offer, string? Problem) Check(GameWorld world, Hero hero, int shopID, int offerID)
    {
        // The offer is null only if the shop or the offer does not exist. In other cases it comes
        // back along with the problem, so callers must look at both.
        if (!world.Data.Shop.TryGetValue(shopID, out var shop)
            || shop["items"]!.FirstOrDefault(o => (int)o["ShopItemID"]! == offerID) is not JObject offer)
            return (null, "That is not for sale.");
        var item = world.Data.Item[(int)offer["ID"]!];
        var purse = (bool?)item["Coins"] == true ? hero.Coins : hero.Gold;
        // The first reason that fits wins. Stock of exactly 0 is sold out, while a negative number
        // never runs out, since Pay lowers only what is above 0.
        var problem = IsLocked(hero, shop, offerID) ? (string?)offer["RequireText"] ?? "Not yet."
            : Left(world, offer) == 0 ? "Sold out."
            : (int)offer["Cost"]! > purse ? "You cannot afford that."
            : Tokens(offer).Any(t => Things.Count(hero, t.ID) < t.Quantity) ? "You do not have everything it takes."
            : null;
        return (offer, problem);
    }

    /// <summary>
    /// An offer may ask for items in two ways, a turnins list and a single TokID, and both are due
    /// if both are there.
    /// </summary>
    static IEnumerable<(int ID, int Quantity)> Tokens(JObject offer)
    {
        foreach (var part in offer["turnins"] ?? new JArray()) yield return ((int)part["ItemID"]!, (int)part["quantity"]!);
        if (offer["TokID"] is { } token) yield return ((int)token, (int)offer["TokQty"]!);
    }

    /// <summary>Takes the price of an offer; returns what was paid in money.</summary>
    public static int Pay(GameWorld world, Hero hero, JObject offer)
    {
        var cost = (int)offer["Cost"]!;
        if ((bool?)world.Data.Item[(int)offer["ID"]!]["Coins"] == true) hero.Coins -= cost;
        else hero.Gold -= cost;
        // A stock of 1 becomes 0 here, and the next Check says "Sold out."
        if (Left(world, offer) > 0) offer["QuantityRemain"] = Left(world, offer) - 1;
        if (Tokens(offer).ToArray() is { Length: > 0 } tokens) Things.Lose(hero, tokens);
        return cost;
    }

    public static void Buy(GameWorld world, Hero hero, Request request)
    {
        var (offer, problem) = Check(world, hero, request.Int(1), request.Int(2));
        var answer = new JObject { ["Cmd"] = "buyItem", ["Success"] = problem is null, ["Message"] = problem ?? "", ["Show"] = true };
        if (offer is null || problem is not null) { hero.Send(answer); return; }

        var id = (int)offer["ID"]!;
        var item = world.Data.Item[id];
        // This stands before Pay, so a refusal costs nothing. A banked item blocks the purchase
        // for every kind; a full stack blocks it for all but house items. With StackSize 1, owning
        // one is enough to be refused.
        if (hero.Things.TryGetValue(id, out var owned)
            && (owned.Banked || owned.Quantity >= (int)item["StackSize"]! && Things.Kind(world.Data, id) != "houseItems"))
        {
            (answer["Success"], answer["InBank"], answer["Message"]) = (false, owned.Banked, "You have one already.");
            hero.Send(answer);
            return;
        }

        answer["Cost"] = Pay(world, hero, offer);
        // Type 43 becomes a new Gem with a number of its own in hero.Gems and not in hero.Things,
        // so owning one does not block the next. The client is answered with buyPattern in place
        // of buyItem.
        if ((int)item["ItemType"]! == 43)
        {
            var gem = new Gem(world.NextNumber(), world.Data.Gem((int)item["PatternID"]!)!);
            hero.Gems[gem.ID] = gem;
            hero.Send(new JObject { ["Cmd"] = "buyPattern", ["Success"] = true, ["Cost"] = answer["Cost"], ["patternItem"] = gem.Loose() });
        }
        else
        {
            var record = Things.Own(world, hero, id, 1).Record(world.Data);
            // The client is told the amount bought, not the size of the stack it went into.
            record["Quantity"] = 1;
            answer[Things.Kind(world.Data, id) switch { "classItems" => "classItem", "houseItems" => "houseItem", _ => "item" }] = record;
            hero.Send(answer);
        }
        foreach (var more in item["gives"] ?? new JArray())
            if (!hero.Things.ContainsKey((int)more)) Things.Give(world, hero, (int)more, 1);
        // Only a turnins list makes this crafting; a price in TokID alone does not.
        if (offer["turnins"] is not null) Tasks.Progress(world, hero, TaskKind.CraftItem, id);
        Tasks.CountOwned(world, hero);
    }

    public static void Sell(GameWorld world, Hero hero, Request request)
    {
        var (id, quantity) = (request.Int(0), request.Int(1, 1));
        var answer = new JObject { ["Cmd"] = "sellItem", ["Success"] = false, ["Message"] = "That cannot be sold." };
        // The count is tested before hero.Things[id] is read, because that lookup throws for a
        // thing the hero does not have. The "is var" parts always match and only give names to
        // values.
        if (quantity > 0 && Things.Count(hero, id) >= quantity && !hero.Things[id].Equipped && world.Data.Item[id] is var item
            && (bool?)item["Coins"] != true && !world.Data.Class.ContainsKey(id) && (string?)item["Meta"] is var meta && meta?.Contains("NoSell") != true)
        {
            // The division comes first and rounds down for each piece: three items of Cost 10
            // bring 2 each, 6 in all, not 7. A Cost below 4 brings nothing.
            var price = (int)item["Cost"]! / 4 * quantity;
            hero.Gold += price;
            // CharItemID is read before Things.Lose takes the items away.
            answer = new JObject { ["Cmd"] = "sellItem", ["Success"] = true, ["Amount"] = price, ["CharItemID"] = hero.Things[id].CharItemID };
            Things.Lose(hero, (id, quantity));
        }
        hero.Send(answer);
    }
}
