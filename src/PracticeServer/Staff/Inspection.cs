namespace Everglow.PracticeServer;

/// <summary>Tools for staff: maps, caches, records, hit areas and threat.</summary>
[Needs(Access.Staff)]
static class Inspection
{
    [Request("reloadmap")]
    static void ReloadMap(GameWorld world, Hero hero, Request request)
    {
        // Who has left the map meanwhile does not mean the next one.
        if (hero.Area is not { } area || request.Text(0) != area.Map.name) return;
        Reload(world, hero, area);
        ReloadForOthers(world, hero, area);
    }

    /// <summary>Shows the others what somebody has changed in a map.</summary>
    static void ReloadForOthers(GameWorld world, Hero hero, Area area)
    {
        foreach (var other in area.Heroes.Where(h => h != hero && !h.AwaitsMap).ToList()) ReloadAfterFight(world, other, area);
    }

    /// <summary>Nobody loses a fight because staff change the map.</summary>
    static void ReloadAfterFight(GameWorld world, Hero hero, Area area)
    {
        hero.AwaitsMap = hero.Area == area && hero.Condition == Condition.Combat;
        if (hero.AwaitsMap) world.Clock.After(1000, () => ReloadAfterFight(world, hero, area));
        else if (hero.Area == area) Reload(world, hero, area);
    }

    static void Reload(GameWorld world, Hero hero, Area area)
    {
        if (hero.Line == null) return;
        (hero.Settled, hero.IsPlaced) = (false, true);
        hero.Send(new JObject { ["Cmd"] = "reloadmap", ["mapname"] = area.Map.name, ["data"] = Records.AreaJoin(hero, area, world.Data) });
    }

    [Request("clearapop")]
    static void ClearDialogs(GameWorld world, Hero hero, Request request) => Reloaded(hero, "apop");

    [Request("clearitem")]
    static void ClearItems(GameWorld world, Hero hero, Request request) => Reloaded(hero, "item");

    static void Reloaded(Hero hero, string what) =>
        hero.Send(new JObject { ["Cmd"] = "cacheReloaded", ["rType"] = what });

    [Request("getMonBranch")]
    static void Branch(GameWorld world, Hero hero, Request request)
    {
        if (hero.Area?.Creatures.GetValueOrDefault(request.Int(0)) is { } creature)
            hero.Send(new JObject { ["Cmd"] = "getMonBranch", ["template"] = creature.Record(world.Data) });
    }

    [Request("hitboxes")]
    static void HitAreas(GameWorld world, Hero hero, Request request)
    {
        if (hero.Area is not { } area) return;
        static JObject Entry(string target, float x, float y) =>
            new() { ["ts"] = target, ["x"] = x, ["y"] = y, ["halfW"] = 0.8f, ["halfH"] = 0.4f };
        hero.Send(new JObject
        {
            ["Cmd"] = "hitboxes",
            ["entries"] = new JArray(area.In(hero.Frame).Select(h => Entry(h.Target, h.X, h.Y)).Concat(area.Creatures.Values
                .Where(c => c.Frame == hero.Frame && c.Condition != Condition.Dead).Select(c => Entry(c.Target, c.X, c.Y))))
        });
        Threat(world, hero, true);
    }

    [Request("hate")]
    static void Hate(GameWorld world, Hero hero, Request request) => Threat(world, hero, request.Text(0) == "1");

    static void Threat(GameWorld world, Hero hero, bool on) => hero.Send(new JObject
    {
        ["Cmd"] = "hateTable", ["on"] = on, ["mons"] = new JArray((hero.Area?.Creatures.Values.AsEnumerable() ?? [])
            .Where(c => on && c.Frame == hero.Frame && c.Hate.Count > 0).Select(c => new JObject
            {
                ["ts"] = c.Target, ["tgt"] = c.Prey?.Uid ?? 0, ["rows"] = new JArray(c.Hate.Select(h =>
                    new JObject { ["i"] = h.Key, ["n"] = world.Find(h.Key)?.Name ?? "", ["t"] = h.Value, ["f"] = false }))
            }))
    });
}
