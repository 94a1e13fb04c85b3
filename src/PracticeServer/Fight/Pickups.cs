namespace Everglow.PracticeServer;

/// <param name="Heal">The part of the health that it restores.</param>
sealed record Pickup(float Heal, string Aura);

/// <summary>Pickups that skills leave on the ground; players collect them by walking over them.</summary>
static class Pickups
{
    public static int Drop(GameWorld world, Hero hero, Pickup gift)
    {
        var (id, area) = (world.NextNumber(), hero.Area!);
        area.Pickups[id] = gift;
        world.Clock.After(10_500, () => area.Pickups.Remove(id));
        return id;
    }

    [Request("pickupCollect")]
    static void Collect(GameWorld world, Hero hero, Request request)
    {
        if (hero.Area is not { } area || !area.Pickups.Remove(request.Int(0), out var gift)) return;
        hero.HP = Math.Min(hero.Stats.MaxHP, hero.HP + (int)(hero.Stats.MaxHP * gift.Heal));
        area.TellCell(hero.Frame, new JObject { ["Cmd"] = "pickupCollect", ["PickupId"] = request.Int(0),
            ["Auras"] = new JArray(gift.Aura), ["Collector"] = hero.Target });
        area.TellCell(hero.Frame, Balance.Health(hero));
    }
}
