namespace Everglow.PracticeServer;

/// <summary>Statues of players.</summary>
static class Statues
{
    const int Cooldown = 60_000, StatueItem = 1087;

    [Request("generateStatue")]
    static void Make(GameWorld world, Hero hero, Request request)
    {
        long wait = hero.NextStatue - WorldClock.Now;
        if (wait <= 0) hero.NextStatue = WorldClock.Now + Cooldown;
        hero.Send(new JObject
        {
            ["Cmd"] = "generateStatue", ["Success"] = wait <= 0, ["ItemID"] = StatueItem, ["Message"] = wait <= 0
                ? "Hold still. ... Done. A fair likeness." : "The plaster is still wet.",
            ["CooldownRemainingMs"] = wait <= 0 ? Cooldown : wait
        });
        if (wait > 0) return;
        // Their statues can stand in any map.
        long version = DateTimeOffset.UtcNow.ToUnixTimeMilliseconds();
        var news = new JObject { ["Cmd"] = "statueVersion", ["cid"] = hero.CharID, ["version"] = version };
        foreach (var other in world.Heroes.Values) other.Send(news);
    }

    /// <summary>Writes into the record of an item whose statue it is, if it is one.</summary>
    public static JObject Of(int character, JObject item, string name = "You")
    {
        if ((string?)item["Meta"] is not { } meta || !meta.Contains("cid:0")) return item;
        item["Meta"] = meta.Replace("cid:0", $"cid:{character}");
        item["Name"] = ((string)item["Name"]!).Replace("You", name);
        return item;
    }

    /// <summary>Generation, number of statues, the requested players, then those to leave out if possible.</summary>
    [Request("getRandomStatues")]
    static void Pick(GameWorld world, Hero hero, Request request)
    {
        int count = Math.Clamp(request.Int(1), 0, 32);
        var taken = Enumerable.Range(2 + count, Math.Max(0, request.Count - 2 - count)).Select(i => request.Int(i)).ToHashSet();
        // Whoever meets here sees the same statues; who comes to an empty map finds others.
        var here = hero.Area?.Statues ?? [];
        if (hero.Area?.Heroes.Any(h => h != hero && h.Line != null) != true) here.Clear();
        here.AddRange(world.Heroes.Values.Where(h => !world.Clones.Has(h) && !here.Contains(h)).OrderBy(_ => Random.Shared.Next()));
        var known = here.OrderBy(h => taken.Contains(h.CharID)).ToList();
        var picked = Enumerable.Range(0, count).Select(i => request.Text(2 + i) switch
        {
            "me" => hero,
            "0" => known[i % known.Count],
            var id => world.Accounts.Character(int.TryParse(id, out int character) ? character : 0) ?? known[i % known.Count]
        }).ToList();
        hero.Send(new JObject { ["Cmd"] = "getRandomStatues", ["Gen"] = request.Int(0), ["Cids"] = new JArray(picked.Select(h => h.CharID)),
            ["Names"] = new JArray(picked.Select(h => h.Name)) });
    }
}
