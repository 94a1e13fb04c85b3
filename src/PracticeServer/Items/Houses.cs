using Newtonsoft.Json;

namespace Everglow.PracticeServer;

/// <summary>Players' houses and their furniture.</summary>
static class Houses
{
    const int MostInACell = 100;

    public static bool Has(Hero hero) => hero.HouseItem > 0;

    public static bool Owns(Hero hero, Map house, WorldData data) =>
        hero.Things.Keys.Any(id => data.Items[id] is { EquipSpot: EquipSpot.House } item && item.PrefabName == house.name);

    /// <summary>The map of a house.</summary>
    static Map MapOf(int house, WorldData data) => data.Maps[data.Items[house].PrefabName!];

    public static JObject Record(Hero owner, Map map, WorldData data) => new()
    {
        ["sHouseInfo"] = new JObject((owner.Furniture.GetValueOrDefault(map.name) ?? [])
            .Select(room => new JProperty(room.Key, room.Value.DeepClone()))).ToString(Formatting.None),
        ["unm"] = owner.Name,
        ["items"] = new JArray(owner.Things.Values.Where(t => Things.Kind(data, t.ID) == "houseItems").Select(t => t.Record(data)))
    };

    /// <summary>Removes the furniture of this kind that the player does not own any more.</summary>
    public static void Clear(Hero hero, int id)
    {
        foreach (var rooms in hero.Furniture.Values)
            foreach (var piece in rooms.Values.SelectMany(room => room).Where(it => (int)it["ItemID"]! == id)
                .Skip(Things.Count(hero, id)).ToList())
                piece.Remove();
    }

    /// <summary>Visits the house of the named player; without a name the player's own.</summary>
    [Request("house")]
    static void Visit(GameWorld world, Hero hero, Request request)
    {
        string name = string.Join(' ', request.Words).Trim();
        var owner = name == "" ? hero : world.Find(name);
        if (owner == null || !Has(owner))
        {
            if (owner == hero) Talking.Warn(hero, "You need a house for that. Corbin sells houses.");
            else Talking.Warn(hero, owner == null ? $"{name} is not about." : $"{name} has no house to visit.");
            return;
        }
        Enter(world, hero, owner);
    }

    /// <summary>Whichever door a player takes, it leads to the house that he lives in.</summary>
    public static void Enter(GameWorld world, Hero hero, Hero owner) =>
        world.Enter(hero, MapOf(owner.HouseItem, world.Data), "Enter", "Spawn", host: owner);

    /// <summary>House, cell and its furniture; the cell "*" clears the whole house.</summary>
    [Request("housesave")]
    static void Save(GameWorld world, Hero hero, Request request)
    {
        var house = hero.Area?.Owner == hero ? hero.Area.Map : null;
        string? reason = house == null || world.Data.Items.GetValueOrDefault(request.Int(0))?.PrefabName != house.name
            ? "This is not your house." : Store(world, hero, house, request.Text(1), request.Text(2));
        hero.Send(new JObject { ["Cmd"] = "houseSave", ["success"] = reason == null, ["reason"] = reason ?? "" });
        if (reason == null)
            hero.Area!.Tell(new JObject { ["Cmd"] = "houseSave", ["success"] = true, ["houseData"] = Record(hero, house!, world.Data) },
                except: hero);
    }

    static string? Store(GameWorld world, Hero hero, Map house, string cell, string layout)
    {
        if (cell == "*")
        {
            hero.Furniture.Remove(house.name);
            return null;
        }
        if (!house.cells.ContainsKey(cell)) return "There is no such room.";
        JArray things;
        try { things = JArray.Parse(layout); }
        catch (JsonException) { return "That plan cannot be read."; }
        if (things.Count > MostInACell) return $"A room holds {MostInACell} things.";
        if (things.Any(t => t is not JObject || t["ItemID"]?.Type != JTokenType.Integer)) return "That plan cannot be read.";

        if (!hero.Furniture.TryGetValue(house.name, out var rooms)) rooms = [];
        var others = rooms.Where(room => room.Key != cell).SelectMany(room => room.Value);
        if (others.Concat(things).GroupBy(t => (int)t["ItemID"]!).Any(g => Things.Count(hero, g.Key) < g.Count()))
            return "You do not own all of that.";
        hero.Furniture[house.name] = rooms;
        rooms[cell] = things;
        foreach (int id in things.Select(t => (int)t["ItemID"]!).Distinct()) Achievements.Earn(world, hero, feat => feat.placed, id);
        return null;
    }
}
