using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Everglow.PracticeServer.Play;

/// <summary>What the staff's tools ask for: pads and who stands on them, records, hit areas and threat.</summary>
static class StaffWork
{
    const int Editor = 60;

    // --- pads ---

    public static void Pads(GameWorld world, Hero hero, Request request)
    {
        if (hero.Access < Editor || hero.Area is not { } area) return;
        hero.Send(new JObject { ["Cmd"] = "MapPadData",
            ["padData"] = new JObject(area.Creatures.Values.Where(c => c.MapID > 0).Select(c => new JProperty(c.MapID.ToString(), Pad(area, c)))) });
    }

    static JObject Pad(Area area, Creature creature)
    {
        var record = creature.Kind.Record;
        var being = new JObject
        {
            ["ID"] = creature.Kind.ID, ["Level"] = creature.Level, ["Name"] = creature.Kind.Name, ["Subtitle"] = record["strSubtitle"],
            ["apopID"] = record["apopID"],
            ["scaleMin"] = record["Scale"], ["scaleMax"] = record["Scale"], ["MaxHP"] = creature.MaxHP, ["Exp"] = creature.Kind.Rules["exp"],
            ["Gold"] = creature.Kind.Rules["gold"]?[0],
            ["NoTurn"] = record["NoTurn"], ["NoMove"] = record["NoMove"], ["Boss"] = creature.Kind.Rules["boss"], ["Agro"] = record["bRed"]
        };
        foreach (var look in new[] { "SkinColor", "HairColor", "EyeColor", "BaseColor", "TrimColor", "AccessoryColor", "HairID" })
            being[look] = record[look];
        return new JObject
        {
            ["ID"] = creature.MapID, ["X"] = creature.Home.X, ["Y"] = creature.Home.Y, ["MapID"] = area.Map.ID, ["Frame"] = creature.Frame,
            ["Direction"] = creature.Direction,
            ["RequirementData"] = creature.Place["NPCRequirementData"]?.ToString(Formatting.None) ?? "", ["NPCData"] = new JArray(being)
        };
    }

    /// <summary>Pad number and the pad as text; changes last until the server ends.</summary>
    public static void SavePad(GameWorld world, Hero hero, Request request) =>
        Edit(hero, area => area.Creatures.GetValueOrDefault(request.Int(0)) is { } old && Put(area, request.Int(0), old.Kind, old.Place, request.Text(1)));

    public static void AddPad(GameWorld world, Hero hero, Request request) => Edit(hero, area =>
    {
        var kind = world.Data.Kind[301];
        return Put(area, area.Creatures.Keys.Max() + 1, kind, [], request.Text(0));
    });

    static bool Put(Area area, int id, Kind kind, JObject place, string text)
    {
        JObject pad;
        try { pad = JObject.Parse(text); }
        catch (JsonException) { return false; }
        place = (JObject)place.DeepClone();
        if (pad["Direction"] is { Type: JTokenType.Integer } direction) place["direction"] = direction;
        if (pad["NPCData"]?.FirstOrDefault() is JObject being)
            foreach (var (from, to) in new[] { ("Level", "Level"), ("MaxHP", "intHPMax"), ("Name", "strMonName"), ("Subtitle", "strSubtitle"),
                ("apopID", "apopID") })
                if (being[from] is JValue value) place[to] = value;
        var frame = (string?)(pad["Frame"] as JValue) ?? "Enter";
        if (!area.Map.Cells.ContainsKey(frame) || !IsNumber(pad["X"]) || !IsNumber(pad["Y"])) return false;
        area.Creatures[id] = new Creature(kind, id, frame, (float)pad["X"]!, (float)pad["Y"]!, place);
        return true;
    }

    static bool IsNumber(JToken? value) => value?.Type is JTokenType.Float or JTokenType.Integer;

    /// <summary>Monster number, then pad number.</summary>
    public static void AddMonster(GameWorld world, Hero hero, Request request) => Edit(hero, area =>
    {
        if (!world.Data.Kind.TryGetValue(request.Int(0), out var kind) || !area.Creatures.TryGetValue(request.Int(1), out var old)) return false;
        area.Creatures[old.MapID] = new Creature(kind, old.MapID, old.Frame, old.Home.X, old.Home.Y, []);
        return true;
    });

    public static void RemovePad(GameWorld world, Hero hero, Request request) => Edit(hero, area => area.Creatures.Remove(request.Int(request.Count - 1)));

    static void Edit(Hero hero, Func<Area, bool> edit)
    {
        if (hero.Access < Editor || hero.Area is not { } area) return;
        var done = edit(area);
        hero.Send(new JObject { ["Cmd"] = "EditResponse", ["success"] = done, ["msg"] = done ? "" : "That pad cannot be changed." });
    }

    // --- maps and caches ---

    public static void ReloadMap(GameWorld world, Hero hero, Request request)
    {
        if (!hero.IsStaff || hero.Area is not { } area) return;
        foreach (var other in area.Heroes.Where(h => h.Line is not null))
        {
            other.Settled = false;
            other.Send(new JObject { ["Cmd"] = "reloadmap", ["mapname"] = area.Map.Name, ["data"] = Records.AreaJoin(other, area, world.Data, true) });
        }
    }

    public static void ClearDialogs(GameWorld world, Hero hero, Request request) => Reloaded(hero, "apop");

    public static void ClearItems(GameWorld world, Hero hero, Request request) => Reloaded(hero, "item");

    static void Reloaded(Hero hero, string what)
    {
        if (hero.IsStaff) hero.Send(new JObject { ["Cmd"] = "cacheReloaded", ["rType"] = what });
    }

    public static void Branch(GameWorld world, Hero hero, Request request)
    {
        if (hero.Area?.Creatures.GetValueOrDefault(request.Int(0)) is { } creature)
            hero.Send(new JObject { ["Cmd"] = "getMonBranch", ["template"] = creature.Record(world.Data) });
    }

    // --- what the server sees ---

    public static void HitAreas(GameWorld world, Hero hero, Request request)
    {
        if (!hero.IsStaff || hero.Area is not { } area) return;
        static JObject Entry(string target, float x, float y) => new() { ["ts"] = target, ["x"] = x, ["y"] = y, ["halfW"] = 0.8f, ["halfH"] = 0.4f };
        hero.Send(new JObject
        {
            ["Cmd"] = "hitboxes", ["entries"] = new JArray(area.In(hero.Frame).Select(h => Entry(h.Target, h.X, h.Y))
                .Concat(area.Creatures.Values.Where(c => c.Frame == hero.Frame && c.Condition != Condition.Dead).Select(c => Entry(c.Target, c.X, c.Y))))
        });
        Threat(world, hero, true);
    }

    public static void Hate(GameWorld world, Hero hero, Request request)
    {
        if (hero.IsStaff) Threat(world, hero, request.Text(0) == "1");
    }

    static void Threat(GameWorld world, Hero hero, bool on) => hero.Send(new JObject
    {
        ["Cmd"] = "hateTable", ["on"] = on, ["mons"] = new JArray((hero.Area?.Creatures.Values.AsEnumerable() ?? [])
            .Where(c => on && c.Frame == hero.Frame && c.Hate.Count > 0).Select(c => new JObject
        {
            ["ts"] = c.Target, ["tgt"] = c.Prey?.Uid
                ?? 0, ["rows"] = new JArray(c.Hate.Select(h => new JObject { ["i"] = h.Key, ["n"] = world.Find(h.Key)?.Name
                ?? "", ["t"] = h.Value, ["f"] = false }))
        }))
    });
}
