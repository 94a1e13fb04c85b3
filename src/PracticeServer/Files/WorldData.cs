namespace Everglow.PracticeServer;

/// <summary>The files of the practice world, loaded and indexed, and the records that many messages share.</summary>
sealed class WorldData
{
    readonly Dictionary<int, JObject> itemRecords = [];

    public WorldData(string contentFolder, Uri address)
    {
        Images = new Uri(address, "images").ToString();
        var reader = new FileReader(Path.Combine(contentFolder, "Practice"));
        var (items, gems, shops) = (reader.Read<ItemsFile>("items"), reader.Read<GemsFile>("gems"), reader.Read<ShopsFile>("shops"));
        var (classes, skills) = (reader.Read<ClassesFile>("classes"), reader.Read<SkillsFile>("skills"));
        var (monsters, quests, achievements) = (reader.Read<MonstersFile>("monsters"), reader.Read<QuestsFile>("quests"),
            reader.Read<AchievementsFile>("achievements"));
        (Places, Dialogs, Cutscenes) = (reader.Read<PlacesFile>("places"), reader.Read<DialogsFile>("dialogs"),
            reader.Read<CutscenesFile>("cutscenes"));
        (Tasks, Chat, Forge) = (reader.Read<TasksFile>("tasks"), reader.Read<ChatFile>("chat"), reader.Read<ForgeFile>("forge"));
        var events = reader.Read<EventsFile>("events");
        if (reader.Faults.Count > 0) throw new InvalidDataException(string.Join('\n', reader.Faults));

        Files = new Entry[]
        {
            items, gems, shops, classes, skills, monsters, quests, achievements, Places, Dialogs, Cutscenes, Tasks, Chat, Forge, events
        }.ToDictionary(file => file.GetType().Name[..^4].ToLowerInvariant() + ".json", file => file.Json);
        Archives = items.archives.ToDictionary(archive => archive.ID);
        var folders = new ArchiveFolders(contentFolder);
        foreach (var archive in items.archives) archive.Version = folders.Version(archive.Filename);
        Items = items.items.ToDictionary(item => item.ID);
        Gems = gems.gems.ToDictionary(gem => gem.PatternID, gem => gem.pattern);
        Shops = shops.shops.ToDictionary(shop => shop.shopID);
        HairShops = shops.hairShops.ToDictionary(shop => shop.HairShopID, shop => shop.hair);
        Classes = classes.classes.ToDictionary(job => job.item);
        Skills = skills.skills.ToDictionary(skill => skill.id, skill => new SkillRules(skill));
        (Start, Levels, Outfits) = (classes.start, classes.levels, classes.defaultclasses);
        Kinds = monsters.monsters.Select(monster => new Kind(monster.record, monster))
            .Concat(monsters.people.Concat(monsters.things).Select(being => new Kind(being))).ToDictionary(kind => kind.ID);
        Quests = quests.quests.ToDictionary(quest => quest.QuestID);
        Storylines = quests.storylines.ToDictionary(line => line.ID);
        (Spawns, Machines, Achievements) = (monsters.spawns, quests.machines, achievements.achievements);
        Events = events.events;
        Maps = Places.maps.ToDictionary(map => map.name, StringComparer.OrdinalIgnoreCase);
    }

    public string Images { get; }

    /// <summary>The original JSON of every file, by name.</summary>
    public Dictionary<string, JObject> Files { get; }

    public Dictionary<int, Archive> Archives { get; }
    public Dictionary<int, Item> Items { get; }
    public Dictionary<int, GemPattern> Gems { get; }
    public Dictionary<int, Shop> Shops { get; }
    public Dictionary<int, Hair[]> HairShops { get; }

    /// <summary>The hairstyles for new heroes.</summary>
    public Hair[] Hair => HairShops[1];

    /// <summary>Classes by the item that represents them.</summary>
    public Dictionary<int, HeroClass> Classes { get; }

    /// <summary>Skills by number; staff change them in the forge.</summary>
    public Dictionary<int, SkillRules> Skills { get; }

    public Beginning Start { get; }
    public HeroLevel[] Levels { get; }
    public Dictionary<string, string> Outfits { get; }

    /// <summary>Monsters, NPCs and objects by number.</summary>
    public Dictionary<int, Kind> Kinds { get; }

    public Spawn[] Spawns { get; }
    public PlacesFile Places { get; }
    public Dictionary<string, Map> Maps { get; }
    public Dictionary<int, Quest> Quests { get; }
    public Dictionary<int, Storyline> Storylines { get; }
    public Dictionary<string, Machine> Machines { get; }
    public TasksFile Tasks { get; }
    public Achievement[] Achievements { get; }
    public DialogsFile Dialogs { get; }
    public CutscenesFile Cutscenes { get; }
    public ChatFile Chat { get; }
    public ForgeFile Forge { get; }
    public News[] Events { get; }

    public SkillRules? Skill(Hero hero, int slot) =>
        Balance.Class(hero, this).skills.TryGetValue(slot, out int skill) ? Learned(hero, Skills[skill]) : null;

    /// <summary>The skill as it is for the hero, whose rank may improve it.</summary>
    public SkillRules Learned(Hero hero, SkillRules skill) =>
        Balance.Passives(hero, this).Aggregate(skill, (it, passive) => passive.improves is { } more ? it.With(more) : it);

    public HeroLevel Level(int level) => Levels.First(l => l.Level == level);
    public int TopLevel => Levels.Max(l => l.Level);

    /// <summary>Where quests send players who look for somebody: the first place where he stands.</summary>
    public (Being Being, Map Map, string Cell) Home(int person)
    {
        var spawn = Spawns.First(s => s.MonID == person);
        return (Kinds[person].Being, Maps[spawn.map], spawn.strFrame);
    }

    public JObject? Archive(int? id) => id is { } number && Archives.TryGetValue(number, out var archive) ? archive.Record() : null;

    /// <summary>A new copy of an item's record for the client, with its archive and its gem.</summary>
    public JObject ItemRecord(int id)
    {
        if (!itemRecords.TryGetValue(id, out var record))
        {
            record = WithArchives(Items[id].Copy());
            // Only the server uses these; the client's record has no such members.
            foreach (string name in new[] { "use", "gives", "sponsors" }) record.Remove(name);
            if (Items[id].PatternID is { } gem) record["ItemPattern"] = Gems[gem].Record();
            itemRecords[id] = record;
        }
        return (JObject)record.DeepClone();
    }

    /// <summary>The part of an item's record that describes its look on a player.</summary>
    public JObject WornRecord(int id)
    {
        var item = Items[id];
        var worn = new JObject { ["ID"] = id, ["PrefabName"] = item.PrefabName, ["EquipSpot"] = (int)item.EquipSpot,
            ["ItemType"] = (int)item.ItemType };
        if (item.Bundle != null) worn["Bundle"] = Archive(item.Bundle);
        if (item.ClassParticleBundle != null) worn["ClassParticleBundle"] = Archive(item.ClassParticleBundle);
        return worn;
    }

    /// <summary>Replaces the numbers of archives by their complete records.</summary>
    public JObject WithArchives(JObject record)
    {
        foreach (string name in new[] { "Bundle", "ClassParticleBundle", "HairBundle", "bundle" })
            if (record[name] is JValue { Type: JTokenType.Integer } id) record[name] = Archive((int)id);
        return record;
    }

    /// <summary>Finds a cell and pad by the name of a map or one of its aliases.</summary>
    public (Map Map, string Cell, string Pad)? Find(string map, string cell, string pad)
    {
        if (Places.aliases.TryGetValue(map.ToLowerInvariant(), out string? alias))
        {
            string[] parts = alias.Split('/', '@');
            return (Maps[parts[0]], parts[1], parts[2]);
        }
        if (!Maps.TryGetValue(map, out var found)) return null;
        return (found, found.cells.ContainsKey(cell) ? cell : "Enter", pad == "" ? "Spawn" : pad);
    }
}
