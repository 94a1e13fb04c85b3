namespace Everglow.PracticeServer;

/// <summary>Builds the large records of the protocol: a player, a signed-in character, an area.</summary>
static class Records
{
    /// <param name="isOwn">Whether it is for his own client, which knows by itself that he hides his pet.</param>
    public static JObject User(Hero hero, WorldData data, bool isOwn = false)
    {
        var worn = new JObject();
        foreach (var thing in hero.Things.Values.Where(t =>
            t.Equipped && data.Items[t.ID] is { IsWorn: true } item && (isOwn || Things.IsSeen(hero, item))))
            worn[((int)data.Items[thing.ID].EquipSpot).ToString()] = data.WornRecord(thing.ID);

        var job = Balance.Class(hero, data);
        var user = new JObject
        {
            ["charid"] = hero.CharID, ["uid"] = hero.Uid, ["Name"] = hero.Name,
            ["customization"] = data.WithArchives((JObject)hero.Look.DeepClone()), ["strGender"] = hero.Gender, ["intLevel"] = hero.Level,
            ["mobileLevel"] = hero.Level, ["mobileExp"] = hero.Exp, ["mobileGold"] = hero.Gold, ["intAccessLevel"] = hero.Access,
            ["pvpTeam"] = hero.PvpTeam, ["iUpgDays"] = hero.UpgradeDays, ["isFounder"] = false, ["intState"] = (int)hero.Condition,
            ["intRP"] = (int)hero.RP, ["intRPMax"] = hero.Stats.MaxRP, ["intRPColor"] = job.resource.ResourceColor,
            ["intThreshold"] = job.resource.Threshold, ["intThresholdColor"] = job.resource.ThresholdColor, ["intHP"] = hero.HP,
            ["intHPMax"] = hero.Stats.MaxHP, ["PendingHP"] = hero.PendingHP,
            ["showHelm"] = hero.Preferences["ShowHelm"], ["showCloak"] = hero.Preferences["ShowCloak"],
            ["portraitPref"] = hero.Portrait, ["eqp"] = worn, ["sClass"] = job.Name, ["strFrame"] = hero.Frame, ["strPad"] = hero.Pad,
            ["x"] = hero.X, ["y"] = hero.Y, ["particleList"] = new JArray(job.particleList),
            ["auraIcons"] = new JArray(hero.Auras.Select(Auras.Icon)), ["stats"] = Balance.Record(hero), ["Title"] = hero.Title
        };
        return Shapes.Tell(hero, user);
    }

    /// <summary>Everything a client needs to know about its own character.</summary>
    public static JObject InitPlayer(Hero hero, WorldData data)
    {
        var preferences = new JObject();
        foreach (var (name, value) in hero.Preferences) preferences[name] = value;
        preferences["PortraitPreference"] = hero.Portrait;

        var owned = hero.Things.Values.Where(t => !t.Banked).ToLookup(t => Things.Kind(data, t.ID));
        JArray List(string kind) => new(owned[kind].Select(t => t.Record(data)));

        return new JObject
        {
            ["Cmd"] = "initPlayer", ["user"] = User(hero, data, isOwn: true), ["userPrefs"] = preferences, ["playerInfo"] = Info(hero, data),
            ["items"] = List("items"), ["loot"] = new JArray(hero.Loot.Select(l => Loot.Record(l.Key, l.Value, data))),
            ["patterns"] = new JArray(hero.Gems.Values.Select(g => g.Loose())), ["houseItems"] = List("houseItems"),
            ["classItems"] = List("classItems"),
            ["classSkills"] = new JObject(data.Classes.Select(c => new JProperty(c.Key.ToString(), Skills(c.Value, data)))),
            ["classPassives"] = new JObject(data.Classes.Select(c => new JProperty(c.Key.ToString(), Passives(c.Value)))),
            ["friends"] = new JArray(),
            ["commands"] = new JArray(data.Chat.commands.Where(c => c.access <= hero.Access).Select(c => c.Copy())),
            ["gemDustDiscount"] = 0, ["Actions"] = Actions(hero, data)
        };
    }

    public static JObject Skills(HeroClass job, WorldData data) =>
        new(job.skills.Select(s => new JProperty(s.Key.ToString(), data.Skills[s.Value].Sheet)));

    public static JArray Passives(HeroClass job) => new(job.passives.Select(p => new JObject
    {
        ["id"] = p.id, ["nam"] = p.nam, ["desc"] = p.desc, ["icon"] = p.icon, ["rank"] = p.rank
    }));

    /// <summary>What the hero finds in his skill bar.</summary>
    public static JObject Actions(Hero hero, WorldData data)
    {
        var job = Balance.Class(hero, data);
        return new()
        {
            ["skillList"] = new JObject(job.skills.Keys.Select(slot => new JProperty($"{slot}", data.Skill(hero, slot)!.Sheet))),
            ["particleList"] = new JArray(job.particleList)
        };
    }

    static JObject Info(Hero hero, WorldData data) => new()
    {
        ["CharID"] = hero.CharID, ["ClassID"] = Balance.Class(hero, data).classID, ["ClassPoints"] = Balance.ClassItem(hero, data).Quantity,
        ["iUpg"] = hero.UpgradeDays > 0 ? 1 : 0, ["Email"] = hero.Email, ["IsGuest"] = hero.IsGuest,
        ["dateCreated"] = "2026-01-01T00:00:00Z", ["ActivationFlag"] = 1, ["ExpToLevel"] = data.Level(hero.Level).ExpToLevel, ["Age"] = 30,
        ["Buyer"] = hero.Coins > 0, ["Gold"] = hero.Gold, ["Coins"] = hero.Coins, ["Dust"] = hero.Dust, ["Exp"] = hero.Exp,
        ["HouseInfo"] = "", ["BankSlots"] = data.Start.BankSlots, ["BagSlots"] = data.Start.BagSlots,
        ["HouseSlots"] = data.Start.HouseSlots, ["EquippedHouseItemID"] = hero.HouseItem,
        ["achievements"] = new JObject(hero.Achievements.Select(a => new JProperty(a.Key, a.Value))),
        ["ownedPortraitFrames"] = new JArray(0, 1, 2, 3), ["guild"] = hero.Guild?.Record(), ["Title"] = hero.Title
    };

    public static JObject AreaJoin(Hero hero, Area area, WorldData data)
    {
        var map = area.Map;
        var sound = data.Places.soundtracks.First(s => s.SoundtrackID == map.SoundtrackID);
        var join = new JObject
        {
            ["Cmd"] = "AreaJoin", ["areaName"] = $"{map.name}-{area.Copy}", ["strMapName"] = map.name, ["DisplayName"] = map.DisplayName,
            ["Bundle"] = data.Archive(map.Bundle), ["PrefabName"] = map.Templates[area.Way],
            ["SoundtrackBundle"] = data.Archive(sound.Bundle), ["SoundtrackPrefabName"] = sound.PrefabName,
            ["SoundtrackID"] = map.SoundtrackID, ["intType"] = (int)map.intType, ["sExtra"] = "", ["areaId"] = map.areaId,
            ["Frame"] = hero.Frame, ["Pad"] = hero.Pad, ["x"] = hero.X, ["y"] = hero.Y,
            ["isGoTo"] = false, ["mapHasGeometry"] = false, ["serverSpawn"] = true, ["pvpTeam"] = hero.PvpTeam,
            ["monBranch"] = new JArray(area.Creatures.Values.Select(c => c.Record(data))),
            ["uoBranch"] = new JArray(area.Heroes.Where(h => h != hero).Select(h => User(h, data))),
            ["QuestIDs"] = new JArray(data.Quests.Values.Where(q => data.Home(q.NPCID).Map == map || data.Home(q.Taker).Map == map)
                .Select(q => q.QuestID))
        };
        if (area.Owner is { } owner) join["houseData"] = Houses.Record(owner, map, data);
        return join;
    }

    /// <summary>The current state of a player, for clients that enter the cell.</summary>
    public static JObject State(Hero hero) => Shapes.Tell(hero, new JObject
    {
        ["targetString"] = hero.Target, ["x"] = hero.X, ["y"] = hero.Y, ["HP"] = hero.HP, ["PendingHP"] = hero.PendingHP,
        ["RP"] = (int)hero.RP, ["State"] = (int)hero.Condition, ["direction"] = hero.Facing > 0 ? 1 : 0,
        ["auraIcons"] = new JArray(hero.Auras.Select(Auras.Icon))
    });

    public static JObject State(Creature creature) => new()
    {
        ["targetString"] = creature.Target, ["x"] = creature.X, ["y"] = creature.Y, ["HP"] = creature.HP, ["RP"] = creature.RP,
        ["State"] = (int)creature.Condition, ["direction"] = creature.Direction,
        ["auraIcons"] = new JArray(creature.Auras.Select(Auras.Icon))
    };
}
