using Newtonsoft.Json;

namespace Everglow.PracticeServer;

/// <summary>A change of a pad.</summary>
/// <param name="Pad">Its number; without one, the pad is new.</param>
/// <param name="Make">
/// Gets all pads of the map and returns this one as it is then, <see cref="Pads.Removed"/>, or null to refuse. An exception says why.
/// </param>
/// <param name="Then">What follows once it counts.</param>
sealed record PadEdit(Area Area, int? Pad, Func<SortedDictionary<int, JObject>, JObject?> Make, Action? Then);

/// <summary>Editing of pads and the monsters on them.</summary>
[Needs(Access.Editor)]
static class Pads
{
    const int TogetherMs = 100;
    /// <summary>In place of a pad that is gone.</summary>
    public static readonly JObject Removed = [];

    static readonly Dictionary<string, string> numbers = new()
    {
        ["dblevel"] = "Level", ["dbapop"] = "apopID", ["dbagro"] = "Agro", ["dbspawncount"] = "SpawnCount",
        ["dbspawnchance"] = "SpawnChance", ["dbreaction"] = "Behavior"
    };

    [Request("GetMapSpawns"), Command("npcedit")]
    static void Send(GameWorld world, Hero hero, Request request)
    {
        if (hero.Area is not { } area) return;
        hero.SawPads = WorldClock.Now;
        var pads = world.MapPads.Of(area.Map).Select(pad => new JProperty($"{pad.Key}", pad.Value));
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

    /// <summary>Pad number and the pad as JSON.</summary>
    [Request("SavePad")]
    static void SavePad(GameWorld world, Hero hero, Request request) =>
        Edit(world, hero, request.Int(0), pads => pads.ContainsKey(request.Int(0)) ? Read(world, request.Text(1)) : null);

    [Request("AddNewPad")]
    static void AddPad(GameWorld world, Hero hero, Request request) => Edit(world, hero, null, _ => Read(world, request.Text(0)));

    /// <summary>Monster number, then pad number. A new monster appears only on servers for staff.</summary>
    [Request("AddMon")]
    static void AddMonster(GameWorld world, Hero hero, Request request) => Edit(world, hero, request.Int(1), pads =>
    {
        if (!pads.TryGetValue(request.Int(1), out var pad)) return null;
        if (!world.Data.Kinds.TryGetValue(request.Int(0), out var kind)) throw new FormatException(MapPads.Unknown(request.Text(0)));
        var being = MapPads.Record(new Creature(kind, new Spawn("", "", 0, kind.ID, 0, 0)));
        being["Staff"] = true;
        if (pad["NPCData"] is JArray beings) beings.Add(being);
        else pad["NPCData"] = new JArray(being);
        return pad;
    });

    [Request("monDelete")]
    static void RemoveMonster(GameWorld world, Hero hero, Request request) => Edit(world, hero, request.Int(1), pads =>
    {
        Find(pads, request.Int(0), request.Int(1))?.Remove();
        return pads.GetValueOrDefault(request.Int(1));
    });

    /// <summary>Who asks again, because an answer got lost, is told that it is gone too.</summary>
    [Request("padDelete")]
    static void RemovePad(GameWorld world, Hero hero, Request request) => Edit(world, hero, request.Int(0), static _ => Removed);

    /// <summary>Monster number, pad number, the direction of the player, and the new values.</summary>
    [Command("dbname", "dblevel", "dbapop", "dbsize", "dbagro", "dbspawncount", "dbspawnchance", "dbreaction", "dbstaff")]
    static void Change(GameWorld world, Hero hero, Request request)
    {
        JObject? being = null;
        string former = "";
        Edit(world, hero, request.Int(1), pads =>
        {
            being = Find(pads, request.Int(0), request.Int(1));
            if (being == null || request.Count < 4) return null;
            if (request.Cmd == "dbapop") world.MapPads.CheckDialog(request.Int(3));
            if (request.Cmd == "dbname") (former, being["Name"]) = ($"{being["Name"]}", string.Join(' ', request.Words[3..]));
            else if (request.Cmd == "dbsize")
            {
                being["scaleMin"] = request.Float(3);
                being["scaleMax"] = request.Float(request.Count > 4 ? 4 : 3);      // the tool that moves monsters sends one size
            }
            else if (request.Cmd == "dbstaff") being["Staff"] = request.Text(3) == "1";
            else being[numbers[request.Cmd]] = request.Int(3);
            return pads[request.Int(1)];
        }, () =>
        {
            if (request.Cmd == "dbname") world.NewDialogs.Rename(being!, former);
            if (request.Cmd == "dbapop") world.NewDialogs.GiveTo(being!);
        });
    }

    /// <summary>Leaves somebody without a dialog. Monster number, then pad number.</summary>
    [Command("deleteapop")]
    static void RemoveDialog(GameWorld world, Hero hero, Request request) => Edit(world, hero, request.Int(1), pads =>
    {
        if (Find(pads, request.Int(0), request.Int(1)) is not { } being) return null;
        being["apopID"] = 0;
        return pads[request.Int(1)];
    });

    /// <summary>Gives the map one more monster, where the hero stands. Before its number come his target, its pad and his facing.</summary>
    [Command("dbspawn")]
    static void Insert(GameWorld world, Hero hero, Request request)
    {
        if (world.WhyNotStored is { } why) Talking.Warn(hero, why);
        else if (hero.Area is { } area && world.Data.Kinds.TryGetValue(request.Int(3), out var kind))
        {
            var creature = Monsters.Add(world, hero, area, kind, world.MapPads.NextNumber(), hero.X, hero.Y);
            world.MapPads.Keep(area.Map, creature.MapID, MapPads.Record(area.Map, creature));
            world.WhenStored(isStored =>
            {
                if (!isStored) Monsters.Fall(area, creature, hero);
            });
        }
        else Talking.Warn(hero, MapPads.Unknown(request.Text(3)));
    }

    static JObject? Find(SortedDictionary<int, JObject> pads, int monster, int pad) =>
        (pads.GetValueOrDefault(pad)?["NPCData"] as JArray)?.OfType<JObject>()
            .FirstOrDefault(being => MapPads.Number(being["ID"]) == monster);

    /// <summary>The pad that a client has sent, or null if it is none.</summary>
    /// <exception cref="FormatException">It makes no sense; the message says why.</exception>
    static JObject? Read(GameWorld world, string text)
    {
        try
        {
            using var reader = new JsonTextReader(new StringReader(text)) { MaxDepth = 16, DateParseHandling = DateParseHandling.None };
            var pad = JObject.Load(reader);
            world.MapPads.Check(pad);
            return pad;
        }
        catch (JsonException) { return null; }
    }

    /// <summary>Changes a pad together with all that the hero changes at once, because each change makes the map load again.</summary>
    static void Edit(GameWorld world, Hero hero, int? pad, Func<SortedDictionary<int, JObject>, JObject?> make, Action? then = null)
    {
        if (hero.Area is not { } area) return;
        hero.PadEdits.Add(new(area, pad, make, then));
        if (hero.PadEdits.Count == 1) world.Clock.After(TogetherMs, () => Make(world, hero));
    }

    /// <summary>Makes all of the changes, or none if one of them is refused.</summary>
    static void Make(GameWorld world, Hero hero)
    {
        string problem = "";
        var edits = hero.PadEdits.ToList();
        hero.PadEdits.Clear();
        try
        {
            if (world.WhyNotStored is { } why) throw new FormatException(why);
            var made = new Dictionary<(Area Area, int ID), JObject>();
            foreach (var edited in edits.GroupBy(edit => edit.Area))
            {
                var pads = world.MapPads.Of(edited.Key.Map);
                foreach (var edit in edited)
                {
                    if (edit.Pad is { } changed && world.MapPads.IsNewsTo(hero.Name, MapPads.Key(edit.Area.Map, changed), hero.SawPads))
                        throw new FormatException($"Somebody has just changed pad {changed}. Please look at it, and try again.");
                    var pad = edit.Make(pads) ?? throw new FormatException("That pad cannot be changed.");
                    int id = edit.Pad ?? world.MapPads.NextNumber();
                    if (pad == Removed) pads.Remove(id);
                    else (pads[id], pad["ID"]) = (pad, id);
                    made[(edited.Key, id)] = pad;
                }
            }
            foreach (var ((area, id), pad) in made) Keep(world, hero, area, id, pad == Removed ? null : pad);
            foreach (var edit in edits) edit.Then?.Invoke();
        }
        catch (FormatException refusal) { problem = refusal.Message; }
        bool isDone = problem == "";
        world.Answer(hero, new JObject { ["Cmd"] = "EditResponse", ["success"] = isDone, ["msg"] = problem }, isDone);
    }

    /// <summary>Keeps a changed pad, and puts a monster on it again once it is on the disk.</summary>
    static void Keep(GameWorld world, Hero hero, Area area, int id, JObject? pad)
    {
        if (pad != null || world.MapPads.Of(area.Map).ContainsKey(id)) world.MapPads.Keep(area.Map, id, pad);
        world.MapPads.Note(world, MapPads.Key(area.Map, id), hero.Name);
        world.WhenStored(isStored =>
        {
            if (isStored) Monsters.Replace(area, id, pad == null ? null : world.MapPads.Draw(area.Map, id), hero);
        });
    }
}
