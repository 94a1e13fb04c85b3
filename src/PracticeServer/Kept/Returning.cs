namespace Everglow.PracticeServer;

/// <summary>Makes heroes from what was stored, and fits them to the world as it is now.</summary>
static class Returning
{
    public static Hero Read(GameWorld world, StoredAccount stored)
    {
        var (data, hero) = (world.Data, new Hero(stored.Uid, stored.Name));
        void LeftOut(string what) => world.Log.Warn($"{hero.Name}: {what}");
        KeptRecords.Read(stored.Hero.ToString(), hero, LeftOut);

        // What his bag and his plans refer to may have gone from the world's files.
        Keep(hero.Things, thing => data.Items.ContainsKey(thing.Key), "item", LeftOut);
        Keep(hero.Loot, found => found.Value is { Gem: not null } || data.Items.ContainsKey(found.Value.Thing?.ID ?? 0), "loot", LeftOut);
        Keep(hero.Furniture, house => data.Maps.ContainsKey(house.Key), "house", LeftOut);
        foreach (var (house, rooms) in hero.Furniture) Keep(rooms, room => data.Maps[house].cells.ContainsKey(room.Key), "room", LeftOut);
        foreach (var room in hero.Furniture.Values.SelectMany(rooms => rooms.Values))
            foreach (var piece in room.Where(piece => !hero.Things.ContainsKey((int?)piece["ItemID"] ?? 0)).ToList()) piece.Remove();
        KeepQuests(hero.Quests, data, LeftOut);

        foreach (int job in data.Start.classItems)
            if (!hero.Things.ContainsKey(job)) Things.Own(world, hero, job, 0);
        if (!hero.Things.ContainsKey(hero.HouseItem)) hero.HouseItem = -1;
        int hair = (int?)hero.Look["HairID"] ?? 0;
        Accounts.Wear(hero, data.Hair.FirstOrDefault(it => it.HairID == hair) ?? data.Hair.First(it => it.sGen == hero.Gender));
        hero.Level = Math.Clamp(hero.Level, 1, data.TopLevel);
        hero.Stood = hero.Stood is { } place ? Place(place, data) : null;
        hero.Guild = world.Guilds.Of(hero);

        if (hero.LostAt == 0) hero.LostAt = world.PausedAt;
        Balance.Refresh(hero, data);
        Health.Revive(hero);
        return hero;
    }

    static void Keep<TKey, T>(Dictionary<TKey, T> all, Func<KeyValuePair<TKey, T>, bool> exists, string what, Action<string> leftOut)
        where TKey : notnull
    {
        foreach (var gone in all.Where(it => !exists(it)).ToList())
        {
            all.Remove(gone.Key);
            leftOut($"The {what} {gone.Key} does not exist any more.");
        }
    }

    static void KeepQuests(QuestBook book, WorldData data, Action<string> leftOut)
    {
        Keep(book.Accepted, quest => data.Quests.ContainsKey(quest.Key), "quest", leftOut);
        foreach (var (id, steps) in book.Accepted)
            Keep(steps, step => data.Quests[id].turnin.Any(objective => objective.QOID == step.Key), $"step of quest {id}", leftOut);
        if (book.Last is { } last && !data.Quests.ContainsKey(last.Quest)) book.Last = null;
    }

    /// <summary>Where he goes on: a map that is built anew for each party begins at its beginning.</summary>
    static (string Map, string Frame, string Pad)? Place((string Map, string Frame, string Pad) place, WorldData data) =>
        !data.Maps.TryGetValue(place.Map, out var map) ? null
        : map.perParty || !map.cells.ContainsKey(place.Frame) ? (place.Map, data.Start.Frame, data.Start.Pad) : place;
}
