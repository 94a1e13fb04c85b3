/*
 * Looks for places and beings that lead nowhere: maps, cells, exits, aliases, kinds of monsters
 * and people, spawns and machines. Run goes through them in that order and then compares what the
 * data uses with the lists in Known. Lookups go through the tables in Names, while StepCheck,
 * shared by its caller, judges attack steps, monster questions and spawn requirements. Nothing is
 * returned; findings gather in the report, and a finding seldom stops the checks that follow it.
 */
using Newtonsoft.Json.Linq;

namespace Everglow.PracticeServer.Check;

/// <summary>Maps, monsters, people and where they stand.</summary>
sealed class PlaceCheck(Report report, Names names, StepCheck steps)
{
    readonly WorldData data = names.Data;

    public void Run()
    {
        Maps();
        foreach (var kind in data.Kind.Values) Being(kind);
        Spawns();
        foreach (var (name, machine) in names.Machines)
        {
            // Cells are keyed as map/frame, so a machine on map town in frame Inn is looked up as
            // town/Inn.
            if (!names.Cells.ContainsKey($"{machine["map"]}/{machine["Frame"]}")) report.Bad("quests.json", $"machine {name}", "stands in no cell");
            // A machine without "gives" passes. With it, the first element of the array is taken
            // as the item's ID.
            if (machine["gives"] is { } gift && !data.Item.ContainsKey((int)gift[0]!))
                report.Bad("quests.json", $"machine {name}", "gives an unknown item");
        }
        // The list is built once because the three checks below each go through it.
        var all = Names.Walk(data.Monsters).Concat(Names.Walk(data.Classes)).ToList();
        // Items are walked here too, since steps may stand in them as well. Nodes without a name
        // count as an empty text.
        report.Missing("steps of attacks", Known.Steps.Keys, all.Concat(Names.Walk(data.Items)).Select(n => n["Name"]?.ToString() ?? ""));
        report.Missing("questions to the player's client", Known.Questions.Keys, all.Where(n => n["igai"] is not null)
            .Select(n => (string)n["igai"]!["Response"]!["Name"]!));
        // Range is taken out of the wanted questions, so data that never asks it is not reported.
        report.Missing("questions about monsters", Known.MonsterQuestions.Keys.Where(q => q != "Range"), all.Where(n => n["MonReq"] is not null)
            .Select(n => (string)n["MonReq"]!["Name"]!));
    }

    void Maps()
    {
        // Collects the cells that something leads to. An exit such as town/Inn@Left gives
        // town/Inn, and a dialog node with action 9 and strData town,Inn,Left gives the same. Each
        // map's Enter is added by hand, because no exit has to name it.
        var reached = data.Places["maps"]!.SelectMany(m => ((JObject)m["cells"]!).Properties()).SelectMany(c => c.Value["exits"]!)
            .Select(e => ((string)e!).Split('@')[0])
            .Concat(Names.Walk(data.Dialogs).Where(b => (int?)b["action"] == 9).Select(b => string.Join('/', ((string)b["strData"]!).Split(',')[..2])))
            .Concat(data.Maps.Keys.Select(m => m + "/Enter")).ToHashSet();
        foreach (var map in data.Maps.Values)
        {
            if (!names.Archives.Contains((int)map.Record["Bundle"]!)) report.Bad("places.json", map.Name, "has no archive");
            // Place returns null when cell and pad exist and otherwise the text of the problem, so
            // here a text means failure. The text itself is replaced by a clearer one.
            if (names.Place(map.Name + "/Enter", "Spawn") is not null) report.Bad("places.json", map.Name, "needs a cell Enter with a pad Spawn");
            foreach (var cell in ((JObject)map.Record["cells"]!).Properties())
            {
                // A cell passes once any exit or dialog names it. No path is followed from Enter.
                if (!reached.Contains($"{map.Name}/{cell.Name}")) report.Bad("places.json", $"{map.Name}/{cell.Name}", "there is no way in");
                // Each exit must have the form cell@pad, because exit[1] throws when there is no
                // '@'.
                foreach (var exit in cell.Value["exits"]!.Select(e => ((string)e!).Split('@')))
                    if (names.Place(exit[0], exit[1]) is { } problem) report.Bad("places.json", $"{map.Name}/{cell.Name}", problem);
            }
        }
        // Aliases keep the same cell@pad form as exits, and their targets must exist too.
        foreach (var alias in ((JObject)data.Places["aliases"]!).Properties())
            if (names.Place(((string)alias.Value!).Split('@')[0], ((string)alias.Value!).Split('@')[1]) is { } problem)
                report.Bad("places.json", alias.Name, problem);
    }

    /// <summary>
    /// Archive, dialog, clothes and drops are checked for each kind, attacks only for those that
    /// fight.
    /// </summary>
    void Being(Kind kind)
    {
        const string file = "monsters.json";
        if (kind.Record["Bundle"] is { } archive && !names.Archives.Contains((int)archive)) report.Bad(file, kind.Name, "there is no such archive");
        // A missing apopID or one of 0 means that the kind has no dialog, so only numbers above 0
        // are looked up.
        if ((int?)kind.Record["apopID"] is > 0 and var dialog && !names.Dialogs.ContainsKey(dialog.ToString()!))
            report.Bad(file, kind.Name, "has nothing to say");
        // The property's name is the spot and its value the item's ID. The item must exist and its
        // own EquipSpot must be the same spot. A kind without equippedItems yields an empty list.
        foreach (var worn in (kind.Record["equippedItems"] as JObject)?.Properties() ?? [])
            if (!data.Item.TryGetValue((int)worn.Value, out var item) || item["EquipSpot"]!.ToString() != worn.Name)
                report.Bad(file, kind.Name, $"cannot wear {worn.Value} there");
        // The rate is a chance above 0 and up to 1: 0 is reported, 1 passes. ID and PatternID are
        // both optional and are looked up only where they are present.
        foreach (var drop in kind.Rules["drops"] ?? new JArray())
            if ((double)drop["rate"]! is <= 0 or > 1 || drop["ID"] is { } id && !data.Item.ContainsKey((int)id)
                || drop["PatternID"] is { } gem && !names.Gems.Contains((int)gem))
                report.Bad(file, kind.Name, $"drops {drop}");
        // This must stay ahead of the lines below, which take it for granted that "attacks"
        // exists.
        if (!kind.Fights) return;

        if (kind.Rules["attacks"]!.Count() < 2) report.Bad(file, kind.Name, "needs two attacks");
        // A step either asks a question in MonReq or strikes with Attack. One without MonReq must
        // therefore have an Attack.
        foreach (var attack in kind.Rules["attacks"]!)
            foreach (var step in attack["steps"]!)
                if (step["MonReq"] is { } question) steps.Step(file, $"{kind.Name}, {attack["nam"]}", question, Known.MonsterQuestions);
                else steps.Attack(file, $"{kind.Name}, {attack["nam"]}", step["Attack"]!);
    }

    void Spawns()
    {
        var spawns = data.Monsters["spawns"]!;
        // MonMapID has to be unique only within its map: "town 1" and "forest 1" may stand side by
        // side.
        report.Unique("monsters.json", "spawns", spawns.Select(s => $"{s["map"]} {s["MonMapID"]}"));
        foreach (var spawn in spawns)
        {
            var entry = $"spawn {spawn["map"]} {spawn["MonMapID"]}";
            if (!data.Kind.ContainsKey((int)spawn["MonID"]!)) report.Bad("monsters.json", entry, $"there is no monster {spawn["MonID"]}");
            if (!names.Cells.ContainsKey($"{spawn["map"]}/{spawn["strFrame"]}"))
                report.Bad("monsters.json", entry, $"there is no cell {spawn["strFrame"]}");
            // The limits themselves are allowed: x from -30 to 30, y from -17 to -2.
            if ((float)spawn["x"]! is < -30 or > 30 || (float)spawn["y"]! is < -17 or > -2) report.Bad("monsters.json", entry, "stands off the ground");
            // True chooses the JSON form of a requirement, which needs Operator and FailMessage.
            foreach (var wants in spawn["NPCRequirementData"] ?? new JArray()) steps.Requirement("monsters.json", entry, wants, true);
        }
        // The opposite of the check for unknown monsters above: each kind must be used by at least
        // one spawn.
        foreach (var id in data.Kind.Keys.Except(spawns.Select(s => (int)s["MonID"]!))) report.Bad("monsters.json", data.Kind[id].Name, "stands nowhere");
    }
}
