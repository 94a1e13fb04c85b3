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
        var name = request.Text(1);
        if (hero.Area is not { } area || !world.Data.Machines.TryGetValue(name, out var machine)) return;
        if (machine.map != area.Map.name) return;
        if (machine.Frame != hero.Frame && (machine.Frame != hero.LeftFrame || WorldClock.Now - hero.LeftAt > Grace))
        {
            // The player has gone on without the answer.
            if (hero.Quests.Used.Any(used => used.Machine == name)) hero.Send(hero.Quests.Record(world.Data));
            else if (machine.gives is [var given, _]) Things.Tell(hero, [given], world.Data);
            return;
        }

        Quests.Advance(world, hero, ObjectiveKind.Machine, name, once: true);
        if (machine.gives is not [var item, var quantity]) return;
        if (machine.onQuest is { } quest && !hero.Quests.Accepted.ContainsKey(quest)) return;
        if (machine.onQuest is not null && Things.Count(hero, item) > 0 || hero.Quests.MachineAgain.GetValueOrDefault(name) > WorldClock.Now)
        {
            // Who asks again may have missed what it gave.
            Things.Tell(hero, [item], world.Data);
            return;
        }
        hero.Quests.MachineAgain[name] = WorldClock.Now + (machine.againMs ?? 0);
        if (machine.dropsAfterMs is { } wait)
        {
            world.Clock.After(wait, () => hero.Send(Growth.Reward(hero, items: [Loot.Add(world, hero, new Thing(item, 0) { Quantity = quantity }, null)])));
            return;
        }
        Things.Give(world, hero, item, quantity);
        Tasks.Progress(world, hero, TaskKind.GetLoot, item);
    }
}
