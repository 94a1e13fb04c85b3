using Newtonsoft.Json.Linq;

namespace Everglow.PracticeServer.World;

/// <summary>A map with the people who are in it now.</summary>
sealed class Area(Map map, Hero? owner)
{
    public Map Map => map;

    /// <summary>Whose house this is.</summary>
    public Hero? Owner => owner;

    public List<Hero> Heroes { get; } = [];
    public Dictionary<int, Creature> Creatures { get; } = [];

    /// <summary>What lies on the ground to be walked over.</summary>
    public Dictionary<int, JObject> Pickups { get; } = [];

    public bool Awake { get; set; }
    public long NextSecond { get; set; }
    public int LastSummoned { get; set; }

    public IEnumerable<Hero> In(string frame) => Heroes.Where(h => h.Frame == frame);

    public void Tell(JObject message, Hero? except = null) => Tell(Heroes, message, except);

    public void TellCell(string frame, JObject message, Hero? except = null) => Tell(In(frame), message, except);

    static void Tell(IEnumerable<Hero> heroes, JObject message, Hero? except)
    {
        byte[]? bytes = null;
        foreach (var hero in heroes)
            if (hero.Line is { } line && hero != except) line.Send(bytes ??= GameConnection.Pack(message));
    }
}

/// <summary>A monster, a person or a thing that stands in an area.</summary>
sealed class Creature(Kind kind, int mapID, string frame, float x, float y, JObject place)
{
    public Kind Kind => kind;

    /// <summary>What this pad changes in the record.</summary>
    public JObject Place { get; } = place;

    /// <summary>Ends a friendly fight; null for those who mean it.</summary>
    public Action? Yields { get; set; }

    /// <summary>Stands there to be struck, and strikes when it is told to.</summary>
    public bool Spars { get; set; }

    public int MapID => mapID;
    public string Target => $"m:{mapID}";
    public string Frame => frame;
    public (float X, float Y) Home { get; } = (x, y);
    public float X { get; set; } = x;
    public float Y { get; set; } = y;
    public int Direction { get; set; } = (int?)place["direction"] ?? 0;
    public int Level { get; } = (int?)place["Level"] ?? (int)kind.Record["Level"]!;
    public int MaxHP { get; } = (int?)place["intHPMax"] ?? (int)kind.Record["intHPMax"]!;
    public int HP { get; set; } = (int?)place["intHPMax"] ?? (int)kind.Record["intHPMax"]!;
    public bool Hostile { get; } = ((int?)place["reactionType"] ?? (int)kind.Record["reactionType"]!) == 1;
    public Condition Condition { get; set; } = Condition.Alive;
    public long StunnedUntil { get; set; }
    public long NextStep { get; set; }

    /// <summary>How much each player has hurt it, by uid.</summary>
    public Dictionary<int, int> Hate { get; } = [];

    public Hero? Prey { get; set; }
    public Dictionary<string, long> NextAttack { get; } = [];

    /// <summary>An attack that waits for a client's report.</summary>
    public List<PendingAttack> Pending { get; } = [];

    public JObject Record(WorldData data)
    {
        var record = (JObject)kind.Record.DeepClone();
        foreach (var name in new[] { "drops", "healNear" }) record.Remove(name);
        record.Merge(Place);
        record["ID"] = kind.ID;
        record["MonMapID"] = mapID;
        record["strFrame"] = frame;
        record["x"] = X;
        record["y"] = Y;
        record["direction"] = Direction;
        record["intState"] = (int)Condition;
        record["intHP"] = HP;
        record.Remove("map");
        record.Remove("note");
        if (Place["NPCRequirementData"] is { } wants) record["NPCRequirementData"] = wants.ToString(Newtonsoft.Json.Formatting.None);
        if (record["equippedItems"] is JObject worn)
            foreach (var item in worn.Properties().ToList()) item.Value = data.WornRecord((int)item.Value);
        return data.WithArchives(record);
    }
}
