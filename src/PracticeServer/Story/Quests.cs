/*
 * Takes a hero's quests from the client's requests through acceptance and progress to the reward,
 * and describes them to the client as JSON. Accept opens an entry in hero.Quests.Accepted that
 * maps each objective's QOID to its count; Advance raises these counts when something happens in
 * the game; TurnIn compares them with the quantities asked for, removes the entry and pays.
 * Complete then opens the quests that name this one as prevQuest, while Finished lets a repeated
 * request be answered without a second reward. When client and server may disagree, the hero's
 * whole quest record is sent again.
 */
namespace Everglow.PracticeServer;

/// <summary>Quests, from accepting them to the reward.</summary>
static class Quests
{
    /// <summary>
    /// The quest must exist: Get and Accept look the number up before they come here.
    /// </summary>
    public static JObject Record(WorldData data, int id)
    {
        var quest = data.Quests[id];
        var line = data.Storylines.GetValueOrDefault(quest.StorylineID);
        var (giver, taker) = (data.Home(quest.NPCID), data.Home(quest.Taker));
        // "mumblewood/Enter" gives the map "mumblewood" and the cell "Enter". Without a place, or
        // with one that is not exactly two parts, the quest is shown where its giver stands.
        var (map, cell) = quest.place?.Split('/') is [var there, var room] ? (data.Maps[there], room) : (giver.Map, giver.Cell);
        return new JObject
        {
            ["QuestID"] = id, ["Name"] = quest.Name, ["Desc"] = quest.Desc, ["EndText"] = quest.EndText,
            ["Level"] = quest.Level, ["Gold"] = quest.Gold, ["Exp"] = quest.Exp, ["Rep"] = 0,
            ["Once"] = quest.Once, ["ResetType"] = (int)quest.ResetType, ["AutoRepeat"] = quest.AutoRepeat, ["prevQuest"] = quest.prevQuest,
            ["Class"] = quest.Class, ["ClassName"] = ClassName(data, quest), ["RequiredCP"] = quest.RequiredCP,
            ["FactionID"] = 0, ["FactionName"] = "", ["RequiredRep"] = 0, ["UpgradeOnly"] = 0,
            ["turnin"] = new JArray(quest.turnin.Select(Record)),
            ["Rewards"] = new JObject(quest.Rewards.Select(kind =>
                new JProperty(((int)kind.Key).ToString(), new JArray(kind.Value.Select(reward => Record(data, reward)))))),
            // Of those to choose from, and of those that luck chooses from, the player gets one.
            ["RewardCount"] = quest.Rewards.Sum(kind => kind.Key is RewardKind.Chosen or RewardKind.OneAtRandom ? 1 : kind.Value.Length),
            ["NPCID"] = quest.NPCID, ["ApopID"] = quest.NPCID, ["NPCName"] = giver.Being.strMonName,
            ["NPCSubtitle"] = giver.Being.strSubtitle, ["MapID"] = map.areaId, ["MapName"] = map.name, ["Frame"] = cell, ["Pad"] = "Spawn",
            ["TeleportToPad"] = "Spawn", ["TurnInNPCID"] = quest.Taker, ["TurnInNPCName"] = taker.Being.strMonName,
            ["TurnInNPCSubtitle"] = taker.Being.strSubtitle, ["TurnInMapID"] = taker.Map.areaId, ["TurnInMapName"] = taker.Map.name,
            ["TurnInFrame"] = taker.Cell, ["TurnInPad"] = "Spawn", ["TurnInType"] = (int)quest.TurnInType,
            ["AutoTurnIn"] = quest.AutoTurnIn, ["HideSpeechArrow"] = quest.HideSpeechArrow, ["QuestType"] = (int)Kind(quest, line),
            ["IndexType"] = quest.IndexType, ["NotificationType"] = quest.NotificationType, ["StorylineID"] = quest.StorylineID,
            ["storylineData"] = line == null ? null : Record(data, line), ["DialogID"] = 0, ["SagaStartDialogID"] = quest.SagaStartDialogID
        };
    }

    static JObject Record(Objective objective) => new()
    {
        ["QOID"] = objective.QOID, ["Name"] = objective.Name, ["Quantity"] = objective.Quantity, ["QOType"] = (int)objective.QOType,
        ["RefIDs"] = objective.RefIDs, ["ItemID"] = objective.ItemID
    };

    static JObject Record(WorldData data, Reward reward)
    {
        var item = data.ItemRecord(reward.ID);
        (item["Quantity"], item["Rate"], item["Hidden"]) = (reward.Quantity, reward.Rate, false);
        return item;
    }

    /// <summary>
    /// Needs at least one quest in the storyline, because quests[0] is read. The caller passes the
    /// storyline of the quest that it describes, so that quest is in the list.
    /// </summary>
    static JObject Record(WorldData data, Storyline line)
    {
        var quests = data.Quests.Values.Where(quest => quest.StorylineID == line.ID).Select(quest => quest.QuestID).ToList();
        return new()
        {
            ["ID"] = line.ID,
            ["Name"] = line.Name,
            ["MainStoryline"] = line.MainStoryline,
            ["QuestIDs"] = new JArray(quests),
            ["FirstQuestID"] = quests[0],
        };
    }

    /// <summary>
    /// The period is tested first, so a repeating quest counts as Daily even inside a storyline,
    /// and so do weekly and monthly ones.
    /// </summary>
    static QuestKind Kind(Quest quest, Storyline? line) => quest.ResetType != Period.None ? QuestKind.Daily
        : line == null ? QuestKind.SideQuest : line.MainStoryline ? QuestKind.MainStory : QuestKind.Story;

    static string ClassName(WorldData data, Quest quest) =>
        data.Classes.Values.FirstOrDefault(job => job.classID == quest.Class)?.Name ?? "";

    /// <summary>
    /// Distinct is needed because a JObject refuses a second property of the same name. Unknown
    /// numbers are left out, so a request for 5, 5 and an unknown 999 returns one quest.
    /// </summary>
    [Request("getQuests")]
    static void Get(GameWorld world, Hero hero, Request request) => hero.Send(new JObject
    {
        ["Cmd"] = "getQuests",
        ["quests"] = new JObject(Enumerable.Range(0, request.Count).Select(i => request.Int(i)).Distinct()
            .Where(world.Data.Quests.ContainsKey).Select(id => new JProperty(id.ToString(), Record(world.Data, id))))
    });

    [Request("acceptQuest")]
    static void Accept(GameWorld world, Hero hero, Request request)
    {
        int id = request.Int(0);
        if (!world.Data.Quests.TryGetValue(id, out var quest)) { Talking.Warn(hero, "There is no such quest."); return; }
        if (hero.Quests.Accepted.ContainsKey(id))
        {
            // The client does not know yet, or it would not ask. By now the quest may have come further.
            hero.Send(Accepted(world, id));
            hero.Send(hero.Quests.Record(world.Data));
            return;
        }
        // This comes after the test for an accepted quest, so a repeated request gets its answer
        // again and not a refusal.
        if (Problem(world, hero, quest) is { } problem) { Talking.Warn(hero, problem); return; }

        hero.Quests.Accepted[id] = [];
        hero.Quests.Tracked = id;
        // Advance does not count a pair that is still in UsedNow. Without this, a quest accepted
        // once more could not count the things that were used for it last time.
        foreach (var used in new[] { hero.Quests.Used, hero.Quests.UsedNow })
            used.RemoveWhere(u => quest.turnin.Any(o => o.QOID == u.Objective));
        hero.Send(Accepted(world, id));
        world.Companions.SawQuest(hero, id, false);
    }

    static JObject Accepted(GameWorld world, int id) =>
        new() { ["Cmd"] = "QuestAccept", ["QuestID"] = id, ["quest"] = Record(world.Data, id) };

    /// <summary>
    /// Returns the first reason against accepting the quest, or null if there is none.
    /// </summary>
    static string? Problem(GameWorld world, Hero hero, Quest quest)
    {
        if ((quest.Once || quest.ResetType != Period.None) && hero.Quests.IsDone(quest)) return "You have done that already.";
        if (hero.Level < quest.Level) return $"That is for level {quest.Level}.";
        // The default prevQuest of -1 means that nothing comes first. Otherwise the earlier quest
        // must be in Complete, from which Forget takes it again.
        if (quest.prevQuest > 0 && !hero.Quests.Complete.Contains(quest.prevQuest)) return "Something else comes first.";
        // The quantities of the hero's things of this class are added up and compared with
        // RequiredCP. Without such a thing the sum is 0, so any positive requirement refuses him.
        if (quest.Class > 0 && hero.Things.Values.Where(t => world.Data.Classes.GetValueOrDefault(t.ID)?.classID == quest.Class)
            .Sum(t => t.Quantity) < quest.RequiredCP)
            return $"That is for a {ClassName(world.Data, quest)} of rank {Balance.Rank(quest.RequiredCP)}.";
        return null;
    }

    /// <summary>
    /// Items are counted afresh from what the hero has, so this number falls when he loses some.
    /// The other kinds use the stored counts, where a missing entry means 0.
    /// </summary>
    public static int Have(Hero hero, Objective objective, Dictionary<int, int> counts) =>
        objective.QOType == ObjectiveKind.Item ? Things.Count(hero, objective.ItemID) : counts.GetValueOrDefault(objective.QOID);

    /// <summary>Advances all objectives of accepted quests that this event counts for.</summary>
    public static void Advance(GameWorld world, Hero hero, ObjectiveKind kind, string what, int? only = null, bool once = false)
    {
        var news = new JArray();
        bool hasCounted = false;
        foreach (var (id, counts) in hero.Quests.Accepted)
            foreach (var objective in world.Data.Quests[id].turnin)
            {
                int number = objective.QOID;
                // Goes on only if the kind fits, 'only' is null or names this objective, and
                // 'what' is one of its references.
                if (objective.QOType != kind || only is { } wanted && wanted != number || !objective.Refs.Contains(what)) continue;
                int count = counts.GetValueOrDefault(number);
                // The order matters: UsedNow.Add runs only while the objective still needs
                // something, so a full one does not mark the thing as used. Add returns false for
                // a pair already there, and the event then counts as old.
                if (count >= objective.Quantity || once && !hero.Quests.UsedNow.Add((number, what)))
                {
                    hasCounted = true;
                    continue;
                }
                if (once) hero.Quests.Used.Add((number, what));
                // This changes the inner dictionary only. Adding a quest to Accepted inside these
                // loops would break the enumeration.
                counts[number] = count + 1;
                // The client adds this number to its own count.
                news.Add(QuestBook.Progress(world.Data.Quests[id], objective, 1));
            }
        if (news.Count > 0) hero.Send(Growth.Reward(hero, objectives: news));
        // Who does it again may have missed that it has counted already.
        else if (hasCounted) hero.Send(hero.Quests.Record(world.Data));
    }

    /// <summary>Sent by a dialog when the player has listened to it; the word is the number of the objective.</summary>
    [Command("hear")]
    static void Hear(GameWorld world, Hero hero, Request request)
    {
        // 'only' keeps other objectives that name the same person from advancing too. RefIDs is
        // passed as a whole and compared with its separate parts, so a Listen objective must have
        // a single reference. If the number belongs to another kind of objective, Advance passes
        // over it.
        if (world.Data.Quests.Values.SelectMany(q => q.turnin).FirstOrDefault(o => o.QOID == request.Int(0)) is { } heard)
            Advance(world, hero, ObjectiveKind.Listen, heard.RefIDs, heard.QOID);
    }

    [Request("tryQuestComplete")]
    static void TurnIn(GameWorld world, Hero hero, Request request)
    {
        var (id, choice) = (request.Int(0), request.Int(1));
        if (!hero.Quests.Accepted.TryGetValue(id, out var counts))
        {
            // The answer to the first request may have been lost.
            if (hero.Quests.Finished.ContainsKey(id)) TellComplete(hero, world.Data.Quests[id]);
            else hero.Send(new JObject { ["Cmd"] = "QComp", ["ID"] = id, ["Success"] = false });
            return;
        }
        var quest = world.Data.Quests[id];
        // If the quest has rewards to choose from, the choice must be one of them; otherwise it is
        // ignored. Nothing has been taken or given up to this point, so a refusal leaves the quest
        // as it was.
        if (quest.turnin.Any(o => Have(hero, o, counts) < o.Quantity)
            || quest.Rewards.TryGetValue(RewardKind.Chosen, out var choices) && choices.All(r => r.ID != choice))
        {
            hero.Send(new JObject { ["Cmd"] = "QComp", ["ID"] = id, ["Success"] = false });
            // The client may have counted wrongly.
            hero.Send(hero.Quests.Record(world.Data));
            return;
        }

        var spent = quest.turnin.Where(o => o.QOType == ObjectiveKind.Item).Select(o => (o.ItemID, o.Quantity)).ToArray();
        if (spent.Length > 0) Things.Lose(hero, spent);
        // From here on the quest is no longer accepted, so a second request ends in the branch
        // above, which repeats the message but pays nothing.
        hero.Quests.Accepted.Remove(id);
        hero.Quests.Complete.Add(id);
        (hero.Quests.Finished[id], hero.Quests.Last) = (DateTime.UtcNow, (id, WorldClock.Now));
        if (hero.Quests.Tracked == id) hero.Quests.Tracked = 0;
        TellComplete(hero, quest);

        Growth.Earn(world, hero, quest.Exp, quest.Gold, 0);
        foreach (var (kind, item, quantity) in Rewards(quest, choice))
        {
            Things.Give(world, hero, item, quantity);
            // The client's page shows only what was certain.
            if (kind is RewardKind.Rolled or RewardKind.OneAtRandom)
                Talking.Notice(hero, $"You have also received {world.Data.Items[item].Name}.");
        }
        Tasks.Progress(world, hero, TaskKind.CompleteQuest, id);
        Achievements.Earn(world, hero, feat => feat.quest, id);
        world.Companions.SawQuest(hero, id, true);
    }

    /// <summary>
    /// Also repeats the answer for a finished quest, so it must only send messages and change
    /// nothing.
    /// </summary>
    static void TellComplete(Hero hero, Quest quest)
    {
        hero.Send(new JObject
        {
            ["Cmd"] = "QComp", ["ID"] = quest.QuestID, ["Success"] = true, ["Title"] = quest.Name, ["Message"] = quest.EndText,
            ["IndexType"] = quest.IndexType, ["NotificationType"] = quest.NotificationType
        });
        hero.Send(new JObject { ["Cmd"] = "QuestRemove", ["ID"] = quest.QuestID });
    }

    /// <summary>
    /// The draws are made while the caller enumerates, so the result must be gone through only
    /// once: a second pass would draw again.
    /// </summary>
    static IEnumerable<(RewardKind Kind, int ID, int Quantity)> Rewards(Quest quest, int choice)
    {
        foreach (var (kind, list) in quest.Rewards)
        {
            // One draw for the whole list, used only by OneAtRandom. Rolled draws anew for each
            // reward, so several of those can be won, or none.
            double luck = Random.Shared.NextDouble();
            foreach (var reward in list)
            {
                bool won = kind switch
                {
                    RewardKind.Certain => true, RewardKind.Rolled => Random.Shared.NextDouble() < reward.Rate,
                    RewardKind.Chosen => reward.ID == choice, _ => luck >= 0 && luck < reward.Rate
                };
                // Must follow the test above. With rates 0.5, 0.3 and 0.2 and luck 0.6, the first
                // fails and leaves 0.1, the second wins and leaves -0.2, and below zero no later
                // one can win. Rates that add up to less than 1 leave a chance of nothing.
                if (kind == RewardKind.OneAtRandom) luck -= reward.Rate;
                if (won) yield return (kind, reward.ID, reward.Quantity);
            }
        }
    }

    /// <summary>
    /// The counts go with the entry, so accepting the quest again starts from nothing. If it was
    /// not accepted, no answer is sent.
    /// </summary>
    [Request("qabandon")]
    static void Abandon(GameWorld world, Hero hero, Request request)
    {
        if (hero.Quests.Accepted.Remove(request.Int(0))) hero.Send(new JObject { ["Cmd"] = "QuestRemove", ["ID"] = request.Int(0) });
    }

    [Request("trackQuest")]
    static void Track(GameWorld world, Hero hero, Request request) => hero.Quests.Tracked = request.Int(0);

    [Request("resetsaga")]
    static void ResetSaga(GameWorld world, Hero hero, Request request)
    {
        foreach (var quest in world.Data.Quests.Values.Where(q => q.StorylineID == request.Int(0))) Forget(hero, quest.QuestID);
        TellBits(world, hero);
    }

    /// <summary>
    /// Tells the client only about a quest that was still accepted. The caller must send the
    /// changed completions with TellBits, as ResetSaga does once after its loop.
    /// </summary>
    public static void Forget(Hero hero, int id)
    {
        hero.Quests.Complete.Remove(id);
        hero.Quests.Finished.Remove(id);
        if (hero.Quests.Accepted.Remove(id)) hero.Send(new JObject { ["Cmd"] = "QuestRemove", ["ID"] = id });
    }

    public static void TellBits(GameWorld world, Hero hero) =>
        hero.Send(hero.Quests.Bits(world.Data, "updateQuestBits", "qComplete", "qComplete"));
}
