using Newtonsoft.Json;

namespace Everglow.PracticeServer;

/// <summary>A monster, an NPC or an object in an area.</summary>
sealed class Creature(Kind kind, Spawn place)
{
    public Kind Kind => kind;

    /// <summary>Where it spawns, and how it differs from others of its kind.</summary>
    public Spawn Place => place;

    /// <summary>Ends a friendly duel instead of dying; null for real enemies.</summary>
    public Action? Yields { get; set; }

    /// <summary>A training monster: it cannot be killed, and attacks only on command.</summary>
    public bool Spars { get; set; }

    public int MapID => place.MonMapID;
    public string Target => $"m:{MapID}";
    public string Frame => place.strFrame;
    public (float X, float Y) Home => (place.x, place.y);
    public float X { get; set; } = place.x;
    public float Y { get; set; } = place.y;
    public int Direction { get; set; } = place.direction;
    public int Level => place.Level ?? kind.Being.Level;
    public int MaxHP => place.intHPMax ?? kind.Being.intHPMax;
    public int HP { get; set; } = place.intHPMax ?? kind.Being.intHPMax;
    public Reaction Reaction => place.reactionType ?? kind.Being.reactionType;
    /// <summary>Whether it attacks players who come near.</summary>
    public bool Attacks => (place.bRed ?? kind.Being.bRed) == 1;
    /// <summary>The requirements for seeing it, in the text form that clients expect.</summary>
    public string? Requirements { get; init; } = place.NPCRequirementData is { } wanted
        ? new JArray(wanted.Select(wants => wants.Copy())).ToString(Formatting.None) : null;
    public int RP => kind.Being.intRP ?? 0;
    public Condition Condition { get; set; } = Condition.Alive;
    public List<Aura> Auras { get; } = [];
    public long StunnedUntil { get; set; }
    /// <summary>When it can move or attack again in a fight.</summary>
    public long NextStep { get; set; }
    /// <summary>When it walks on while nobody fights it.</summary>
    public long NextStroll { get; set; }

    /// <summary>The damage of each player to it, by uid.</summary>
    public Dictionary<int, int> Hate { get; } = [];

    public Hero? Prey { get; set; }
    public Dictionary<string, long> NextAttack { get; } = [];

    /// <summary>Attacks that wait for a report of a client.</summary>
    public List<PendingAttack> Pending { get; } = [];

    /// <summary>How often its attacks were broken off.</summary>
    public int Breaks { get; private set; }

    /// <summary>Ends all that it has begun: it is stunned, dead or on its way home.</summary>
    public void BreakOff()
    {
        Breaks++;
        Pending.Clear();
    }

    /// <summary>Applies damage; returns the remaining health.</summary>
    public int Lose(int damage) => HP = Spars ? Math.Max(1, MaxHP - damage) : Math.Max(0, HP - damage);

    public JObject Record(WorldData data)
    {
        var record = kind.Being.Copy();
        foreach (string name in new[] { "drops", "healNear" }) record.Remove(name);
        record.Merge(new JObject
        {
            ["ID"] = kind.ID, ["MonMapID"] = MapID, ["strFrame"] = Frame, ["x"] = Home.X, ["y"] = Home.Y, ["direction"] = Direction,
            ["intState"] = (int)Condition, ["intHP"] = HP, ["intHPMax"] = MaxHP, ["Level"] = Level, ["reactionType"] = (int)Reaction,
            ["strMonName"] = place.strMonName ?? kind.Name, ["strSubtitle"] = place.strSubtitle ?? kind.Being.strSubtitle,
            ["apopID"] = place.apopID ?? kind.Being.apopID, ["Scale"] = place.Scale ?? kind.Being.Scale, ["bRed"] = Attacks ? 1 : 0,
            ["auraIcons"] = new JArray(Auras.Select(PracticeServer.Auras.Icon))
        });
        if (Requirements != null) record["NPCRequirementData"] = Requirements;
        if (kind.Being.equippedItems is { } worn)
            record["equippedItems"] = new JObject(worn.Select(item =>
                new JProperty(((int)item.Key).ToString(), data.WornRecord(item.Value))));
        return data.WithArchives(record);
    }
}
