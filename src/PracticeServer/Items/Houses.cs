using Newtonsoft.Json;

namespace Everglow.PracticeServer;

/// <summary>Players' houses and their furniture.</summary>
static class Houses
{
    const int MostInACell = 100, Cottage = 1081;

    public static bool Has(Hero hero) => hero.Things.ContainsKey(Cottage);

    public static JObject Record(Hero owner, WorldData data) => new()
    {
        ["sHouseInfo"] = new JObject(owner.House.Select(f => new JProperty(f.Key, f.Value.DeepClone()))).ToString(Formatting.None),
        ["unm"] = owner.Name,
        ["items"] = new JArray(owner.Things.Values.Where(t => Things.Kind(data, t.ID) == "houseItems").Select(t => t.Record(data)))
    };

    /// <summary>Visits the house of the named player; without a name the player's own.</summary>
    [Request("house")]
    static void Visit(GameWorld world, Hero hero, Request request)
    {
        var name = string.Join(' ', request.Words).Trim();
        var owner = name == "" ? hero : world.Find(name);
        if (owner is null || !Has(owner))
        {
            Talking.Warn(hero, owner == hero ? "You need a house for that. Corbin sells houses." : $"{name} has no house to visit.");
            return;
        }
        world.Enter(hero, world.Data.Maps["cottage"], "Enter", "Spawn", host: owner);
    }

    /// <summary>House, cell and its furniture; the cell "*" clears the whole house.</summary>
    [Request("housesave")]
    static void Save(GameWorld world, Hero hero, Request request)
    {
        var reason = hero.Area?.Owner != hero ? "This is not your house." : Store(world, hero, request.Text(1), request.Text(2));
        hero.Send(new JObject { ["Cmd"] = "houseSave", ["success"] = reason is null, ["reason"] = reason ?? "" });
    }

    static string? Store(GameWorld world, Hero hero, string cell, string layout)
    {
        if (cell == "*") { hero.House.Clear(); return null; }
        if (!hero.Area!.Map.cells.ContainsKey(cell)) return "There is no such room.";
        JArray things;
        try { things = JArray.Parse(layout); }
        catch (JsonException) { return "That plan cannot be read."; }
        if (things.Count > MostInACell) return $"A room holds {MostInACell} things.";
        if (things.Any(t => t is not JObject || t["ItemID"]?.Type != JTokenType.Integer)) return "That plan cannot be read.";

        var before = hero.House.GetValueOrDefault(cell);
        hero.House[cell] = things;
        if (hero.House.Values.SelectMany(f => f).GroupBy(t => (int)t["ItemID"]!).Any(g => Things.Count(hero, g.Key) < g.Count()))
        {
            if (before is null) hero.House.Remove(cell);
            else hero.House[cell] = before;
            return "You do not own all of that.";
        }
        foreach (var id in things.Select(t => (int)t["ItemID"]!).Distinct()) Achievements.Earn(world, hero, feat => feat.placed, id);
        return null;
    }
}
