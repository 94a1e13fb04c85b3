using Newtonsoft.Json;

namespace Everglow.PracticeServer;

/// <summary>Editing of pads and the monsters on them.</summary>
[Needs(Access.Editor)]
static class Pads
{
    const int Inherit = -1, TogetherMs = 100, AgainMs = 30_000;

    static readonly Dictionary<string, string> numbers = new()
    {
        ["dblevel"] = "Level", ["dbapop"] = "apopID", ["dbagro"] = "Agro", ["dbspawncount"] = "SpawnCount",
        ["dbspawnchance"] = "SpawnChance", ["dbreaction"] = "Behavior"
    };

    [Request("GetMapSpawns"), Command("npcedit")]
    static void Send(GameWorld world, Hero hero, Request request)
    {
        if (hero.Area is not { } area) return;
        var pads = Of(area).Select(pad => new JProperty($"{pad.Key}", pad.Value));
        hero.Send(new JObject { ["Cmd"] = "MapPadData", ["padData"] = new JObject(pads) });
    }

    /// <summary>Asks the client what its map looks like.</summary>
    [Command("mapgen")]
    static void AskForMap(GameWorld world, Hero hero, Request request) => hero.Send(new JObject { ["Cmd"] = "mapGen" });

    [Request("mapCapture")]
    static void TakeMap(GameWorld world, Hero hero, Request request)
    {
        try
        {
            var (map, footprints) = (JObject.Parse(request.Text(0)), JArray.Parse(request.Text(1)));
            Talking.Notice(hero,
                $"{map["mapName"]} has {map["cells"]?.Count()} cells and {footprints.Count} kinds of monsters and people.");
        }
        catch (JsonException) { Talking.Warn(hero, "The map cannot be read."); }
    }

    /// <summary>All pads of a map, as the editor knows them.</summary>
    static SortedDictionary<int, JObject> Of(Area area) =>
        area.Pads ??= new(area.Creatures.Values.Where(c => c.MapID > 0).ToDictionary(c => c.MapID, c => Pad(area, c)));

    static JObject Pad(Area area, Creature creature)
    {
        var (kind, monster, place) = (creature.Kind.Being, creature.Kind.Monster, creature.Place);
        var being = new JObject
        {
            ["ID"] = kind.MonID, ["Level"] = creature.Level, ["Name"] = place.strMonName ?? kind.strMonName,
            ["Subtitle"] = place.strSubtitle ?? kind.strSubtitle, ["apopID"] = place.apopID ?? kind.apopID, ["scaleMin"] = kind.Scale,
            ["scaleMax"] = kind.Scale, ["MaxHP"] = creature.MaxHP, ["Exp"] = monster?.exp ?? 0, ["Gold"] = monster?.gold[0] ?? 0,
            ["NoTurn"] = kind.NoTurn ?? false, ["NoMove"] = kind.NoMove ?? false, ["Boss"] = monster?.boss ?? false, ["Agro"] = kind.bRed,
            ["Behavior"] = (int?)place.reactionType ?? Inherit, ["SkinColor"] = kind.SkinColor ?? 0, ["HairColor"] = kind.HairColor ?? 0,
            ["EyeColor"] = kind.EyeColor ?? 0, ["BaseColor"] = kind.BaseColor ?? 0, ["TrimColor"] = kind.TrimColor ?? 0,
            ["AccessoryColor"] = kind.AccessoryColor ?? 0, ["HairID"] = kind.HairID ?? 0
        };
        return new JObject
        {
            ["ID"] = creature.MapID, ["X"] = creature.Home.X, ["Y"] = creature.Home.Y, ["MapID"] = area.Map.areaId,
            ["Frame"] = creature.Frame, ["Direction"] = place.direction, ["RequirementData"] = creature.Requirements,
            ["NPCData"] = new JArray(being)
        };
    }

    /// <summary>Pad number and the pad as JSON; changes are kept until the server ends.</summary>
    [Request("SavePad")]
    static void SavePad(GameWorld world, Hero hero, Request request) =>
        Edit(world, hero, request.Int(0), pads => pads.ContainsKey(request.Int(0)) ? Read(world, request.Text(1)) : null);

    [Request("AddNewPad")]
    static void AddPad(GameWorld world, Hero hero, Request request)
    {
        if (hero.Area is { } area) Edit(world, hero, Of(area).Keys.LastOrDefault() + 1, _ => Read(world, request.Text(0)));
    }

    /// <summary>Monster number, then pad number. A new monster appears only on servers for staff.</summary>
    [Request("AddMon")]
    static void AddMonster(GameWorld world, Hero hero, Request request) => Edit(world, hero, request.Int(1), pads =>
    {
        if (!world.Data.Kinds.TryGetValue(request.Int(0), out var kind) || !pads.TryGetValue(request.Int(1), out var pad)) return null;
        var being = (JObject)Pad(hero.Area!, new Creature(kind, new Spawn("", "", 0, kind.ID, 0, 0)))["NPCData"]![0]!;
        being["Staff"] = true;
        if (pad["NPCData"] is JArray beings) beings.Add(being);
        else pad["NPCData"] = new JArray(being);
        return pad;
    });

    [Request("monDelete")]
    static void RemoveMonster(GameWorld world, Hero hero, Request request) => Edit(world, hero, request.Int(1), pads =>
    {
        if (Find(pads, request.Int(0), request.Int(1)) is not { } being) return null;
        being.Remove();
        return pads[request.Int(1)];
    });

    [Request("padDelete")]
    static void RemovePad(GameWorld world, Hero hero, Request request)
    {
        if (hero.Area is not { } area) return;
        bool known = Of(area).Remove(request.Int(0));
        Monsters.Replace(area, request.Int(0), null, hero);
        Answer(world, hero, known);
    }

    /// <summary>Monster number, pad number, the direction of the player, and the new values.</summary>
    [Command("dbname", "dblevel", "dbapop", "dbsize", "dbagro", "dbspawncount", "dbspawnchance", "dbreaction", "dbstaff")]
    static void Change(GameWorld world, Hero hero, Request request) => Edit(world, hero, request.Int(1), pads =>
    {
        if (Find(pads, request.Int(0), request.Int(1)) is not { } being || request.Count < 4) return null;
        if (request.Cmd == "dbname") being["Name"] = string.Join(' ', request.Words[3..]);
        else if (request.Cmd == "dbsize")
        {
            being["scaleMin"] = request.Float(3);
            being["scaleMax"] = request.Float(request.Count > 4 ? 4 : 3);      // the tool that moves monsters sends one size
        }
        else if (request.Cmd == "dbstaff") being["Staff"] = request.Text(3) == "1";
        else being[numbers[request.Cmd]] = request.Int(3);
        return pads[request.Int(1)];
    });

    /// <summary>Gives the map one more monster, where the hero stands. Before its number come his target, its pad and his facing.</summary>
    [Command("dbspawn")]
    static void Insert(GameWorld world, Hero hero, Request request)
    {
        if (hero.Area is { } area && world.Data.Kinds.TryGetValue(request.Int(3), out var kind))
            Monsters.Add(world, hero, area, kind, area.Creatures.Keys.Append(0).Max() + 1, hero.X, hero.Y);
        else Talking.Warn(hero, "There is no such monster.");
    }

    static JObject? Find(SortedDictionary<int, JObject> pads, int monster, int pad) =>
        (pads.GetValueOrDefault(pad)?["NPCData"] as JArray)?.OfType<JObject>().FirstOrDefault(being => Number(being["ID"]) == monster);

    /// <summary>The pad that a client has sent, or null if it makes no sense.</summary>
    static JObject? Read(GameWorld world, string text)
    {
        try
        {
            using var reader = new JsonTextReader(new StringReader(text)) { MaxDepth = 16, DateParseHandling = DateParseHandling.None };
            var pad = JObject.Load(reader);
            bool makesSense = IsNumber(pad["X"]) && IsNumber(pad["Y"]) && (pad["NPCData"] as JArray ?? [])
                .All(being => being is JObject && world.Data.Kinds.ContainsKey(Number(being["ID"]) ?? 0));
            return makesSense ? pad : null;
        }
        catch (JsonException) { return null; }
    }

    /// <summary>Whether it is a number within the size of any map.</summary>
    static bool IsNumber(JToken? value) => value?.Type is JTokenType.Float or JTokenType.Integer && Math.Abs((double)value) < 10_000;
    static int? Number(JToken? value) => value is JValue { Value: long and >= int.MinValue and <= int.MaxValue and var n } ? (int)n : null;
    static string? Word(JToken? value) => value?.Type == JTokenType.String ? (string?)value : null;

    /// <summary>Changes a pad, and puts a monster there again.</summary>
    static void Edit(GameWorld world, Hero hero, int id, Func<SortedDictionary<int, JObject>, JObject?> edit)
    {
        if (hero.Area is not { } area) return;
        var pad = edit(Of(area));
        if (pad != null)
        {
            pad["ID"] = id;
            Of(area)[id] = pad;
            Monsters.Replace(area, id, Draw(world, area, id), hero);
        }
        Answer(world, hero, pad != null);
    }

    /// <summary>One of the monsters of a pad, each by its chance, or null.</summary>
    static Creature? Draw(GameWorld world, Area area, int id)
    {
        var pad = Of(area)[id];
        if (Word(pad["Frame"]) is not { } frame || !area.Map.cells.ContainsKey(frame)) return null;
        // None of this world's servers is for staff only.
        var beings = (pad["NPCData"] as JArray ?? []).Where(being => being["Staff"] is not JValue { Value: true }).ToList();
        static int Chance(JToken being) => Math.Clamp(Number(being["SpawnChance"]) ?? 100, 0, 100);
        int lot = Random.Shared.Next(Math.Max(100, beings.Sum(Chance)));
        if (beings.Find(being => (lot -= Chance(being)) < 0) is not { } chosen) return null;
        var kind = world.Data.Kinds[(int)chosen["ID"]!];
        var (reaction, size) = (Number(chosen["Behavior"]) ?? Inherit, chosen["scaleMin"]);
        var place = new Spawn(area.Map.name, frame, id, kind.ID, (float)pad["X"]!, (float)pad["Y"]!, Number(pad["Direction"]) ?? 0,
            Level: Number(chosen["Level"]), reactionType: Enum.IsDefined((Reaction)reaction) ? (Reaction)reaction : null,
            intHPMax: Number(chosen["MaxHP"]), strMonName: Word(chosen["Name"]), strSubtitle: Word(chosen["Subtitle"]),
            apopID: Number(chosen["apopID"]), Scale: IsNumber(size) ? (float)size! : null, bRed: Number(chosen["Agro"]));
        return new Creature(kind, place) { Requirements = Word(pad["RequirementData"]) };
    }

    /// <summary>Puts a monster on the pad of one that has died, if staff have not changed the pad meanwhile.</summary>
    public static void Refill(GameWorld world, Area area, Creature dead)
    {
        if (area.Creatures.GetValueOrDefault(dead.MapID) != dead) return;
        if (area.Pads?.GetValueOrDefault(dead.MapID)?["NPCData"] is not JArray { Count: > 0 }) { Monsters.Return(area, dead); return; }
        if (Draw(world, area, dead.MapID) is not { } next)
        {
            world.Clock.After(AgainMs, () => Refill(world, area, dead));
            return;
        }
        area.Creatures[dead.MapID] = next;
        area.Tell(new JObject { ["Cmd"] = "RespawnMon", ["monID"] = next.Kind.ID, ["monMapID"] = next.MapID, ["Frame"] = next.Frame,
            ["monBranch"] = next.Record(world.Data) });
    }

    /// <summary>Several changes in a row have one answer, because each makes the map load again.</summary>
    static void Answer(GameWorld world, Hero hero, bool done)
    {
        if (hero.EditsDone == null)
            world.Clock.After(TogetherMs, () =>
            {
                bool all = hero.EditsDone == true;
                hero.EditsDone = null;
                hero.Send(new JObject { ["Cmd"] = "EditResponse", ["success"] = all, ["msg"] = all ? "" : "That pad cannot be changed." });
            });
        hero.EditsDone = hero.EditsDone != false && done;
    }
}
