namespace Everglow.PracticeServer;

/// <summary>The pads of all maps, with the monsters that can stand on them: those of the files, and what staff have made of them.</summary>
sealed class MapPads(GameWorld world) : StaffRecords("pads")
{
    const int Inherit = -1, AgainMs = 30_000;

    /// <summary>Those that staff have changed or added; null for one that they have removed.</summary>
    readonly Dictionary<(string Map, int ID), JObject?> changed = [];

    /// <summary>Copies of all pads of a map, as the editor knows them.</summary>
    public SortedDictionary<int, JObject> Of(Map map)
    {
        var pads = new SortedDictionary<int, JObject>();
        foreach (var place in Delivered(map)) pads[place.MonMapID] = Record(map, new Creature(world.Data.Kinds[place.MonID], place));
        foreach (var ((_, id), pad) in Changed(map))
            if (pad == null) pads.Remove(id);
            else pads[id] = (JObject)pad.DeepClone();
        return pads;
    }

    IEnumerable<Spawn> Delivered(Map map) => world.Data.Spawns.Where(place => place.map == map.name);
    IEnumerable<KeyValuePair<(string Map, int ID), JObject?>> Changed(Map map) => changed.Where(pad => pad.Key.Map == map.name);

    public int NextNumber() => NextNumber(id => world.Data.Spawns.Any(place => place.MonMapID == id));

    /// <summary>The name of a pad's record.</summary>
    public static string Key(Map map, int id) => $"{map.name}/{id}";

    /// <param name="pad">Null to remove it.</param>
    public void Keep(Map map, int id, JObject? pad)
    {
        world.Remember(changed, (map.name, id));
        changed[(map.name, id)] = pad;
        Keep(world, Key(map, id), pad ?? (JToken)JValue.CreateNull());
    }

    protected override void Use(string id, JToken record, Action<string> leftOut)
    {
        var (name, number) = id.Split('/') is [var place, var last] ? (place, int.Parse(last)) : ("", 0);
        if (!world.Data.Maps.TryGetValue(name, out var map)) throw new InvalidDataException("there is no such map");
        if (record.Type == JTokenType.Null) { changed[(map.name, number)] = null; return; }
        var pad = (JObject)record.DeepClone();
        if (!map.cells.ContainsKey(Word(pad["Frame"]) ?? "")) throw new InvalidDataException($"there is no cell {pad["Frame"]}");
        if (!IsPlaced(pad)) throw new InvalidDataException("it stands nowhere");
        var gone = Beings(pad).Where(being => !IsKnown(being)).ToList();
        foreach (var being in gone)
        {
            leftOut($"there is no monster {(being as JObject)?["ID"]}");
            being.Remove();
        }
        if (gone.Count == 0 || Beings(pad).Any()) changed[(map.name, number)] = pad;
    }

    /// <summary>Refuses a pad of a client that makes no sense.</summary>
    /// <exception cref="FormatException">The message says in words what is wrong.</exception>
    public void Check(JObject pad)
    {
        if (!IsPlaced(pad)) throw new FormatException("That pad stands nowhere.");
        if (Beings(pad).FirstOrDefault(being => !IsKnown(being)) is { } unknown)
            throw new FormatException(Unknown($"{Number((unknown as JObject)?["ID"]) ?? 0}"));
        foreach (var being in Beings(pad)) CheckDialog(Number(being["apopID"]) ?? 0);
    }

    /// <exception cref="FormatException">There is no such dialog.</exception>
    public void CheckDialog(int dialog)
    {
        if (dialog > 0 && !world.Data.Dialogs.dialogs.ContainsKey($"{dialog}")) throw new FormatException($"There is no dialog {dialog}.");
    }

    public static string Unknown(string monster) => $"There is no monster {monster}.";

    static bool IsPlaced(JObject pad) => IsNumber(pad["X"]) && IsNumber(pad["Y"]);
    bool IsKnown(JToken being) => being is JObject && world.Data.Kinds.ContainsKey(Number(being["ID"]) ?? 0);
    static IEnumerable<JToken> Beings(JObject? pad) => pad?["NPCData"] as JArray ?? [];

    /// <summary>Whether it is a number within the size of any map.</summary>
    static bool IsNumber(JToken? value) => value?.Type is JTokenType.Float or JTokenType.Integer && Math.Abs((double)value) < 10_000;
    public static int? Number(JToken? value) =>
        value is JValue { Value: long and >= int.MinValue and <= int.MaxValue and var n } ? (int)n : null;
    static string? Word(JToken? value) => value?.Type == JTokenType.String ? (string?)value : null;

    public static JObject Record(Map map, Creature creature) => new()
    {
        ["ID"] = creature.MapID, ["X"] = creature.Home.X, ["Y"] = creature.Home.Y, ["MapID"] = map.areaId, ["Frame"] = creature.Frame,
        ["Direction"] = creature.Place.direction, ["RequirementData"] = creature.Requirements, ["NPCData"] = new JArray(Record(creature))
    };

    /// <summary>The monster alone.</summary>
    public static JObject Record(Creature creature)
    {
        var (kind, monster, place) = (creature.Kind.Being, creature.Kind.Monster, creature.Place);
        return new JObject
        {
            ["ID"] = kind.MonID, ["Level"] = creature.Level, ["Name"] = place.strMonName ?? kind.strMonName,
            ["Subtitle"] = place.strSubtitle ?? kind.strSubtitle, ["apopID"] = place.apopID ?? kind.apopID, ["scaleMin"] = kind.Scale,
            ["scaleMax"] = kind.Scale, ["MaxHP"] = creature.MaxHP, ["Exp"] = monster?.exp ?? 0, ["Gold"] = monster?.gold[0] ?? 0,
            ["NoTurn"] = kind.NoTurn ?? false, ["NoMove"] = kind.NoMove ?? false, ["Boss"] = monster?.boss ?? false, ["Agro"] = kind.bRed,
            ["Behavior"] = (int?)place.reactionType ?? Inherit, ["SkinColor"] = kind.SkinColor ?? 0, ["HairColor"] = kind.HairColor ?? 0,
            ["EyeColor"] = kind.EyeColor ?? 0, ["BaseColor"] = kind.BaseColor ?? 0, ["TrimColor"] = kind.TrimColor ?? 0,
            ["AccessoryColor"] = kind.AccessoryColor ?? 0, ["HairID"] = kind.HairID ?? 0
        };
    }

    /// <summary>Puts a monster on each pad of a map that has just been built.</summary>
    public void Fill(Area area)
    {
        foreach (var place in Delivered(area.Map).Where(place => !changed.ContainsKey((place.map, place.MonMapID))))
            area.Creatures[place.MonMapID] = new Creature(world.Data.Kinds[place.MonID], place);
        foreach (int id in Changed(area.Map).Where(pad => pad.Value != null).Select(pad => pad.Key.ID))
            if (Draw(area.Map, id) is { } creature) area.Creatures[id] = creature;
            else if (!area.Map.perParty) world.Clock.After(AgainMs, () => Refill(area, id, null));
    }

    /// <summary>One of the monsters of a pad that staff have changed, each by its chance, or null.</summary>
    public Creature? Draw(Map map, int id)
    {
        if (changed.GetValueOrDefault((map.name, id)) is not { } pad) return null;
        if (Word(pad["Frame"]) is not { } frame || !map.cells.ContainsKey(frame)) return null;
        // None of this world's servers is for staff only.
        var beings = Beings(pad).Where(being => being["Staff"] is not JValue { Value: true }).ToList();
        static int Chance(JToken being) => Math.Clamp(Number(being["SpawnChance"]) ?? 100, 0, 100);
        int lot = Random.Shared.Next(Math.Max(100, beings.Sum(Chance)));
        if (beings.Find(being => (lot -= Chance(being)) < 0) is not { } chosen) return null;
        var kind = world.Data.Kinds[(int)chosen["ID"]!];
        var (reaction, size) = (Number(chosen["Behavior"]) ?? Inherit, chosen["scaleMin"]);
        var place = new Spawn(map.name, frame, id, kind.ID, (float)pad["X"]!, (float)pad["Y"]!, Number(pad["Direction"]) ?? 0,
            Level: Number(chosen["Level"]), reactionType: Enum.IsDefined((Reaction)reaction) ? (Reaction)reaction : null,
            intHPMax: Number(chosen["MaxHP"]), strMonName: Word(chosen["Name"]), strSubtitle: Word(chosen["Subtitle"]),
            apopID: Number(chosen["apopID"]), Scale: IsNumber(size) ? (float)size! : null, bRed: Number(chosen["Agro"]));
        return new Creature(kind, place) { Requirements = Word(pad["RequirementData"]) };
    }

    /// <summary>Puts a monster on the pad of one that has died, or on an empty one, if staff have not changed the pad meanwhile.</summary>
    public void Refill(Area area, int id, Creature? dead)
    {
        if (area.Creatures.GetValueOrDefault(id) != dead) return;
        if (!Beings(changed.GetValueOrDefault((area.Map.name, id))).Any())
        {
            if (dead != null) Monsters.Return(area, dead);
            return;
        }
        if (Draw(area.Map, id) is not { } next)
        {
            world.Clock.After(AgainMs, () => Refill(area, id, dead));
            return;
        }
        area.Creatures[id] = next;
        area.Tell(new JObject { ["Cmd"] = "RespawnMon", ["monID"] = next.Kind.ID, ["monMapID"] = id, ["Frame"] = next.Frame,
            ["monBranch"] = next.Record(world.Data) });
    }
}
