using Newtonsoft.Json.Linq;

namespace Everglow.PracticeServer.Play;

/// <summary>Kinds of daily and weekly tasks, by the client's numbers.</summary>
enum TaskKind { Login, KillMonsters, KillBoss, Chat, GotoMap, GetLoot, CompleteQuest, AddFriend, Duel, UpgradeItem, CraftItem, OpenApop,
    UseSpellstone, CompletedTasks }

/// <summary>Daily and weekly tasks, and achievements.</summary>
static class Tasks
{
    public static void Send(GameWorld world, Hero hero, Request request) => hero.Send(new JObject
    {
        ["Cmd"] = "dailyTasks", ["RewardItemID"] = world.Data.Tasks["RewardItemID"], ["tasks"] = new JArray(world.Data.Tasks["tasks"]!.Select(t =>
        {
            var task = (JObject)t.DeepClone();
            var id = (int)t["TaskID"]!;
            task["CurrentQty"] = hero.TaskCounts.GetValueOrDefault(id);
            task["Completed"] = hero.TasksClaimed.Contains(id);
            task["ResetsAt"] = QuestBook.NextReset((int)t["TimeType"]!);
            return task;
        }))
    });

    public static void Progress(GameWorld world, Hero hero, TaskKind kind, int what)
    {
        if (hero.IsCompanion) return;
        foreach (var task in world.Data.Tasks["tasks"]!.Where(t => (int)t["TaskType"]! == (int)kind))
            if ((string?)task["TargetIDs"] is "*" or null || ((string)task["TargetIDs"]!).Split(',').Contains(what.ToString())) Count(hero, task);
    }

    static void Count(Hero hero, JToken task)
    {
        var (id, wanted) = ((int)task["TaskID"]!, (int)task["TargetQty"]!);
        var count = hero.TaskCounts.GetValueOrDefault(id);
        if (count >= wanted) return;
        hero.TaskCounts[id] = count + 1;
        hero.Send(new JObject { ["Cmd"] = "taskUpdate", ["TaskID"] = id, ["CurrentQty"] = count + 1, ["TargetQty"] = wanted });
    }

    public static void Claim(GameWorld world, Hero hero, Request request)
    {
        var task = world.Data.Tasks["tasks"]!.FirstOrDefault(t => (int)t["TaskID"]! == request.Int(0));
        var done = task is not null && hero.TaskCounts.GetValueOrDefault(request.Int(0)) >= (int)task["TargetQty"]!
            && hero.TasksClaimed.Add(request.Int(0));
        hero.Send(new JObject { ["Cmd"] = "taskClaim", ["TaskID"] = request.Int(0), ["Success"] = done, ["msg"] = done ? ""
            : "That is not finished yet." });
        if (!done) return;
        Growth.Earn(world, hero, (int)task!["RewardExp"]!, (int)task["RewardGold"]!, 0);
        Things.Give(world, hero, (int)world.Data.Tasks["RewardItemID"]!, (int)task["RewardAmount"]!);
        foreach (var whole in world.Data.Tasks["tasks"]!
            .Where(t => (int)t["TaskType"]! == (int)TaskKind.CompletedTasks && (int)t["TimeType"]! == (int)task["TimeType"]! && t != task))
            Count(hero, whole);
    }

    public static bool Has(Hero hero, JToken achievement) =>
        (hero.Achievements.GetValueOrDefault((string)achievement["mask"]!) & 1 << (int)achievement["index"]!) != 0;

    /// <summary>Something happened that may earn an achievement.</summary>
    public static void Earn(GameWorld world, Hero hero, string what, int which)
    {
        foreach (var achievement in world.Data.Achievements["achievements"]!
            .Where(a => a["when"]![what] is { } wanted && ((string)wanted! == "*" || (int)wanted == which)))
        {
            var count = hero.Counts[(string)achievement["id"]!] = hero.Counts.GetValueOrDefault((string)achievement["id"]!) + 1;
            if (count >= (int)achievement["target"]!) Award(hero, achievement);
        }
    }

    static void Award(Hero hero, JToken achievement)
    {
        if (Has(hero, achievement)) return;
        var mask = (string)achievement["mask"]!;
        hero.Achievements[mask] = hero.Achievements.GetValueOrDefault(mask) | 1 << (int)achievement["index"]!;
        hero.Send(new JObject { ["Cmd"] = "rNotify", ["msg"] = $"{achievement["name"]}: {achievement["description"]}" });
    }

    public static void CountOwned(GameWorld world, Hero hero)
    {
        foreach (var achievement in world.Data.Achievements["achievements"]!.Where(a => a["when"]!["spots"] is not null))
        {
            var spots = achievement["when"]!["spots"]!.Select(s => (int)s).ToList();
            if (hero.Things.Keys.Count(id => spots.Contains((int)world.Data.Item[id]["EquipSpot"]!)) >= (int)achievement["target"]!)
                Award(hero, achievement);
        }
    }
}
