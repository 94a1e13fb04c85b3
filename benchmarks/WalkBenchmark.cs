/*
 * Measures entering an area full of players and monsters, then what a walking crowd adds to a
 * frame. Join rebuilds the map from enlarged area data and waits for everybody to load. Walk times
 * the town with the other players inactive, walking and standing, and subtracts the first from the
 * other two. Report feeds it movement messages directly, without a connection.
 */
using Everglow.Engine.Scene;
using Everglow.Entities;
using Everglow.World;
using Newtonsoft.Json;

namespace Everglow.Benchmarks;

/// <summary>The cost of many players who walk, and of entering an area with many players and monsters.</summary>
static class WalkBenchmark
{
    const int Crowd = 100, Meeting = 60, Frames = 300, Turn = 50;

    public static void Run()
    {
        using (var town = new Town(Meeting))
            Table.Add($"the slowest frame of joining {Meeting} players and {Meeting} monsters", Join(town), 32);
        using (var town = new Town(Crowd)) Walk(town);
    }

    /// <summary>Enters the town again after many monsters have been added.</summary>
    static double Join(Town town)
    {
        var data = Area.areaData!;
        // Kept as text so that each pass below can build a separate monster from it; adding one
        // object repeatedly would give all entries the same number and place.
        string kind = JsonConvert.SerializeObject(data.monBranch!.First(static monster => monster.strFrame == "Enter"));
        for (int i = 0; i < Meeting; i++)
        {
            // Spread over rows of 20: i = 45 gives number 1045, x = -28 + 5 * 3 = -13 and y = -15
            // + 2 * 4 = -7.
            var monster = JsonConvert.DeserializeObject<Monbranch>(kind)!;
            (monster.MonMapID, monster.x, monster.y) = (1000 + i, -28 + i % 20 * 3, -15 + i / 20 * 4);
            data.monBranch!.Add(monster);
        }
        town.Host.Post(() => Area.setupMap(data));
        // Waits for the old map to go first, because its cell could already satisfy the second
        // condition. The slower of the two waits counts.
        return Math.Max(town.Until(static () => Area.currentArea?.CurrentCell == null, "the end of the old map"),
            town.Until(static () => Area.currentArea?.CurrentCell is { IsEveryoneLoaded: true }, "everybody"));
    }

    static void Walk(Town town)
    {
        List<Player> people = [.. Entity.playersByID.Values.Where(static player => !player.isMainPlayer && player.eGO.IsAlive())];
        // One reusable message per player, matched by index: reports[i] must stay with people[i].
        List<ResponseMovement> reports =
            [.. people.Select(static player => new ResponseMovement { PlayerID = player.ID, position = new(), direction = new() })];
        foreach (var player in people) player.setActive(false);
        // A first run whose result is dropped, as warm-up for the baseline.
        town.Measure(Frames, static _ => { });
        var (alone, _) = town.Measure(Frames, static _ => { });
        foreach (var player in people) player.setActive(true);
        // Sends only on frames 0, 50, 100 and so on, with the direction reversed each time: 1 at
        // frame 0, -1 at frame 50.
        void Go(int frame) => Report(people, reports, frame / Turn % 2 == 0 ? 1 : -1, frame % Turn == 0);
        town.Measure(Frames, Go);                 // warm-up
        var (walking, garbage) = town.Measure(Frames, Go);
        var (standing, _) = town.Measure(Frames, i => Report(people, reports, 0, i % Turn == 0));
        Table.Add($"{people.Count} players who walk", walking - alone, 1.4, standing - alone, garbage);
    }

    /// <summary>Moves all players, as if the server had sent the messages.</summary>
    static void Report(List<Player> people, List<ResponseMovement> reports, float way, bool isDue)
    {
        if (!isDue) return;
        for (int i = 0; i < people.Count; i++)
        {
            // Reports the place where the player already is, so the message changes the direction
            // without asking for a jump.
            var at = people[i].getPosition();
            (reports[i].position!.x, reports[i].position!.y, reports[i].direction!.x) = (at.X, at.Y, way);
            reports[i].Execute();
        }
    }
}
