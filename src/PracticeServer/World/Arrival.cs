namespace Everglow.PracticeServer;

/// <summary>The first messages after the sign-in.</summary>
static class Arrival
{
    /// <summary>
    /// Who signs in again within this time continues in the same party, for the connection may have broken.
    /// </summary>
    const int BackSoon = 300_000;

    /// <summary>Who finishes a quest so shortly before the end of a connection may not have heard of it.</summary>
    const int Unheard = 10_000;

    [Request("LoadUser")]
    static void SendAgain(GameWorld world, Hero hero, Request request) => hero.Send(Records.InitPlayer(hero, world.Data));

    [Request("firstJoin")]
    static void FirstJoin(GameWorld world, Hero hero, Request request)
    {
        if (hero.Area != null) return;
        var data = world.Data;
        hero.Quests.UsedNow.Clear();
        hero.Send(hero.Quests.Record(data));
        Loot.KeepResources(world, hero);
        hero.Send(new JObject(data.Outfits.Select(o => new JProperty(o.Key, o.Value)).Prepend(new("Cmd", "defaultclasses"))));
        var start = data.Start;
        bool isSoon = WorldClock.Now - hero.LostAt < BackSoon;
        var (place, frame, pad) = hero.Stood ?? (start.map, start.Frame, start.Pad);
        var map = data.Maps[place];
        // He may have sold the house that he stood in.
        if (map.IsHouse && !Houses.Owns(hero, map, data)) (map, frame, pad) = (data.Maps[start.map], start.Frame, start.Pad);
        // By now his party may have left its copy of the map, or the server has ended, and with it all copies.
        if (map.perParty && (!isSoon || hero.LostArea == null)) (frame, pad) = (start.Frame, start.Pad);
        if (isSoon) Parties.Return(world, hero);
        else hero.PartyID = 0;
        world.Enter(hero, map, frame, pad);
        hero.LostArea = null;
        if (hero.Party is { } party) Parties.Show(party);
        if (!hero.HasArrived) Spellstones.PutInSlot(hero, start.quickslot);
        else Remind(world, hero);
        hero.HasArrived = true;
        hero.LostAt = 0;
        foreach (string news in world.News) Talking.Notice(hero, news);
        Friends.Tell(world, hero, "Practice");
        Guilds.TellOthers(hero);
        Tasks.Progress(world, hero, TaskKind.Login, 0);
    }

    /// <summary>Tells what the player may have missed: the end of a quest, and who has the next part of the main story.</summary>
    static void Remind(GameWorld world, Hero hero)
    {
        if (hero.Quests.Last is { } last && hero.LostAt - last.At < Unheard && world.Data.Quests[last.Quest] is var done)
            Talking.Notice(hero, $"\"{done.Name}\" is complete. {done.EndText}");
        var next = world.Data.Quests.Values.Where(quest =>
            world.Data.Storylines.GetValueOrDefault(quest.StorylineID) is { MainStoryline: true }
                && !hero.Quests.Complete.Contains(quest.QuestID))
            .MinBy(quest => quest.QuestID);
        if (next == null || hero.Quests.Accepted.ContainsKey(next.QuestID)) return;
        var giver = world.Data.Home(next.NPCID);
        Talking.Notice(hero, $"{giver.Being.strMonName} in {giver.Map.DisplayName} waits for you.");
    }
}
