/*
 * Checks that quests can be taken, done and handed in, and that tasks and achievements refer to
 * things that exist. Run starts with the objectives' IDs, sends each quest through Quest, then
 * turns to tasks and achievements. Quest in turn uses Chain for the quests before it, Offers for
 * the dialogs of its people and Objective for each goal. The methods only read the world's data
 * and the tables in Names, and put their findings into the report.
 */
using Newtonsoft.Json.Linq;

namespace Everglow.PracticeServer.Check;

/// <summary>Quests, tasks and achievements.</summary>
sealed class QuestCheck(Report report, Names names)
{
    readonly WorldData data = names.Data;

    public void Run()
    {
        // QOID must be unique across all quests together, not just within one.
        report.Unique("quests.json", "objectives", data.Quest.Values.SelectMany(q => q["turnin"]!).Select(o => (int)o["QOID"]!));
        foreach (var quest in data.Quest.Values) Quest(quest, $"{quest["QuestID"]} {quest["Name"]}");
        // The range gives 0 to 5, the same six kinds that the switch in Objective tells apart. A
        // new kind has to be added in both places.
        report.Missing("kinds of objective", Enumerable.Range(0, 6), names.Objectives.Values.Select(o => (int)o["QOType"]!));
        report.Missing("kinds of reward", ["0", "1", "2", "3"], data.Quest.Values.SelectMany(q => ((JObject)q["Rewards"]!).Properties())
            .Select(r => r.Name));
        Tasks();
        report.Unique("achievements.json", "mask and index", data.Achievements["achievements"]!.Select(a => $"{a["mask"]} {a["index"]}"));
        // An index from 0 to 31 passes. The quest or item under "when" is looked up only if it is
        // named there, so other conditions are not judged.
        foreach (var achievement in data.Achievements["achievements"]!)
            if ((int)achievement["index"]! is < 0 or > 31 || achievement["when"]!["quest"] is { } quest && !data.Quest.ContainsKey((int)quest)
                || achievement["when"]!["placed"] is { } item && !data.Item.ContainsKey((int)item))
                report.Bad("achievements.json", achievement["name"]!, "cannot be earned");
    }

    void Quest(JObject quest, string entry)
    {
        const string file = "quests.json";
        Chain(quest, entry);
        // 0 and 1 are the only faction numbers in use that pass; 2 and above are reported.
        if ((int)quest["FactionID"]! > 1) report.Bad(file, entry, "nobody has a faction");
        // Class 0 means that the quest asks for no class, so only higher numbers are looked up.
        if ((int)quest["Class"]! is > 0 and var job && !names.Kinds["classes"].Contains(job)) report.Bad(file, entry, "there is no such class");
        if (!Offers(quest["NPCID"]!, quest)) report.Bad(file, entry, $"{quest["NPCName"]} does not offer it");
        // The second person's dialog matters only for TurnInType 1. Offering and taking back are
        // recognised by the same dialog action, so Offers serves both.
        if ((int)quest["TurnInType"]! == 1 && !Offers(quest["TurnInNPCID"]!, quest))
            report.Bad(file, entry, $"{quest["TurnInNPCName"]} does not take it back");
        if ((int)quest["SagaStartDialogID"]! is > 0 and var scene && !names.Scenes.ContainsKey(scene.ToString()))
            report.Bad(file, entry, "there is no such cutscene");
        // Giver and taker must each have a spawn whose monster, map and frame all match what the
        // quest says. This holds for every TurnInType.
        foreach (var (who, map, cell) in new[] { ("NPCID", "MapName", "Frame"), ("TurnInNPCID", "TurnInMapName", "TurnInFrame") })
            if (!data.Monsters["spawns"]!.Any(s => (int)s["MonID"]! == (int)quest[who]! && (string?)s["map"] == (string?)quest[map]
                && (string?)s["strFrame"] == (string?)quest[cell]))
                report.Bad(file, entry, $"{quest[who]} does not stand in {quest[map]}/{quest[cell]}");
        foreach (var objective in quest["turnin"]!) Objective(objective, entry);
        // Rewards of all groups are put in one row. Each needs a known item and a rate above 0, at
        // most 1.
        foreach (var reward in ((JObject)quest["Rewards"]!).Properties().SelectMany(r => r.Value))
            if (!data.Item.ContainsKey((int)reward["ID"]!) || (double)reward["Rate"]! is <= 0 or > 1)
                report.Bad(file, entry, $"cannot give item {reward["ID"]}");
    }

    /// <summary>
    /// Follows prevQuest back until it is 0 or less, and compares each earlier quest with the one
    /// it started from.
    /// </summary>
    void Chain(JObject quest, string entry)
    {
        var seen = new HashSet<int>();
        // The step to the next quest indexes data.Quest directly. That works because the body
        // returns first when the ID is unknown.
        for (var id = (int)quest["prevQuest"]!; id > 0; id = (int)data.Quest[id]["prevQuest"]!)
        {
            if (!data.Quest.TryGetValue(id, out var earlier)) { report.Bad("quests.json", entry, $"there is no quest {id}"); return; }
            // Without this a circle would never end. If quest 3 follows 2, 2 follows 1 and 1
            // follows 2, the IDs seen are 2, 1 and again 2, where Add returns false.
            if (!seen.Add(id)) { report.Bad("quests.json", entry, "the chain runs in a circle"); return; }
            // Earlier quests may ask for the same level or a lower one. Each one above it gives a
            // finding of its own.
            if ((int)earlier["Level"]! > (int)quest["Level"]!) report.Bad("quests.json", entry, "asks for less than the quest before it");
        }
    }

    /// <summary>
    /// True when any node of the person's dialog, however deep, has action 7 with this quest among
    /// its targets. A person without a dialog offers nothing.
    /// </summary>
    bool Offers(JToken person, JObject quest) => names.Dialogs.TryGetValue(person.ToString(), out var dialog)
        && Names.Walk(dialog).Any(b => (int?)b["action"] == 7 && b["targets"]!.Any(t => (int)t == (int)quest["QuestID"]!));

    /// <summary>
    /// RefIDs is a list parted by commas, and QOType decides in which table its entries are looked
    /// up.
    /// </summary>
    void Objective(JToken objective, string entry)
    {
        var (refs, kind) = (((string)objective["RefIDs"]!).Split(','), (int)objective["QOType"]!);
        foreach (var what in refs)
        {
            // Kinds 0, 1 and 3 look up the number, the others the text itself. A text that is no
            // number becomes -1 instead of throwing.
            var number = int.TryParse(what, out var n) ? n : -1;
            var exists = kind switch
            {
                0 => data.Item.ContainsKey(number), 1 => names.Kinds["monsters"].Contains(number), 2 => names.Machines.ContainsKey(what),
                3 => data.Kind.ContainsKey(number), 4 => names.Dialogs.ContainsKey(what), _ => names.Scenes.ContainsKey(what)
            };
            if (!exists) report.Bad("quests.json", entry, $"{objective["Name"]}: there is nothing called {what}");
        }
        // Each machine counts once: Quantity 3 with the two machines "a,b" is reported, Quantity 2
        // passes.
        if (kind == 2 && (int)objective["Quantity"]! > refs.Length) report.Bad("quests.json", entry, $"{objective["Name"]}: there are too few machines");
        // Searches the JSON text of the first person's dialog for the command that counts this
        // objective. The closing quote belongs to the search, so that objective 12 is not
        // satisfied by "/hear 123". A missing dialog gives null, which is reported too.
        if (kind == 3 && names.Dialogs.GetValueOrDefault(refs[0])?.ToString().Contains($"/hear {objective["QOID"]}\"") != true)
            report.Bad("quests.json", entry, $"{objective["Name"]}: the dialog never says so");
    }

    void Tasks()
    {
        var tasks = data.Tasks["tasks"]!;
        if ((int)data.Tasks["RewardItemID"]! != 104072) report.Bad("tasks.json", "RewardItemID", "the client counts item 104072 as the tasks' coin");
        report.Unique("tasks.json", "TaskID", tasks.Select(t => (int)t["TaskID"]!));
        // The range gives the kinds 0 to 13.
        report.Missing("kinds of task", Enumerable.Range(0, 14), tasks.Select(t => (int)t["TaskType"]!));
        foreach (var task in tasks)
        {
            var entry = $"{task["TaskID"]} {task["Name"]}";
            // A star stands for any target and skips the lookup. Only types 2, 4 and 11 may name
            // targets; for other types each named target is reported. Types 2 and 4 need whole
            // numbers, since int.Parse throws on anything else.
            if ((string?)task["TargetIDs"] != "*")
                foreach (var target in ((string)task["TargetIDs"]!).Split(','))
                    if (!((int)task["TaskType"]! switch { 2 => names.Kinds["monsters"].Contains(int.Parse(target)),
                        4 => names.Kinds["maps"].Contains(int.Parse(target)), 11 => names.Dialogs.ContainsKey(target), _ => false }))
                        report.Bad("tasks.json", entry, $"there is nothing called {target}");
            // The count includes the task itself, which cannot help to fulfil it. With 5 tasks of
            // the same TimeType, 4 is the highest quantity that passes.
            if ((int)task["TaskType"]! == 13 && (int)task["TargetQty"]! >= tasks.Count(t => (int)t["TimeType"]! == (int)task["TimeType"]!))
                report.Bad("tasks.json", entry, "asks for more tasks than there are");
        }
    }
}
