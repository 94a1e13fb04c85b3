using Newtonsoft.Json.Linq;

namespace Everglow.PracticeServer.Play;

/// <summary>Friendly fights with a companion: nobody falls below a quarter of their health.</summary>
static class Duels
{
    /// <summary>The companion steps aside, and a double that can be hit takes the place.</summary>
    public static void Start(GameWorld world, Hero companion, Hero hero)
    {
        if (hero.Area is not { } area || companion.Area != area || companion.Frame != hero.Frame || hero.Condition == Condition.Dead) return;
        var (frame, x, y) = (hero.Frame, companion.X, companion.Y);
        var aside = area.Map.Cells.Keys.FirstOrDefault(c => c != frame);
        if (aside is null) return;
        Walking.Place(world, companion, aside, "Spawn", area.Map.Pad(aside, "Spawn"), false);

        var rival = new Creature(Double(companion, world.Data), --area.LastSummoned, frame, x, y, []);
        area.Creatures[rival.MapID] = rival;
        rival.Prey = hero;
        area.TellCell(frame, new JObject { ["Cmd"] = "spawnMob", ["monBranch"] = rival.Record(world.Data), ["x"] = x, ["y"] = y, ["reload"] = false });
        world.Clock.After(60_000, () => End(world, area, rival, hero, companion));
        rival.Yields = () => End(world, area, rival, hero, companion);
    }

    static Kind Double(Hero companion, WorldData data)
    {
        var record = new JObject
        {
            ["MonID"] = companion.Uid, ["strMonName"] = companion.Name, ["strSubtitle"] = "Friendly", ["strLinkage"] = "",
            ["Level"] = companion.Level, ["intHPMax"] = companion.Stats.MaxHP,
            ["wDPS"] = 4, ["intState"] = 1, ["bRed"] = 0, ["sRace"] = "Human", ["strElement"] = "None", ["strBehave"] = "Guard", ["Scale"] = 1,
            ["reactionType"] = 1, ["apopID"] = 0,
            ["SpawnCount"] = 0, ["Gender"] = companion.Gender,
            ["equippedItems"] = new JObject(companion.Things.Values.Where(t => t.Equipped)
                .Select(t => new JProperty(data.Item[t.ID]["EquipSpot"]!.ToString(), t.ID)))
        };
        foreach (var look in companion.Look.Properties().Where(p => p.Name != "HairPrefab")) record[look.Name] = look.Value;
        // Companions fight the way mirelets do: they walk into you.
        var bump = data.Kind[101].Rules["attacks"]![0]!["steps"]!;
        return new Kind(record, new JObject
        {
            ["wander"] = new JObject { ["radius"] = 2, ["pauseMs"] = new JArray(2000, 4000), ["speed"] = 7 },
            ["attacks"] = new JArray(new JObject { ["nam"] = "Poke", ["everyMs"] = 2400, ["hrange"] = 3, ["vrange"] = 2, ["steps"] = bump.DeepClone() })
        });
    }

    static void End(GameWorld world, Area area, Creature rival, Hero hero, Hero companion)
    {
        if (!area.Creatures.Remove(rival.MapID)) return;
        rival.Condition = Condition.Dead;
        area.TellCell(rival.Frame, new JObject { ["Cmd"] = "entityDeath", ["targetString"] = rival.Target, ["HP"] = 0,
            ["efbTargetString"] = hero.Target });
        Tasks.Progress(world, hero, TaskKind.Duel, companion.Uid);
        world.Clock.After(2500, () =>
        {
            if (companion.Area != area) return;
            Walking.Place(world, companion, rival.Frame, "Custom", (rival.X, rival.Y), false);
            Talking.Emote(companion, "Em_Cheer");
        });
    }
}
