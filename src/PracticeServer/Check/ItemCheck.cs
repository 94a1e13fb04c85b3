using Newtonsoft.Json.Linq;

namespace Everglow.PracticeServer.Check;

/// <summary>Items, shops and classes.</summary>
sealed class ItemCheck(Report report, Names names, StepCheck steps)
{
    readonly WorldData data = names.Data;

    public void Run()
    {
        Items();
        Shops();
        foreach (var job in data.Class.Values) Class(job);
        var start = data.Start;
        foreach (var id in start["classItems"]!.Concat(start["equipped"]!).Select(i => (int)i)
            .Concat(((JObject)start["items"]!).Properties().Select(i => int.Parse(i.Name))).Append((int)start["quickslot"]!))
            if (!data.Item.ContainsKey(id)) report.Bad("classes.json", "start", $"there is no item {id}");
    }

    void Items()
    {
        report.Unique("items.json", "names", data.Item.Values.Select(i => (string)i["Name"]!));
        foreach (var (id, item) in data.Item)
        {
            var entry = $"{id} {item["Name"]}";
            var spot = (int)item["EquipSpot"]!;
            foreach (var key in new[] { "Bundle", "ClassParticleBundle" })
                if ((int?)item[key] is { } archive && !names.Archives.Contains(archive)) report.Bad("items.json", entry, $"there is no archive {archive}");
            if (spot is >= 2 and <= 7 && (int)item["ItemType"]! is not (43 or 45) && item["Bundle"] is null)
                report.Bad("items.json", entry, "is worn but has no picture");
            if ((int?)item["PatternID"] is { } gem && !names.Gems.Contains(gem)) report.Bad("items.json", entry, $"there is no gem {gem}");
            foreach (var gift in item["gives"] ?? new JArray())
                if (!data.Item.ContainsKey((int)gift)) report.Bad("items.json", entry, $"gives the unknown item {gift}");
            foreach (var step in item["use"]?["Nodes"] ?? new JArray()) steps.Step("items.json", entry, step, Known.Steps);
        }
        foreach (var id in data.Item.Keys.Except(Sources())) report.Bad("items.json", $"{id} {data.Item[id]["Name"]}", "nobody sells, drops, gives or wears it");
        report.Missing("kinds of item", Enumerable.Range(1, 45).Except([16, .. Enumerable.Range(36, 6)]), data.Item.Values
            .Select(i => (int)i["ItemType"]!));
        report.Missing("equip spots", Enumerable.Range(1, 11), data.Item.Values.Select(i => (int)i["EquipSpot"]!));
        report.Missing("elements", Enumerable.Range(0, 10), data.Item.Values.Select(i => (int)i["Element"]!));
    }

    IEnumerable<int> Sources() => data.Shop.Values.SelectMany(s => s["items"]!).Select(o => (int)o["ID"]!)
        .Concat(data.Kind.Values.SelectMany(k => k.Rules["drops"] ?? new JArray()).Where(d => d["ID"] is not null).Select(d => (int)d["ID"]!))
        .Concat(data.Kind.Values.SelectMany(k => (k.Record["equippedItems"] as JObject)?.Properties() ?? []).Select(worn => (int)worn.Value))
        .Concat(names.Machines.Values.Where(m => m["gives"] is not null).Select(m => (int)m["gives"]![0]!))
        .Concat(data.Quest.Values.SelectMany(q => ((JObject)q["Rewards"]!).Properties()).SelectMany(r => r.Value).Select(r => (int)r["ID"]!))
        .Concat(data.Class.Keys).Concat(data.Item.Values.SelectMany(i => i["gives"] ?? new JArray()).Select(g => (int)g))
            .Append((int)data.Tasks["RewardItemID"]!);

    void Shops()
    {
        report.Unique("shops.json", "ShopItemID", data.Shop.Values.SelectMany(s => s["items"]!).Select(o => (int)o["ShopItemID"]!));
        foreach (var shop in data.Shop.Values)
        {
            var entry = $"shop {shop["shopID"]}";
            foreach (var offer in shop["items"]!)
                foreach (var id in (offer["turnins"] ?? new JArray()).Select(t => (int)t["ItemID"]!).Append((int)offer["ID"]!)
                    .Append((int?)offer["TokID"] ?? (int)offer["ID"]!))
                    if (!data.Item.ContainsKey(id)) report.Bad("shops.json", $"{entry} offer {offer["ShopItemID"]}", $"there is no item {id}");

            var offers = shop["items"]!.Select(o => (int)o["ShopItemID"]!).ToHashSet();
            var locked = shop["lockedItems"]!.Select(l => (int)l).ToHashSet();
            var unlocks = ((JObject)shop["unlocks"]!).Properties().ToDictionary(u => int.Parse(u.Name), u => u.Value);
            var previews = ((JObject)shop["gemPreviews"]!).Properties().ToDictionary(p => int.Parse(p.Name), p => (int)p.Value);
            foreach (var id in locked.Concat(unlocks.Keys).Concat(previews.Keys).Where(id => !offers.Contains(id)))
                report.Bad("shops.json", entry, $"there is no offer {id}");
            if (!locked.SetEquals(unlocks.Keys)) report.Bad("shops.json", entry, "a locked offer never opens");
            foreach (var wants in unlocks.Values) steps.Requirement("shops.json", entry, wants, true);
            foreach (var gem in previews.Values.Where(g => !names.Gems.Contains(g))) report.Bad("shops.json", entry, $"there is no gem {gem}");
        }
    }

    void Class(JObject job)
    {
        var name = (string)job["Name"]!;
        var skills = (JObject)job["skills"]!;
        if (skills.Properties().Select(s => s.Name).Order().SequenceEqual(["0", "1", "2", "3", "4"]) is false || job["passives"]!.Count() != 3)
            report.Bad("classes.json", name, "needs five skills in slots 0 to 4 and three passives");
        if ((string?)data.Item[(int)job["item"]!]["Meta"] != job["classID"]!.ToString()) report.Bad("classes.json", name, "its item names another class");

        var known = skills.Properties().Select(s => (int)s.Value["skill"]!["id"]!).Concat((job["spare"] ?? new JArray()).Select(s => (int)s["id"]!))
            .ToHashSet();
        foreach (var slot in skills.Properties()) Skill($"{name}, {slot.Value["skill"]!["nam"]}", slot.Name, slot.Value, known);
    }

    void Skill(string entry, string slot, JToken skill, HashSet<int> known)
    {
        const string file = "classes.json";
        var held = (int)skill["skill"]!["act"]! is 3 or 4;
        foreach (var phase in new[] { "press", "again", "release", "tick", "end" })
        {
            JToken? last = null;
            foreach (var step in skill[phase] ?? new JArray())
                if (step["igai"] is { } question)
                {
                    steps.Step(file, entry, question["Response"]!, Known.Questions);
                    if (Known.AnsweredLater.Contains((string)question["Response"]!["Name"]!) != ((int)question["ReturnType"]! == 1))
                        report.Bad(file, entry, $"{question["Response"]!["Name"]}: wrong ReturnType");
                }
                else steps.Attack(file, entry, last = step["Attack"]!);
            if (phase is "press" or "release" && last is not null && (bool)last["Wait"]! == (held && phase == "press"))
                report.Bad(file, entry, $"{phase}: wrong Wait");
        }
        if (held != (skill["release"] is not null)) report.Bad(file, entry, "a held skill needs a release, others have none");
        foreach (var node in Names.Walk(skill).Where(n => n["Name"] is not null))
        {
            if (node["Slot"] is { } other && (string?)node["Name"] != "DisableSkill" && other.ToString() != slot)
                report.Bad(file, entry, $"{node["Name"]} names slot {other}");
            if (node["Skill"]?.ToString() is { } swap && swap.StartsWith('$') && !known.Contains(int.Parse(swap.Split(':')[1])))
                report.Bad(file, entry, $"there is no skill {swap}");
        }
    }
}
