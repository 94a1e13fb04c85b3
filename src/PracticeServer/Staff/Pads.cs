using Newtonsoft.Json;

namespace Everglow.PracticeServer;

/// <summary>Editing of pads and the monsters on them.</summary>
static class Pads
{
    const int Editor = 60, Lever = 301;

    [Request("GetMapSpawns", Access = Editor), Command("npcedit", Access = Editor)]
    static void Send(GameWorld world, Hero hero, Request request)
    {
        if (hero.Area is not { } area) return;
        var pads = area.Creatures.Values.Where(c => c.MapID > 0).Select(c => new JProperty(c.MapID.ToString(), Pad(area, c)));
        hero.Send(new JObject { ["Cmd"] = "MapPadData", ["padData"] = new JObject(pads) });
    }

    /// <summary>Asks the client what its map looks like.</summary>
    [Command("mapgen", Access = Editor)]
    static void AskForMap(GameWorld world, Hero hero, Request request) => hero.Send(new JObject { ["Cmd"] = "mapGen" });

    [Request("mapCapture", Access = Editor)]
    static void TakeMap(GameWorld world, Hero hero, Request request)
    {
        try
        {
            var (map, footprints) = (JObject.Parse(request.Text(0)), JArray.Parse(request.Text(1)));
            Talking.Notice(hero, $"{map["mapName"]} has {map["cells"]?.Count()} cells and {footprints.Count} kinds of monsters and people.");
        }
        catch (JsonException) { Talking.Warn(hero, "The map cannot be read."); }
    }

    static JObject Pad(Area area, Creature creature)
    {
        var (kind, monster) = (creature.Kind.Being, creature.Kind.Monster);
        var being = new JObject
        {
            ["ID"] = kind.MonID, ["Level"] = creature.Level, ["Name"] = kind.strMonName, ["Subtitle"] = kind.strSubtitle,
            ["apopID"] = kind.apopID, ["scaleMin"] = kind.Scale, ["scaleMax"] = kind.Scale, ["MaxHP"] = creature.MaxHP,
            ["Exp"] = monster?.exp, ["Gold"] = monster?.gold[0], ["NoTurn"] = kind.NoTurn, ["NoMove"] = kind.NoMove,
            ["Boss"] = monster?.boss, ["Agro"] = kind.bRed, ["SkinColor"] = kind.SkinColor, ["HairColor"] = kind.HairColor,
            ["EyeColor"] = kind.EyeColor, ["BaseColor"] = kind.BaseColor, ["TrimColor"] = kind.TrimColor,
            ["AccessoryColor"] = kind.AccessoryColor, ["HairID"] = kind.HairID
        };
        return new JObject
        {
            ["ID"] = creature.MapID, ["X"] = creature.Home.X, ["Y"] = creature.Home.Y, ["MapID"] = area.Map.areaId,
            ["Frame"] = creature.Frame, ["Direction"] = creature.Direction,
            ["RequirementData"] = creature.Place.NPCRequirementData is null ? "" : creature.Requirements(), ["NPCData"] = new JArray(being)
        };
    }

    /// <summary>Pad number and the pad as JSON; changes are kept until the server ends.</summary>
    [Request("SavePad", Access = Editor)]
    static void SavePad(GameWorld world, Hero hero, Request request) =>
        Edit(hero, area => area.Creatures.GetValueOrDefault(request.Int(0)) is { } old && Put(area, old.Kind, old.Place, request.Text(1)));

    [Request("AddNewPad", Access = Editor)]
    static void AddPad(GameWorld world, Hero hero, Request request) => Edit(hero, area =>
        Put(area, world.Data.Kinds[Lever], new Spawn(area.Map.name, "Enter", area.Creatures.Keys.Max() + 1, Lever, 0, 0), request.Text(0)));

    static bool Put(Area area, Kind kind, Spawn place, string text)
    {
        JObject pad;
        try { pad = JObject.Parse(text); }
        catch (JsonException) { return false; }
        var frame = (string?)(pad["Frame"] as JValue) ?? "Enter";
        if (!area.Map.cells.ContainsKey(frame) || !IsNumber(pad["X"]) || !IsNumber(pad["Y"])) return false;
        static int? Number(JToken? value) => value?.Type == JTokenType.Integer ? (int)value : null;
        place = place with
        {
            strFrame = frame, x = (float)pad["X"]!, y = (float)pad["Y"]!, direction = Number(pad["Direction"]) ?? place.direction
        };
        if (pad["NPCData"]?.FirstOrDefault() is JObject being)
            place = place with
            {
                Level = Number(being["Level"]) ?? place.Level, intHPMax = Number(being["MaxHP"]) ?? place.intHPMax,
                apopID = Number(being["apopID"]) ?? place.apopID, strMonName = (string?)(being["Name"] as JValue) ?? place.strMonName,
                strSubtitle = (string?)(being["Subtitle"] as JValue) ?? place.strSubtitle
            };
        area.Creatures[place.MonMapID] = new Creature(kind, place);
        return true;
    }

    static bool IsNumber(JToken? value) => value?.Type is JTokenType.Float or JTokenType.Integer;

    /// <summary>Monster number, then pad number.</summary>
    [Request("AddMon", Access = Editor)]
    static void AddMonster(GameWorld world, Hero hero, Request request) => Edit(hero, area =>
    {
        if (!world.Data.Kinds.TryGetValue(request.Int(0), out var kind) || !area.Creatures.TryGetValue(request.Int(1), out var old))
            return false;
        area.Creatures[old.MapID] = new Creature(kind, new Spawn(area.Map.name, old.Frame, old.MapID, kind.ID, old.Home.X, old.Home.Y));
        return true;
    });

    [Request("monDelete", "padDelete", Access = Editor)]
    static void RemovePad(GameWorld world, Hero hero, Request request) =>
        Edit(hero, area => area.Creatures.Remove(request.Int(request.Count - 1)));

    static void Edit(Hero hero, Func<Area, bool> edit)
    {
        if (hero.Area is not { } area) return;
        var done = edit(area);
        hero.Send(new JObject { ["Cmd"] = "EditResponse", ["success"] = done, ["msg"] = done ? "" : "That pad cannot be changed." });
    }
}
