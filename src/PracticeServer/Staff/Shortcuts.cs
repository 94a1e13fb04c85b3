namespace Everglow.PracticeServer;

/// <summary>What staff get, reach and finish at once, to try out the game.</summary>
[Needs(Access.Staff)]
static class Shortcuts
{
    [Command("gold")]
    static void GiveGold(GameWorld world, Hero hero, Request request) =>
        Growth.Earn(world, hero, 0, Math.Clamp(request.Int(0), 0, 1_000_000), 0);

    /// <summary>A level number, or "up"; without a word it only says the level.</summary>
    [Command("level"), Needs(Access.Tester)]
    static void SetLevel(GameWorld world, Hero hero, Request request)
    {
        if (request.Text(0) is not "up" && request.Int(0) < 1)
        {
            Talking.Notice(hero, $"You are level {hero.Level}.");
            return;
        }
        hero.Level = Math.Clamp(request.Text(0) == "up" ? hero.Level + 1 : request.Int(0), 1, world.Data.TopLevel);
        hero.Exp = 0;
        Growth.LevelUp(world, hero);
    }

    /// <summary>Item number and quantity.</summary>
    [Command("item")]
    static void GiveToSelf(GameWorld world, Hero hero, Request request)
    {
        if (world.Data.Items.ContainsKey(request.Int(0))) Things.Give(world, hero, request.Int(0), Math.Clamp(request.Int(1, 1), 1, 9999));
    }

    /// <summary>Fills the bag with equipment, each piece with a number behind its name.</summary>
    [Command("hoard")]
    static void Hoard(GameWorld world, Hero hero, Request request)
    {
        const int First = 500_000, Usual = 1000, Most = 5000;
        var (data, records) = (world.Data, new JArray());
        var kinds = data.Items.Values.Where(i => i.ID < First && i.IsWorn && i.EquipSpot != EquipSpot.Class).ToList();
        for (int i = 0; i < Math.Clamp(request.Int(0, Usual), 1, Most); i++)
        {
            var (kind, json) = (kinds[i % kinds.Count], kinds[i % kinds.Count].Copy());
            (json["ID"], json["Name"]) = (First + i, $"{kind.Name} {i / kinds.Count + 1}");
            data.Items.TryAdd(First + i, kind with { ID = First + i, Name = (string)json["Name"]!, Json = json });
            records.Add(Things.Own(world, hero, First + i, 1).Record(data));
        }
        hero.Send(new JObject { ["Cmd"] = "addItems", ["items"] = records });
    }

    /// <summary>Random equipment; the second word is the number of items.</summary>
    [Command("loot")]
    static void GiveLoot(GameWorld world, Hero hero, Request request)
    {
        var things = world.Data.Items.Values.Where(i => i.IsWorn && i.EquipSpot is not (EquipSpot.Pet or EquipSpot.Class)).ToList();
        var found = Enumerable.Range(0, Math.Clamp(request.Int(1, 1), 1, 50))
            .Select(_ => Loot.Add(world, hero, new Thing(things[Random.Shared.Next(things.Count)].ID, 0), null)).ToList();
        hero.Send(Growth.Reward(hero, items: new JArray(found)));
    }

    /// <summary>Sets a gem, chosen by its main stat, its place and its level. The last kind has no main stat.</summary>
    [Request("equipEnh")]
    static void Enhance(GameWorld world, Hero hero, Request request)
    {
        var spot = (EquipSpot)request.Int(1);
        Func<GemPattern, int>[] stats = [gem => gem.STR, gem => gem.DEX, gem => gem.WIS, gem => gem.INT];
        var stat = stats.ElementAtOrDefault(request.Int(0)) ?? (gem => gem.Power);
        var pattern = world.Data.Gems.Values.Where(gem => gem.EquipSpot == spot && gem.Level <= request.Int(2))
            .MaxBy(gem => (gem.Level, stat(gem)));
        if (pattern == null || hero.Wears(spot, world.Data) is not { } gear) Gems.Fail(hero, "It does not fit.");
        else Gems.Set(world, hero, gear, new Gem(world.NextNumber(), pattern));
    }

    /// <summary>Completes the next open objective of a quest.</summary>
    [Request("qobjective")]
    static void FinishObjective(GameWorld world, Hero hero, Request request)
    {
        if (!hero.Quests.Accepted.TryGetValue(request.Int(0), out var counts)) return;
        var quest = world.Data.Quests[request.Int(0)];
        if (quest.turnin.FirstOrDefault(o => Quests.Have(hero, o, counts) < o.Quantity) is not { } open) return;
        int missing = open.Quantity - Quests.Have(hero, open, counts);
        if (open.QOType == ObjectiveKind.Item) { Things.Give(world, hero, open.ItemID, missing); return; }
        counts[open.QOID] = open.Quantity;
        hero.Send(Growth.Reward(hero, objectives: [QuestBook.Progress(quest, open, missing)]));
    }

    [Request("clearquest", "cqstatus"), Command("qreset")]
    static void ForgetQuests(GameWorld world, Hero hero, Request request)
    {
        var ids = request.Count == 0 ? world.Data.Quests.Keys : Enumerable.Range(0, request.Count).Select(i => request.Int(i));
        foreach (int id in ids.ToList()) Quests.Forget(hero, id);
        Quests.TellBits(world, hero);
    }

    /// <summary>Finishes a task by its number.</summary>
    [Command("completetask")]
    static void FinishTask(GameWorld world, Hero hero, Request request)
    {
        if (world.Data.Tasks.tasks.FirstOrDefault(t => t.TaskID == request.Int(0)) is { } task) Tasks.Count(hero, task, task.TargetQty);
    }

    /// <summary>Heals the named player, or whoever asks.</summary>
    [Command("heal")]
    static void Heal(GameWorld world, Hero hero, Request request)
    {
        var target = hero.Area?.In(hero.Frame).FirstOrDefault(h => h.Target == request.Words.LastOrDefault()) ?? hero;
        target.HP = target.Stats.MaxHP;
        hero.Area?.TellCell(hero.Frame, Balance.Health(target));
    }

    [Request("spawnMob", "spawnMapMob")]
    static void Spawn(GameWorld world, Hero hero, Request request) =>
        Monsters.Spawn(world, hero, request.Int(0), request.Float(1), request.Float(2));

    [Command("spawn")]
    static void SpawnBeside(GameWorld world, Hero hero, Request request) =>
        Monsters.Spawn(world, hero, request.Int(0), hero.X + 4 * hero.Facing, hero.Y);

    [Command("tfer")]
    static void ToMap(GameWorld world, Hero hero, Request request) =>
        Walking.ToArea(world, hero, new Request("tfer", [hero.Name, request.Text(0), "", "Enter", "Spawn"]));
}
