using System.Globalization;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Everglow.PracticeServer.World;

/// <summary>The files of the practice world, indexed, and the records that the protocol makes of them.</summary>
sealed class WorldData
{
    // What only the server reads; the client's item record does not know these.
    static readonly string[] ofTheServer = ["use", "gives"];

    readonly Dictionary<int, JObject> archives, gems, itemRecords = [];

    public WorldData(string contentFolder, Uri address)
    {
        Folder = Path.Combine(contentFolder, "Practice");
        Images = new Uri(address, "images").ToString();
        (Places, Items, Gems) = (Read("places"), Read("items"), Read("gems"));
        (Shops, Classes, Monsters) = (Read("shops"), Read("classes"), Read("monsters"));
        (Quests, Tasks, Achievements) = (Read("quests"), Read("tasks"), Read("achievements"));
        (Dialogs, Cutscenes, Chat, Forge) = (Read("dialogs"), Read("cutscenes"), Read("chat"), Read("forge"));

        archives = Index(Items["archives"]!, "ID");
        gems = Index(Gems["gems"]!, "PatternID");
        Item = Index(Items["items"]!, "ID");
        Quest = Index(Quests["quests"]!, "QuestID");
        Shop = Index(Shops["shops"]!, "shopID");
        HairShop = Index(Shops["hairShops"]!, "HairShopID");
        Class = Index(Classes["classes"]!, "item");
        Kind = Monsters["monsters"]!.ToDictionary(m => (int)m["record"]!["MonID"]!, m => new Kind((JObject)m["record"]!, (JObject)m));
        foreach (var being in Monsters["people"]!.Concat(Monsters["things"]!)) Kind.Add((int)being["MonID"]!, new Kind((JObject)being, (JObject)being));
        Maps = Places["maps"]!.Select(m => new Map((JObject)m)).ToDictionary(m => m.Name, StringComparer.OrdinalIgnoreCase);
    }

    public string Folder { get; }
    public string Images { get; }
    public JObject Places { get; }
    public JObject Items { get; }
    public JObject Gems { get; }
    public JObject Shops { get; }
    public JObject Classes { get; }
    public JObject Monsters { get; }
    public JObject Quests { get; }
    public JObject Tasks { get; }
    public JObject Achievements { get; }
    public JObject Dialogs { get; }
    public JObject Cutscenes { get; }
    public JObject Chat { get; }
    public JObject Forge { get; }

    public Dictionary<int, JObject> Item { get; }
    public Dictionary<int, JObject> Quest { get; }
    public Dictionary<int, JObject> Shop { get; }
    public Dictionary<int, JObject> HairShop { get; }

    /// <summary>Classes by the item that holds them.</summary>
    public Dictionary<int, JObject> Class { get; }

    /// <summary>Monsters, people and things by their number.</summary>
    public Dictionary<int, Kind> Kind { get; }

    public Dictionary<string, Map> Maps { get; }

    public JObject Start => (JObject)Classes["start"]!;

    public JObject Level(int level) => (JObject)Classes["levels"]!.First(l => (int)l["Level"]! == level);
    public int TopLevel => Classes["levels"]!.Max(l => (int)l["Level"]!);

    public JObject? Archive(int id) => archives.TryGetValue(id, out var archive) ? (JObject)archive.DeepClone() : null;
    public IEnumerable<JObject> Archives => archives.Values;

    /// <summary>A fresh copy of a gem's record.</summary>
    public JObject? Gem(int id) => gems.TryGetValue(id, out var gem) ? (JObject)gem["pattern"]!.DeepClone() : null;

    /// <summary>A fresh copy of the client's record of an item, with its archive and its own gem.</summary>
    public JObject ItemRecord(int id)
    {
        if (!itemRecords.TryGetValue(id, out var record))
        {
            record = (JObject)Item[id].DeepClone();
            foreach (var name in ofTheServer) record.Remove(name);
            WithArchives(record);
            if (record["PatternID"] is { } gem) record["ItemPattern"] = Gem((int)gem);
            itemRecords[id] = record;
        }
        return (JObject)record.DeepClone();
    }

    /// <summary>The part of an item that everybody sees on its wearer.</summary>
    public JObject WornRecord(int id)
    {
        var item = ItemRecord(id);
        var worn = new JObject();
        foreach (var name in new[] { "ID", "Bundle", "ClassParticleBundle", "PrefabName", "EquipSpot", "ItemType", "Scale", "OffsetX", "OffsetY" })
            if (item[name] is { } value) worn[name] = value;
        return worn;
    }

    /// <summary>Puts whole archive records in place of their numbers.</summary>
    public JObject WithArchives(JObject record)
    {
        foreach (var name in new[] { "Bundle", "ClassParticleBundle", "HairBundle", "bundle" })
            if (record[name] is JValue { Type: JTokenType.Integer } id) record[name] = Archive((int)id);
        return record;
    }

    /// <summary>Finds a place by a map's name or another name it is known by.</summary>
    public (Map Map, string Cell, string Pad)? Find(string map, string cell, string pad)
    {
        if (Places["aliases"]?[map.ToLowerInvariant()] is { } alias)
        {
            var parts = ((string)alias!).Split('/', '@');
            return (Maps[parts[0]], parts[1], parts[2]);
        }
        if (!Maps.TryGetValue(map, out var found)) return null;
        return (found, found.Cells.ContainsKey(cell) ? cell : "Enter", pad == "" ? "Spawn" : pad);
    }

    JObject Read(string name)
    {
        var file = Path.Combine(Folder, name + ".json");
        using var reader = new JsonTextReader(new StreamReader(file)) { DateParseHandling = DateParseHandling.None,
            Culture = CultureInfo.InvariantCulture };
        try { return JObject.Load(reader); }
        catch (JsonException e) { throw new InvalidDataException($"{name}.json cannot be read: {e.Message}", e); }
    }

    static Dictionary<int, JObject> Index(JToken list, string key) => list.ToDictionary(o => (int)o[key]!, o => (JObject)o);
}

/// <summary>A kind of monster, person or thing: the client's record, and what only the server needs.</summary>
sealed record Kind(JObject Record, JObject Rules)
{
    public int ID { get; } = (int)Record["MonID"]!;
    public string Name { get; } = (string)Record["strMonName"]!;
    public bool Fights { get; } = Rules["attacks"] is not null;
}

/// <summary>A map as the server knows it.</summary>
sealed class Map(JObject record)
{
    public JObject Record => record;
    public string Name { get; } = (string)record["name"]!;
    public int ID { get; } = (int)record["areaId"]!;
    public bool IsHouse { get; } = (int)record["intType"]! == 2;

    public Dictionary<string, Dictionary<string, (float X, float Y)>> Cells { get; } = ((JObject)record["cells"]!).Properties()
        .ToDictionary(c => c.Name, c => ((JObject)c.Value["pads"]!).Properties().ToDictionary(p => p.Name, p => ((float)p.Value[0]!, (float)p.Value[1]!)));

    public (float X, float Y) Pad(string cell, string pad)
    {
        var pads = Cells[cell];
        return pads.TryGetValue(pad, out var at) ? at : pads["Spawn"];
    }
}
