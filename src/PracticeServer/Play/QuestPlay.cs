/*
 * Serves dialogs and cutscenes and runs a quest from acceptance to reward. Accept puts an empty
 * set of counts into hero.Quests.Accepted; kills, machines, talks, dialogs and scenes then pass
 * through Advance, which raises the counts that match. Item objectives are not counted there: Have
 * reads them from the hero's things. TurnIn checks each objective with Have, takes the items,
 * moves the quest from Accepted to Complete and hands out the rewards. Quest data in world.Data is
 * shared, so progress is kept on the hero only.
 */
using System.Net;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Everglow.PracticeServer.Play;

/// <summary>Dialogs, cutscenes and quests.</summary>
static class QuestPlay
{
    /// <summary>
    /// The order is part of the data format: an objective's QOType number is cast straight to this,
    /// so 0 is Item and 5 is Scene. Moving a name would change what existing quests ask for.
    /// </summary>
    enum Goal { Item, Kill, Machine, Listen, Dialog, Scene }

    // --- dialogs and cutscenes ---

    public static void GetDialogs(GameWorld world, Hero hero, Request request)
    {
        var found = new JObject();
        // Each word may itself be a comma list: "5,6" and "6" ask for 5 and 6 once each. At most
        // 100 different dialogs are looked up, and unknown ones are left out of the answer.
        foreach (var id in request.Words.SelectMany(w => w.Split(',')).Distinct().Take(100))
            if (world.Data.Dialogs["dialogs"]![id] is { } dialog) found[id] = dialog.ToString(Formatting.None).Replace("$images", world.Data.Images);
        hero.Send(new JObject { ["Cmd"] = "getApop", ["apopData"] = found });
    }

    public static void OpenDialog(GameWorld world, Hero hero, Request request)
    {
        // The same first word is used twice: as text to match a quest objective, and as a number
        // for the tasks.
        Advance(world, hero, Goal.Dialog, request.Text(0));
        Tasks.Progress(world, hero, TaskKind.OpenApop, request.Int(0));
        // With an owner's number the client waits to be told to open it.
        if (request.Count == 3) hero.Send(new JObject { ["Cmd"] = "OpenApop", ["ApopID"] = request.Int(0), ["MonMapID"] = request.Int(1) });
    }

    /// <summary>A cutscene as text, with its angle brackets written out.</summary>
    public static string? Scene(GameWorld world, string id) =>
        world.Data.Cutscenes["cutscenes"]![id]?.ToString(Formatting.None).Replace("<", "&lt;").Replace(">", "&gt;");

    public static void GetScene(GameWorld world, Hero hero, Request request)
    {
        // Whoever waits for a scene that nobody drew gets one that is over at once.
        var text = Scene(world, request.Text(0)) ?? """{"ID":"0","frames":[["CutToBlack"],["FadeFromBlack"]],"completeActions":[]}""";
        hero.Send(new JObject { ["Cmd"] = "getDialog", ["data"] = new JObject { ["ID"] = request.Int(0), ["JsonText"] = text } });
    }

    public static void SceneWatched(GameWorld world, Hero hero, Request request) => Advance(world, hero, Goal.Scene, request.Text(0));

    // --- quests ---

    public static JObject Record(WorldData data, int id)
    {
        // The copy is needed because the loop below replaces rewards inside the quest, and the one
        // in data serves everybody.
        var quest = (JObject)data.Quest[id].DeepClone();
        // ToList finishes the walk first, since Replace changes the very arrays that are being
        // read.
        foreach (var reward in ((JObject)quest["Rewards"]!).Properties().SelectMany(r => r.Value).Cast<JObject>().ToList())
        {
            // The item's record is the base and the reward is merged over it, so where both set a
            // field the reward's value wins.
            var item = data.ItemRecord((int)reward["ID"]!);
            item.Merge(reward);
            reward.Replace(item);
        }
        return quest;
    }

    /// <summary>
    /// Distinct matters here: a JObject throws when it gets two properties of one name. Numbers
    /// without a quest are left out.
    /// </summary>
    public static void GetQuests(GameWorld world, Hero hero, Request request) => hero.Send(new JObject
    {
        ["Cmd"] = "getQuests",
        ["quests"] = new JObject(Enumerable.Range(0, request.Count).Select(i => request.Int(i)).Distinct().Where(world.Data.Quest.ContainsKey)
            .Select(id => new JProperty(id.ToString(), Record(world.Data, id))))
    });

    public static void Accept(GameWorld world, Hero hero, Request request)
    {
        var id = request.Int(0);
        // An unknown quest or one already running is passed over in silence, so asking twice does
        // not wipe the counts. A quest the hero may not have yet is refused with a notice.
        if (!world.Data.Quest.TryGetValue(id, out var quest) || hero.Quests.Accepted.ContainsKey(id)) return;
        if (Problem(world, hero, quest) is { } problem) { Talking.Notice(hero, problem, "warning"); return; }

        hero.Quests.Accepted[id] = [];
        hero.Quests.Tracked = id;
        // Forgets which machines were used for these objectives; otherwise a quest taken a second
        // time could not count the same machine again.
        hero.Quests.Used.RemoveWhere(u => quest["turnin"]!.Any(o => (int)o["QOID"]! == u.Objective));
        hero.Send(new JObject { ["Cmd"] = "QuestAccept", ["QuestID"] = id, ["quest"] = Record(world.Data, id) });
        world.Companions.SawQuest(hero, id, false);
    }

    /// <summary>
    /// Gives the first reason against accepting, or null if there is none. The tests run from top
    /// to bottom, so a hero who fails several hears only the first.
    /// </summary>
    static string? Problem(GameWorld world, Hero hero, JObject quest)
    {
        if (((bool)quest["Once"]! || (int)quest["ResetType"]! != 0) && hero.Quests.IsDone(quest)) return "You have done that already.";
        if (hero.Level < (int)quest["Level"]!) return $"That is for level {quest["Level"]}.";
        if ((int)quest["prevQuest"]! > 0 && !hero.Quests.Complete.Contains((int)quest["prevQuest"]!)) return "Something else comes first.";
        // Points for a class are the summed Quantity of the hero's class items with that classID.
        // With RequiredCP 100, a hero whose item stands at 60 is refused, and so is one without
        // the class, whose sum is 0. A Class of 0 skips the test.
        if ((int)quest["Class"]! is > 0 and var job
            && hero.Things.Values.Where(t => world.Data.Class.TryGetValue(t.ID, out var c) && (int)c["classID"]! == job)
            .Sum(t => t.Quantity) < (int)quest["RequiredCP"]!) return $"That is for a {quest["ClassName"]} of rank {Balance.Rank((int)quest["RequiredCP"]!)}.";
        return null;
    }

    /// <summary>
    /// Item objectives follow what the hero holds now, so losing an item undoes progress. Their
    /// RefIDs must be a single number, as int.Parse throws on a list. For the rest, a missing count
    /// is 0.
    /// </summary>
    static int Have(Hero hero, JToken objective, Dictionary<int, int> counts) =>
        (Goal)(int)objective["QOType"]! == Goal.Item ? Things.Count(hero, int.Parse((string)objective["RefIDs"]!))
            : counts.GetValueOrDefault((int)objective["QOID"]!);

    /// <summary>Counts for every running quest that waits for this.</summary>
    static void Advance(GameWorld world, Hero hero, Goal goal, string what, int? only = null, bool once = false)
    {
        var news = new JArray();
        foreach (var (id, counts) in hero.Quests.Accepted)
            foreach (var objective in world.Data.Quest[id]["turnin"]!)
            {
                var number = (int)objective["QOID"]!;
                // RefIDs is a comma list and one match is enough: "12,15" counts for 12 and for
                // 15. If only is given, objectives with another number are passed over.
                if ((Goal)(int)objective["QOType"]! != goal || only is { } wanted && wanted != number
                    || !((string)objective["RefIDs"]!).Split(',').Contains(what))
                    continue;
                var count = counts.GetValueOrDefault(number);
                // The order matters: the pair goes into Used only while the objective is still
                // open. With once set, the same name counts a single time for each objective, so
                // three uses of one machine give 1, not 3.
                if (count >= (int)objective["Quantity"]! || once && !hero.Quests.Used.Add((number, what))) continue;
                counts[number] = count + 1;
                // The client adds this to what it has.
                news.Add(QuestBook.Objective(world.Data.Quest[id], number, 1));
            }
        // One message carries the news of all matching objectives; if nothing moved, nothing is
        // sent.
        if (news.Count > 0) hero.Send(Growth.Reward(hero, objectives: news));
    }

    public static void Killed(GameWorld world, Hero hero, int kind) => Advance(world, hero, Goal.Kill, kind.ToString());

    /// <summary>A person was listened to; the dialog itself says which objective that is.</summary>
    public static void Heard(GameWorld world, Hero hero, int objective)
    {
        // Finds the objective by number and passes its own RefIDs back as the name, so the name
        // test in Advance holds when that is a single name. The number goes along as well, so that
        // other objectives about the same person do not move.
        if (world.Data.Quest.Values.SelectMany(q => q["turnin"]!).FirstOrDefault(o => (int)o["QOID"]! == objective) is { } heard)
            Advance(world, hero, Goal.Listen, (string)heard["RefIDs"]!, objective);
    }

    /// <summary>The words are an objective's number, which may be 0, and the machine's name.</summary>
    public static void UseMachine(GameWorld world, Hero hero, Request request)
    {
        var name = request.Text(1);
        if (hero.Area is not { } area || world.Data.Quests["machines"]![name] is not JObject machine) return;
        // The hero must stand in the machine's map and frame, or the use counts for nothing.
        if ((string?)machine["map"] != area.Map.Name || (string?)machine["Frame"] != hero.Frame) return;

        // Progress is counted before the gift is looked at, so a machine that gives nothing, or
        // nothing yet, still moves the quest.
        Advance(world, hero, Goal.Machine, name, once: true);
        if (machine["gives"] is not { } gift) return;
        // A gift tied to a quest comes only while that quest is running and the hero holds none of
        // the item.
        if (machine["onQuest"] is { } quest && (!hero.Quests.Accepted.ContainsKey((int)quest) || Things.Count(hero, (int)gift[0]!) > 0)) return;
        if (hero.Quests.MachineAgain.GetValueOrDefault(name) > WorldClock.Now) return;
        // The wait is kept by hero and machine name. Without againMs the stored time is the
        // present, which holds nobody back.
        hero.Quests.MachineAgain[name] = WorldClock.Now + ((long?)machine["againMs"] ?? 0);
        Things.Give(world, hero, (int)gift[0]!, (int)gift[1]!);
        Tasks.Progress(world, hero, TaskKind.GetLoot, (int)gift[0]!);
    }

    public static void TurnIn(GameWorld world, Hero hero, Request request)
    {
        var (id, choice) = (request.Int(0), request.Int(1));
        if (!hero.Quests.Accepted.TryGetValue(id, out var counts)) return;
        var quest = world.Data.Quest[id];
        // The counts on the server decide, not the request. If the quest offers a list "2" to
        // choose from, the choice must also be one of its items, or the client gets a failed
        // QComp.
        var ready = quest["turnin"]!.All(o => Have(hero, o, counts) >= (int)o["Quantity"]!);
        var choices = quest["Rewards"]!["2"] as JArray;
        if (!ready || choices is not null && choices.All(r => (int)r["ID"]! != choice))
        {
            hero.Send(new JObject { ["Cmd"] = "QComp", ["ID"] = id, ["Success"] = false });
            return;
        }

        var spent = quest["turnin"]!.Where(o => (Goal)(int)o["QOType"]! == Goal.Item)
            .Select(o => (int.Parse((string)o["RefIDs"]!), (int)o["Quantity"]!)).ToArray();
        if (spent.Length > 0) Things.Lose(hero, spent);
        // The quest leaves Accepted before any reward is given, so a second request for it stops
        // at the first check.
        hero.Quests.Accepted.Remove(id);
        hero.Quests.Complete.Add(id);
        hero.Quests.Finished[id] = DateTime.UtcNow;
        if (hero.Quests.Tracked == id) hero.Quests.Tracked = 0;
        hero.Send(new JObject
        {
            ["Cmd"] = "QComp", ["ID"] = id, ["Success"] = true, ["Title"] = quest["Name"], ["Message"] = quest["EndText"],
            ["IndexType"] = quest["IndexType"],
            ["NotificationType"] = quest["NotificationType"]
        });
        hero.Send(new JObject { ["Cmd"] = "QuestRemove", ["ID"] = id });

        Growth.Earn(world, hero, (int)quest["Exp"]!, (int)quest["Gold"]!, 0);
        foreach (var (item, quantity) in Rewards(quest, choice)) Things.Give(world, hero, item, quantity);
        Tasks.Progress(world, hero, TaskKind.CompleteQuest, id);
        Tasks.Earn(world, hero, "quest", id);
        world.Companions.SawQuest(hero, id, true);
    }

    /// <summary>
    /// List "0" is given whole, "1" rolls for each reward, and "2" gives the chosen one. In "3" one
    /// roll is shared and at most one reward is won. With rates 0.5 and 0.3 and a roll of 0.6, the
    /// first fails and leaves 0.1, which wins the second; the roll is then -0.2, so later ones
    /// fail. A roll of 0.9 wins nothing.
    /// </summary>
    static IEnumerable<(int ID, int Quantity)> Rewards(JObject quest, int choice)
    {
        foreach (var (kind, list) in (JObject)quest["Rewards"]!)
        {
            var luck = Random.Shared.NextDouble();
            foreach (var reward in list!)
            {
                var rate = (double)reward["Rate"]!;
                var won = kind switch { "0" => true, "1" => Random.Shared.NextDouble() < rate, "2" => (int)reward["ID"]! == choice, _ => luck >= 0
                    && luck < rate };
                luck -= kind == "3" ? rate : 0;
                if (won) yield return ((int)reward["ID"]!, (int)reward["Quantity"]!);
            }
        }
    }

    public static void Abandon(GameWorld world, Hero hero, Request request)
    {
        // The counts live inside Accepted, so the progress goes with the quest.
        if (hero.Quests.Accepted.Remove(request.Int(0))) hero.Send(new JObject { ["Cmd"] = "QuestRemove", ["ID"] = request.Int(0) });
    }

    public static void Track(GameWorld world, Hero hero, Request request) => hero.Quests.Tracked = request.Int(0);

    /// <summary>Staff: finishes the next open objective of a quest.</summary>
    public static void FinishObjective(GameWorld world, Hero hero, Request request)
    {
        if (!hero.IsStaff || !hero.Quests.Accepted.TryGetValue(request.Int(0), out var counts)) return;
        var quest = world.Data.Quest[request.Int(0)];
        if (quest["turnin"]!.FirstOrDefault(o => Have(hero, o, counts) < (int)o["Quantity"]!) is not { } open) return;
        // The client adds what it is told, so it gets the difference: with 2 of 5 done it is sent
        // 3, while the server's count is set to 5.
        var missing = (int)open["Quantity"]! - Have(hero, open, counts);
        // An item objective is met by handing over the items, because Have looks at the hero's
        // things and not at the counts.
        if ((Goal)(int)open["QOType"]! == Goal.Item) { Things.Give(world, hero, int.Parse((string)open["RefIDs"]!), missing); return; }
        counts[(int)open["QOID"]!] = (int)open["Quantity"]!;
        hero.Send(Growth.Reward(hero, objectives: [QuestBook.Objective(quest, (int)open["QOID"]!, missing)]));
    }

    public static void ResetSaga(GameWorld world, Hero hero, Request request)
    {
        foreach (var quest in world.Data.Quest.Values.Where(q => (int)q["StorylineID"]! == request.Int(0))) Forget(hero, (int)quest["QuestID"]!);
        TellBits(world, hero);
    }

    public static void Clear(GameWorld world, Hero hero, Request request)
    {
        if (!hero.IsStaff) return;
        // A request without numbers means every quest there is.
        var ids = request.Count == 0 ? world.Data.Quest.Keys : Enumerable.Range(0, request.Count).Select(i => request.Int(i));
        foreach (var id in ids.ToList()) Forget(hero, id);
        TellBits(world, hero);
    }

    /// <summary>
    /// Wipes a quest whether done or running, and tells the client to remove it only if it was
    /// running. Callers send the quest bits once afterwards with TellBits, not for each quest.
    /// </summary>
    static void Forget(Hero hero, int id)
    {
        hero.Quests.Complete.Remove(id);
        hero.Quests.Finished.Remove(id);
        if (hero.Quests.Accepted.Remove(id)) hero.Send(new JObject { ["Cmd"] = "QuestRemove", ["ID"] = id });
    }

    static void TellBits(GameWorld world, Hero hero) => hero.Send(hero.Quests.Bits(world.Data, "updateQuestBits", "qComplete", "qComplete"));
}
