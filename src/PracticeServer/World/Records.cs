using Newtonsoft.Json.Linq;

namespace Everglow.PracticeServer.World;

/// <summary>The long records of the protocol: a player, a signed-in character, an area.</summary>
static class Records
{
    public static JObject User(Hero hero, WorldData data)
    {
        var worn = new JObject();
        foreach (var thing in hero.Things.Values.Where(t => t.Equipped && (int)data.Item[t.ID]["EquipSpot"]! is >= 2 and <= 7))
            worn[((int)data.Item[thing.ID]["EquipSpot"]!).ToString()] = data.WornRecord(thing.ID);

        var job = data.Class[Balance.Class(hero, data).ID];
        var resource = job["resource"]!;
        var user = new JObject
        {
            ["charid"] = hero.Uid, ["uid"] = hero.Uid, ["Name"] = hero.Name, ["customization"] = data.WithArchives((JObject)hero.Look.DeepClone()),
            ["strGender"] = hero.Gender, ["intLevel"] = hero.Level, ["mobileLevel"] = hero.Level, ["mobileExp"] = hero.Exp, ["mobileGold"] = hero.Gold,
            ["intAccessLevel"] = hero.Access, ["pvpTeam"] = hero.PvpTeam, ["iUpgDays"] = hero.UpgradeDays, ["isFounder"] = false,
            ["intState"] = (int)hero.Condition, ["intRP"] = (int)hero.RP, ["intRPMax"] = hero.Stats.MaxRP, ["intRPColor"] = resource["ResourceColor"],
            ["intThreshold"] = resource["Threshold"], ["intThresholdColor"] = resource["ThresholdColor"], ["intHP"] = hero.HP,
            ["intHPMax"] = hero.Stats.MaxHP,
            ["showHelm"] = hero.Wishes["ShowHelm"], ["showCloak"] = hero.Wishes["ShowCloak"], ["portraitPref"] = hero.Portrait,
            ["eqp"] = worn, ["sClass"] = job["Name"], ["strFrame"] = hero.Frame, ["strPad"] = hero.Pad, ["x"] = hero.X, ["y"] = hero.Y,
            ["particleList"] = job["particleList"], ["auraIcons"] = new JArray(hero.Auras.Select(Auras.Icon)), ["stats"] = Balance.Record(hero),
            ["Title"] = hero.Title
        };
        user.Merge(hero.Shape);
        return user;
    }

    /// <summary>Everything a client must know about its own character.</summary>
    public static JObject InitPlayer(Hero hero, WorldData data)
    {
        var wishes = new JObject();
        foreach (var (name, value) in hero.Wishes) wishes[name] = value;
        wishes["PortraitPreference"] = hero.Portrait;

        var owned = hero.Things.Values.Where(t => !t.Banked).ToLookup(t => data.Class.ContainsKey(t.ID) ? "class"
            : (bool?)data.Item[t.ID]["HouseInventory"] == true ? "house" : "bag");
        JArray List(string kind) => new(owned[kind].Select(t => t.Record(data)));
        var job = Balance.Class(hero, data);

        return new JObject
        {
            ["Cmd"] = "initPlayer", ["user"] = User(hero, data), ["userPrefs"] = wishes, ["playerInfo"] = Info(hero, data, job),
            ["items"] = List("bag"), ["loot"] = new JArray(hero.Loot.Select(l => Things.LootRecord(l.Key, l.Value, data))),
            ["patterns"] = new JArray(hero.Gems.Values.Select(g => g.Loose())), ["houseItems"] = List("house"), ["classItems"] = List("class"),
            ["classSkills"] = new JObject(data.Class.Select(c => new JProperty(c.Key.ToString(), Skills(c.Value)))),
            ["classPassives"] = new JObject(data.Class.Select(c => new JProperty(c.Key.ToString(), c.Value["passives"]!.DeepClone()))),
            ["friends"] = new JArray(), ["commands"] = new JArray(data.Chat["commands"]!.Where(c => (int)c["access"]! <= hero.Access)
                .Select(c => c.DeepClone())),
            ["gemDustDiscount"] = 0, ["Actions"] = Actions(data.Class[job.ID])
        };
    }

    public static JObject Skills(JObject job) =>
        new(((JObject)job["skills"]!).Properties().Select(s => new JProperty(s.Name, s.Value["skill"]!.DeepClone())));

    public static JObject Actions(JObject job) => new() { ["skillList"] = Skills(job), ["particleList"] = job["particleList"]!.DeepClone() };

    static JObject Info(Hero hero, WorldData data, Thing job) => new()
    {
        ["CharID"] = hero.Uid, ["ClassID"] = data.Class[job.ID]["classID"], ["ClassPoints"] = job.Quantity, ["iUpg"] = hero.UpgradeDays > 0 ? 1 : 0,
        ["Email"] = hero.Email, ["IsGuest"] = hero.IsGuest, ["dateCreated"] = "2026-01-01T00:00:00Z", ["ActivationFlag"] = 1,
        ["ExpToLevel"] = data.Level(hero.Level)["ExpToLevel"],
        ["Age"] = 30, ["Buyer"] = hero.Coins > 0, ["Gold"] = hero.Gold, ["Coins"] = hero.Coins, ["Dust"] = hero.Dust, ["Exp"] = hero.Exp,
        ["HouseInfo"] = "", ["BankSlots"] = data.Start["BankSlots"], ["BagSlots"] = data.Start["BagSlots"], ["HouseSlots"] = data.Start["HouseSlots"],
        ["EquippedHouseItemID"] = hero.HouseItem, ["achievements"] = new JObject(hero.Achievements.Select(a => new JProperty(a.Key, a.Value))),
        ["ownedPortraitFrames"] = new JArray(0, 1, 2, 3), ["guild"] = hero.Guild?.Record(), ["Title"] = hero.Title
    };

    public static JObject AreaJoin(Hero hero, Area area, WorldData data, bool placed)
    {
        var map = area.Map.Record;
        var sound = data.Places["soundtracks"]!.First(s => (int)s["SoundtrackID"]! == (int)map["SoundtrackID"]!);
        var join = new JObject
        {
            ["Cmd"] = "AreaJoin", ["areaName"] = $"{area.Map.Name}-1", ["strMapName"] = area.Map.Name, ["DisplayName"] = map["DisplayName"],
            ["Bundle"] = data.Archive((int)map["Bundle"]!), ["PrefabName"] = map["PrefabName"], ["SoundtrackBundle"] = data.Archive((int)sound["Bundle"]!),
            ["SoundtrackPrefabName"] = sound["PrefabName"], ["SoundtrackID"] = map["SoundtrackID"], ["intType"] = map["intType"], ["sExtra"] = "",
            ["areaId"] = area.Map.ID, ["Frame"] = hero.Frame, ["Pad"] = hero.Pad, ["x"] = hero.X, ["y"] = hero.Y, ["isGoTo"] = placed,
            ["mapHasGeometry"] = false,
            ["serverSpawn"] = false, ["pvpTeam"] = hero.PvpTeam, ["monBranch"] = new JArray(area.Creatures.Values.Select(c => c.Record(data))),
            ["uoBranch"] = new JArray(area.Heroes.Where(h => h != hero).Select(h => User(h, data))),
            ["QuestIDs"] = new JArray(data.Quest.Values.Where(q => (string?)q["MapName"] == area.Map.Name
                || (string?)q["TurnInMapName"] == area.Map.Name).Select(q => (int)q["QuestID"]!))
        };
        if (area.Owner is { } owner) join["houseData"] = Houses.Record(owner, data);
        return join;
    }

    /// <summary>How somebody fares, for those who enter the cell.</summary>
    public static JObject State(Hero hero)
    {
        var state = new JObject
        {
            ["targetString"] = hero.Target, ["x"] = hero.X, ["y"] = hero.Y, ["HP"] = hero.HP, ["RP"] = (int)hero.RP, ["State"] = (int)hero.Condition,
            ["direction"] = hero.Facing > 0 ? 1 : 0, ["auraIcons"] = new JArray(hero.Auras.Select(Auras.Icon))
        };
        state.Merge(hero.Shape);
        return state;
    }

    public static JObject State(Creature creature) => new()
    {
        ["targetString"] = creature.Target, ["x"] = creature.X, ["y"] = creature.Y, ["HP"] = creature.HP,
        ["State"] = (int)creature.Condition, ["direction"] = creature.Direction
    };
}
