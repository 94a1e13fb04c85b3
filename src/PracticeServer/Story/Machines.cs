namespace Everglow.PracticeServer;

/// <summary>Objects on a map that players can use, such as levers, chests and signs.</summary>
static class Machines
{
    /// <summary>How long after leaving a cell a machine there can still report: it tells only when it has stopped moving.</summary>
    const int Grace = 3000;

    /// <summary>The number of an objective, which may be 0, and the name of the machine.</summary>
    [Request("machineInteract")]
    static void Use(GameWorld world, Hero hero, Request request)
    {
        string name = request.Text(1);
        if (hero.Area is not { } area || !world.Data.Machines.TryGetValue(name, out var machine)) return;
        if (machine.map != area.Map.name) return;
        if (machine.Frame != hero.Frame && (machine.Frame != hero.LeftFrame || WorldClock.Now - hero.LeftAt > Grace))
        {
            // The player has gone on without the answer.
            if (hero.Quests.Used.Any(used => used.Machine == name)) hero.Send(hero.Quests.Record(world.Data));
            else if (machine.gives is [var given, _]) Things.Tell(hero, [given], world.Data);
            return;
        }

        // What has closed again can be opened, and count, once more.
        if (hero.Quests.MachineAgain.GetValueOrDefault(name) <= WorldClock.Now && machine.againMs != null)
            hero.Quests.UsedNow.RemoveWhere(used => used.Machine == name);
        Quests.Advance(world, hero, ObjectiveKind.Machine, name, once: true);
        if (machine.gives is not [var item, var quantity]) return;
        if (machine.onQuest is { } quest && !hero.Quests.Accepted.ContainsKey(quest)) return;
        if (machine.onQuest != null && hero.Things.GetValueOrDefault(item) is { Banked: true } stored) Bank.Fetch(hero, stored);
        if (machine.onQuest != null && Things.Count(hero, item) > 0
            || hero.Quests.MachineAgain.GetValueOrDefault(name) > WorldClock.Now)
        {
            // Who asks again may have missed what it gave, and clients know what lies in the bank only once it was open.
            Things.Tell(hero, [item], world.Data);
            return;
        }
        hero.Quests.MachineAgain[name] = WorldClock.Now + (machine.againMs ?? 0);
        if (machine.dropsAfterMs is { } wait)
        {
            // It is his from now on, whatever happens before he sees it.
            var found = Loot.Add(world, hero, new Thing(item, 0) { Quantity = quantity }, null);
            world.Clock.After(wait, () =>
            {
                if (hero.Loot.ContainsKey((int)found["LootID"]!)) hero.Send(Growth.Reward(hero, items: [found]));
            });
            return;
        }
        Things.Give(world, hero, item, quantity);
        Tasks.Progress(world, hero, TaskKind.GetLoot, item);
    }

    static bool IsAt(Hero hero, Machine machine) => hero.Area?.Map.name == machine.map && hero.Frame == machine.Frame;

    /// <summary>Sets a machine going that everybody in the cell sees or hears; each time it does something else than before.</summary>
    [Command("turn")]
    static void Turn(GameWorld world, Hero hero, Request request)
    {
        string name = request.Text(0);
        if (hero.Area is not { } area || !world.Data.Machines.TryGetValue(name, out var machine) || machine.shows is not { } shows
            || machine.everyMs != null || !IsAt(hero, machine)) return;
        var (last, until) = area.Shown.GetValueOrDefault(name);
        if (WorldClock.Now < until) return;
        var others = shows.Where(number => number != last || shows.Length == 1).ToList();
        int next = others[Random.Shared.Next(others.Count)];
        if (machine.over is { } over)
            world.Clock.After(machine.showMs ?? 0, () =>
            {
                area.Shown.Remove(name);
                area.TellCell(machine.Frame, Show(over));
            });
        area.Shown[name] = (next, WorldClock.Now + (machine.showMs ?? 0));
        area.TellCell(hero.Frame, Show(next));
    }

    /// <summary>Tells everybody at the same moment that a machine that goes by itself begins its round.</summary>
    public static void GoOn(GameWorld world, Area area)
    {
        foreach (var (name, machine) in world.Data.Machines)
        {
            if (machine is not { everyMs: { } time, shows: [var first, ..] } || machine.map != area.Map.name) continue;
            if (WorldClock.Now < area.Shown.GetValueOrDefault(name).Until) continue;
            area.Shown[name] = (first, WorldClock.Now + time);
            area.TellCell(machine.Frame, Show(first));
        }
    }

    static JObject Show(int number) => new() { ["Cmd"] = "machineInteract", ["machineID"] = number };

    /// <summary>Who arrives finds everything as the others have left it, and what he has used himself as he has.</summary>
    public static void TellShown(GameWorld world, Hero arrived)
    {
        foreach (var (name, (number, until)) in arrived.Area?.Shown ?? [])
        {
            if (world.Data.Machines[name] is not { shows: { } shows } machine || machine.Frame != arrived.Frame) continue;
            if (machine.everyMs is { } time) JoinRound(world, arrived, machine, until - WorldClock.Now, time / shows.Length);
            else if (machine.stays is { } stays) arrived.Send(Show(stays[Array.IndexOf(shows, number)]));
        }
        foreach (var (name, machine) in world.Data.Machines)
            if (machine.used is { } number && IsAt(arrived, machine) && IsUsed(arrived.Quests, name, machine)) arrived.Send(Show(number));
    }

    /// <summary>Whether it gives the player nothing yet, or counts for one of his quests.</summary>
    /// <remarks>The client counts the time from the use, and not from the report, so it is a little ahead.</remarks>
    static bool IsUsed(QuestBook quests, string name, Machine machine) => machine.againMs != null
        ? quests.MachineAgain.GetValueOrDefault(name) > WorldClock.Now + Grace
        : quests.Used.Any(used => used.Machine == name && quests.Accepted.Values.Any(counts => counts.ContainsKey(used.Objective)));

    /// <summary>Whoever comes in the middle of a round hears its next part at the very moment when that begins for the others.</summary>
    static void JoinRound(GameWorld world, Hero arrived, Machine machine, long left, int partMs)
    {
        int parts = (int)(left / partMs);
        if (left <= 0 || parts == 0) return;
        world.Clock.After((int)(left % partMs), () =>
        {
            if (IsAt(arrived, machine)) arrived.Send(Show(machine.shows![^parts]));
        });
    }

    /// <summary>The race at the fair: the first word is "start" at the line, and anything else at the end.</summary>
    [Command("race")]
    static void Race(GameWorld world, Hero hero, Request request)
    {
        // Whoever crosses a line is walking, and not typing.
        if (hero.Area is not { } area || (hero.DirectionX, hero.DirectionY) == (0, 0) || !IsAt(hero, world.Data.Machines["race-finish"]))
            return;
        var (began, now) = (hero.RaceAt, WorldClock.Now);
        hero.RaceAt = request.Text(0) == "start" ? now : null;
        // Who was on the way when somebody else won has lost.
        if (hero.RaceAt != null || began == null || began < area.RaceWonAt) return;
        area.RaceWonAt = now;
        Talking.Announce(hero, $"{hero.Name} has won the race.");
    }
}
