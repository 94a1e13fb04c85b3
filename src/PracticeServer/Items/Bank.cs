/*
 * Lets players store items and fetch them back. A stored item stays in hero.Things and only its
 * Banked flag changes, so other code that goes through Things still meets it. Each successful move
 * is answered with a command that names the item.
 */
namespace Everglow.PracticeServer;

/// <summary>The players' bank.</summary>
static class Bank
{
    [Request("loadBank")]
    static void Open(GameWorld world, Hero hero, Request request) =>
        hero.Send(new JObject { ["Cmd"] = "LoadBank",
            ["items"] = new JArray(hero.Things.Values.Where(t => t.Banked).Select(t => t.Record(world.Data))) });

    [Request("bankToInv")]
    static void Take(GameWorld world, Hero hero, Request request)
    {
        // Who asks for what is in the bag already has missed the first answer.
        if (hero.Things.TryGetValue(request.Int(0), out var thing)) Fetch(hero, thing);
        else Talking.Warn(hero, "Corbin has never seen it.");
    }

    /// <summary>Moves a stored item into the bag.</summary>
    public static void Fetch(Hero hero, Thing thing)
    {
        thing.Banked = false;
        hero.Send(new JObject { ["Cmd"] = "BankToInv", ["bankID"] = thing.ID });
    }

    [Request("bankFromInv")]
    static void Put(GameWorld world, Hero hero, Request request)
    {
        int id = request.Int(0);
        // An item that is stored already skips the checks and is just confirmed again. An unknown
        // number gives null, goes on to CanPut and is refused there.
        if (hero.Things.GetValueOrDefault(id) is not { Banked: true })
        {
            if (!CanPut(world, hero, id)) return;
            // With 20 slots, the 20th item still goes in while 19 are stored, and the next one is
            // refused.
            if (hero.Things.Values.Count(t => t.Banked) >= world.Data.Start.BankSlots)
            {
                Talking.Warn(hero, "Corbin's shelf is full.");
                return;
            }
            hero.Things[id].Banked = true;
        }
        hero.Send(new JObject { ["Cmd"] = "InvToBank", ["invID"] = id });
    }

    [Request("bankSwapInv")]
    static void Swap(GameWorld world, Hero hero, Request request)
    {
        if (!CanPut(world, hero, request.Int(0))) return;
        // The slots are not counted here, since one item leaves as another comes in.
        if (!hero.Things.TryGetValue(request.Int(1), out var banked) || !banked.Banked)
        {
            Talking.Warn(hero, "That is not on Corbin's shelf.");
            return;
        }
        (hero.Things[request.Int(0)].Banked, banked.Banked) = (true, false);
        hero.Send(new JObject { ["Cmd"] = "BankSwap", ["invID"] = request.Int(0), ["bankID"] = request.Int(1) });
    }

    /// <summary>Whether an item of the bag can lie in the bank; the player is told if not.</summary>
    static bool CanPut(GameWorld world, Hero hero, int id)
    {
        // The lookup comes first, so that Things.Kind is asked only about a thing that the hero
        // owns.
        bool can = hero.Things.TryGetValue(id, out var thing) && thing is { Banked: false, Equipped: false }
            && Things.Kind(world.Data, id) == "items";
        if (!can) Talking.Warn(hero, "Corbin cannot keep that for you.");
        return can;
    }
}
