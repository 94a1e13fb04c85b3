/*
 * Times three cases and adds a table row for each: players joining, a group arriving in a quiet
 * town, and a crowd that talks among monsters. Each case builds its own Town, and the first two
 * are disposed before the next is built, so only one is alive at a time.
 */
using Everglow.Entities;
using Everglow.Social;

namespace Everglow.Benchmarks;

/// <summary>The town with a hundred other players who talk, monsters and the HUD.</summary>
static class TownBenchmark
{
    const int Arriving = 60, Group = 30, Crowd = 100, Monsters = 40, Frames = 600, Pause = 20;

    public static void Run()
    {
        using (var first = new Town(Arriving))
            Table.Add($"the hardest frame of joining {Arriving} dressed players", first.HardestArrival, 37);
        using (var quiet = new Town())
            Table.Add($"the hardest frame while {Group} dressed players arrive together", quiet.Receive(Group), 30);
        using var town = new Town(Crowd);
        town.BringMonsters(Monsters);
        List<Player> people = [.. Entity.playersByID.Values.Where(static player => !player.isMainPlayer)];
        void Talk(int frame)
        {
            // Speakers take turns: frame 40 gives 40 / 20 = 2, so people[2] talks, and the
            // remainder wraps at the end of the list.
            if (frame % Pause == 0)
                new ResponseChat($"Has anybody seen a chair? {frame}", people[frame / Pause % people.Count].Name!, "zone").Execute();
        }
        for (int i = 0; i < 2; i++) town.Measure(Frames, Talk);     // until unused memory has been freed
        var (time, garbage) = town.Measure(Frames, Talk, 0.9);
        Table.Add($"{Crowd} players who talk, and {Monsters} monsters, in the town", time, 4, 0, garbage);
    }
}
