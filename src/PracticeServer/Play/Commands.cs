using Newtonsoft.Json.Linq;

namespace Everglow.PracticeServer.Play;

/// <summary>Typed commands that the server runs.</summary>
static class Commands
{
    /// <summary>The command's name, then its words.</summary>
    public static void Run(GameWorld world, Hero hero, Request request)
    {
        var name = request.Text(0).ToLowerInvariant();
        var known = world.Data.Chat["commands"]!.FirstOrDefault(c => (string)c["name"]! == name || c["aliases"]!.Any(a => (string)a! == name));
        if (known is not null && (int)known["access"]! > hero.Access) { Talking.Notice(hero, "You need more keys for that.", "warning"); return; }

        var number = request.Int(1);
        switch ((string?)known?["name"] ?? name)
        {
            case "hear": QuestPlay.Heard(world, hero, number); break;
            case "time": Talking.Notice(hero, $"It is evening. The clock says {DateTime.UtcNow:HH:mm}, but the clock is new here."); break;
            case "who": Talking.Notice(hero, "About: " + string.Join(", ", world.Heroes.Values
                .Select(h => $"{h.Name} ({h.Area?.Map.Record["DisplayName"]})"))); break;
            case "help": Talking.Notice(hero, Help(world, hero)); break;
            case "roll": hero.Area?.TellCell(hero.Frame, Dice(hero, number > 1 ? Math.Min(number, 1_000_000) : 6)); break;
            case "stuck": Walking.ToArea(world, hero, new Request("tfer", [hero.Name, "tallowby", "", "Enter", "Spawn"])); break;
            case "duel":
                if (world.Find(request.Text(1)) is { IsCompanion: true } friend) Duels.Start(world, friend, hero);
                else Talking.Notice(hero, "Tobin will duel anybody. The others are busy standing.");
                break;
            case "npcedit": StaffWork.Pads(world, hero, request); break;
            case "report": Talking.Notice(hero, "Thank you. Marla will have a word with them."); break;
            case "gold": Growth.Earn(world, hero, 0, Math.Clamp(number, 0, 1_000_000), 0); break;
            case "item": if (world.Data.Item.ContainsKey(number)) Things.Give(world, hero, number, Math.Clamp(request.Int(2, 1), 1, 9999)); break;
            case "loot": Loot(world, hero, Math.Clamp(request.Int(2, 1), 1, 50)); break;
            case "spawn": Monsters.Spawn(world, hero, number, hero.X + 4 * hero.Facing, hero.Y); break;
            case "heal": Heal(hero, request.Text(request.Count - 1)); break;
            case "level": Level(world, hero, request.Text(1), number); break;
            case "tfer": Walking.ToArea(world, hero, new Request("tfer", [hero.Name, request.Text(1), "", "Enter", "Spawn"])); break;
            case "completetask": Finish(world, hero, number); break;
            case "qreset": QuestPlay.Clear(world, hero, new Request("clearquest", request.Words[1..])); break;
            default:
                world.Log.Once($"The practice world does not run the command '{name}' yet.");
                Talking.Notice(hero, $"/{name} does nothing here yet.");
                break;
        }
    }

    /// <summary>What is worth knowing: the usual commands, which the client has by itself, the emotes, and those of this world.</summary>
    static string Help(GameWorld world, Hero hero)
    {
        static string Words(IEnumerable<JToken> all, string name) => string.Join(" ", all.Select(one => "/" + ((string)one[name]!).TrimStart('/')));
        var here = world.Data.Chat["commands"]!.Where(c => (string)c["cat"]! == "Practice" && (int)c["access"]! <= hero.Access);
        return $"Talk: /w /r /p /g /s /ignore\nTravel: /join /goto /summon /house\nMove: {Words(world.Data.Chat["emotes"]!, "slashCommand")}\nHere: {Words(here, "name")}";
    }

    static JObject Dice(Hero hero, int sides) => new()
    {
        ["Cmd"] = "chatm", ["msg"] = $"{hero.Name} rolls {Random.Shared.Next(1, sides + 1)} of {sides}.", ["Name"] = "", ["channel"] = "server"
    };

    static void Loot(GameWorld world, Hero hero, int count)
    {
        var things = world.Data.Item.Values.Where(i => (int)i["EquipSpot"]! is >= 2 and <= 4 or 7 && (int)i["ItemType"]! is not (43 or 45)).ToList();
        var found = new JArray();
        for (; count > 0; count--)
        {
            var thing = new Thing((int)things[Random.Shared.Next(things.Count)]["ID"]!, 0);
            found.Add(Things.LootRecord(Things.AddLoot(world, hero, thing, null), (thing, null), world.Data));
        }
        hero.Send(Growth.Reward(hero, items: found));
    }

    static void Heal(Hero hero, string target)
    {
        var whom = hero.Area?.In(hero.Frame).FirstOrDefault(h => h.Target == target) ?? hero;
        whom.HP = whom.Stats.MaxHP;
        hero.Area?.TellCell(hero.Frame, Balance.Health(whom));
    }

    static void Level(GameWorld world, Hero hero, string word, int number)
    {
        if (hero.Access < 40) return;
        hero.Level = Math.Clamp(word == "up" ? hero.Level + 1 : number, 1, world.Data.TopLevel);
        hero.Exp = 0;
        Growth.LevelUp(world, hero);
    }

    static void Finish(GameWorld world, Hero hero, int id)
    {
        if (world.Data.Tasks["tasks"]!.FirstOrDefault(t => (int)t["TaskID"]! == id) is not { } task) return;
        hero.TaskCounts[id] = (int)task["TargetQty"]!;
        hero.Send(new JObject { ["Cmd"] = "taskUpdate", ["TaskID"] = id, ["CurrentQty"] = task["TargetQty"], ["TargetQty"] = task["TargetQty"] });
    }
}
