/*
 * Runs a duel against a creature that copies the companion, while the companion itself waits in
 * another cell. Start sets this up and begins a watch that repeats every second. The duel ends
 * through the creature's Yields or through that watch, and both lead to End. IsDueling stays set
 * from Start until the delayed step in End, which brings the companion back.
 */
namespace Everglow.PracticeServer;

/// <summary>Friendly duels with a companion, in which nobody dies: the player loses when down to a quarter of the health.</summary>
static class Duels
{
    const int Mirelet = 101, LongestMs = 60_000;

    [Command("duel")]
    static void Ask(GameWorld world, Hero hero, Request request)
    {
        if (world.Find(request.Text(0)) is { IsCompanion: true } friend) Start(world, friend, hero);
        else Talking.Notice(hero, "Tobin and Wrenna will duel anybody. The others are busy standing.");
    }

    public static void TellBusy(Hero hero, Hero companion) => Talking.Notice(hero, $"{companion.Name} is busy with a duel.");

    /// <summary>Moves the companion to another cell and puts a copy in its place that can be attacked.</summary>
    public static void Start(GameWorld world, Hero companion, Hero hero)
    {
        // The area is kept for the whole duel, so a later change of the hero's area counts as
        // leaving.
        if (hero.Area is not { } area || hero.Condition == Condition.Dead) return;
        if (companion.IsDueling) { TellBusy(hero, companion); return; }
        if (companion.Area != area || companion.Frame != hero.Frame)
        {
            Talking.Notice(hero, $"{companion.Name} is not here.");
            return;
        }
        // Read before the companion is moved, because its copy appears at this position.
        var (frame, x, y) = (hero.Frame, companion.X, companion.Y);
        // Best where nobody sees him stand about.
        string? aside = area.Map.cells.Keys.Where(c => c != frame).MinBy(c => area.In(c).Count());
        // On a map with a single cell there is nowhere to go, so no duel starts; nothing has been
        // changed yet.
        if (aside == null) return;
        companion.IsDueling = true;
        Walking.Place(world, companion, aside, "Spawn", area.Map.Pad(aside, "Spawn"), false);

        // Counting down gives the copy a new number in this area, which is also its key in
        // Creatures.
        var rival = new Creature(Double(companion, world.Data), new Spawn(area.Map.name, frame, --area.LastSummoned, companion.Uid, x, y));
        area.Creatures[rival.MapID] = rival;
        rival.Prey = hero;
        area.TellCell(frame, new JObject { ["Cmd"] = "spawnMob", ["monBranch"] = rival.Record(world.Data), ["x"] = x, ["y"] = y,
            ["reload"] = false });
        Talking.Announce(hero, $"A duel begins: {hero.Name} against {companion.Name}.");
        // Lose stops at 0, so a rival without health means that the hero has won; with health
        // left, the hero has lost.
        rival.Yields = () =>
        {
            if (rival.HP == 0) Over($"{hero.Name} has won the duel against {companion.Name}.");
            else Over($"{companion.Name} has won the duel against {hero.Name}, and has to lie down.");
        };
        Watch(WorldClock.Now + LongestMs);

        void Watch(long until)
        {
            // Ends the chain of timers once the rival is dead.
            if (rival.Condition == Condition.Dead) return;
            if (!IsThere(hero, area, rival)) Over($"{hero.Name} has left the duel, so {companion.Name} has won.");
            else if (WorldClock.Now >= until) Over($"Nobody has won the duel. {companion.Name} has to lie down.");
            else
            {
                // Who has hidden for a while comes back to the same duel.
                if (!hero.IsHidden) rival.Prey ??= hero;
                // The end of the time is noticed only at the next round, so up to about a second
                // late.
                world.Clock.After(1000, () => Watch(until));
            }
        }

        void Over(GameLine result) => End(world, area, rival, hero, companion, result);
    }

    /// <summary>Whoever leaves, falls to others or loses the connection, ends the duel.</summary>
    static bool IsThere(Hero hero, Area area, Creature rival) =>
        hero.Area == area && hero.Frame == rival.Frame && hero.Condition != Condition.Dead;

    /// <summary>The companion as an enemy.</summary>
    public static Kind Double(Hero companion, WorldData data)
    {
        // The form of the companion for clients; its looks are added below and replace entries of
        // the same name.
        var record = new JObject
        {
            ["MonID"] = companion.Uid, ["strMonName"] = companion.Name, ["strSubtitle"] = "Friendly", ["strLinkage"] = "", ["wDPS"] = 4,
            ["intState"] = 1, ["bRed"] = 0, ["sRace"] = "Human", ["strElement"] = "None", ["strBehave"] = "Guard", ["Scale"] = 1,
            ["SpawnCount"] = 0, ["Gender"] = companion.Gender
        };
        foreach (var look in companion.Look.Properties().Where(p => p.Name != "HairPrefab")) record[look.Name] = look.Value;

        // Companions attack like mirelets: by running into the player.
        var mirelet = data.Kinds[Mirelet].Monster!;
        // Works on a copy, so real mirelets keep their own values. ToDictionary throws if two
        // equipped things share a spot, so a companion must wear at most one in each.
        var being = mirelet.record with
        {
            MonID = companion.Uid, strMonName = companion.Name, strSubtitle = "Friendly", Level = companion.Level,
            intHPMax = companion.Stats.MaxHP, wDPS = 4, bRed = 0, reactionType = Reaction.Hostile, apopID = 0, Json = record,
            equippedItems = companion.Things.Values.Where(t => t.Equipped).ToDictionary(t => data.Items[t.ID].EquipSpot, t => t.ID)
        };
        // Borrows the steps of the first mirelet attack, so that kind needs at least one.
        var poke = new MonsterAttack("Poke", 2400, Monsters.ShortReach, 2, mirelet.attacks[0].steps);
        // No drops, gold or experience, so that a duel cannot be used to earn them.
        return new Kind(being, mirelet with { record = being, wander = new Wander(2, [2000, 4000], 7), attacks = [poke], drops = [],
            gold = [0, 0], exp = 0 });
    }

    static void End(GameWorld world, Area area, Creature rival, Hero hero, Hero companion, GameLine result)
    {
        // Only the first call finds the rival and goes on, so a duel has one result even if Yields
        // and the watch both report an end.
        if (!area.Creatures.Remove(rival.MapID)) return;
        Monsters.Fall(area, rival, hero);
        // Union adds a hero who has left the cell, and does not tell one who is still there twice.
        foreach (var witness in area.In(rival.Frame).Union([hero])) Talking.Notice(witness, result);
        // Winning, losing and running out of time all count for the task; leaving does not.
        if (IsThere(hero, area, rival)) Tasks.Progress(world, hero, TaskKind.Duel, companion.Uid);
        world.Clock.After(2500, () =>
        {
            // Cleared even if the companion is in another area by now, or it would stay busy for
            // good.
            companion.IsDueling = false;
            if (companion.Area != area) return;
            // It reappears where its copy last stood, not where the duel began, and returns to its
            // companion duties 2.5 seconds later.
            Walking.Place(world, companion, rival.Frame, "Custom", (rival.X, rival.Y), false);
            Talking.Emote(world, companion, "Em_Cheer");
            world.Clock.After(2500, () => world.Companions.Return(companion));
        });
    }
}
