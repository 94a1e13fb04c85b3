/*
 * Estimates how level and playing time grow when the quests are done in a fixed order. Walk keeps
 * level, experience and minutes from quest to quest, and Kills tells it how many of each monster a
 * quest costs. A quest that comes too early is reported, but the walk goes on as if it had been
 * accepted.
 */
namespace Everglow.PracticeServer.Check;

/// <summary>Plays the quests in order with an average player: how far they come, and when the lamp is lit.</summary>
static class Road
{
    /// <summary>
    /// IDs of quests in the order of play. Each must exist in data.Quest, and a quest not listed
    /// here adds neither time nor experience.
    /// </summary>
    static readonly int[] order = [1, 8, 2, 9, 3, 10, 11, 4, 5, 12, 6, 7];

    public static (int Level, double Minutes) Walk(WorldData data, Report report)
    {
        var (level, exp, minutes) = (1, 0, 0.0);
        foreach (var quest in order.Select(id => data.Quest[id]))
        {
            var id = (int)quest["QuestID"]!;
            if ((int)quest["Level"]! > level)
                report.Bad("quests.json", $"the road, {quest["Name"]}", $"wants level {quest["Level"]}, the player has {level}");
            foreach (var (kind, count) in Kills(data, quest))
            {
                // Seconds for one fight at the level held when the quest begins. A monster with
                // 220 health against a blow of 20 takes 220 / 22 = 10 seconds. With the 9 added
                // below, six of them take 114 seconds or 1.9 minutes.
                var fight = (int)data.Kind[kind].Record["intHPMax"]! / (1.1 * (int)data.Level(level)["blow"]!);
                minutes += count * (fight + 9) / 60;
                exp += count * (int)data.Kind[kind].Rules["exp"]!;
            }
            // Reading, walking, machines and shops.
            minutes += 2.5 + 1.2 * quest["turnin"]!.Count() + (id >= 5 && id != 10 ? 4 : 1.5);
            exp += (int)quest["Exp"]!;
            // Experience left over is carried on, and one quest can raise several levels. With 260
            // points and steps of 100 and 150, level 1 becomes 3 with 10 left. An ExpToLevel of 0
            // ends the climb.
            for (; (int)data.Level(level)["ExpToLevel"]! is > 0 and var next && exp >= next; level++) exp -= next;
        }
        return (level, minutes);
    }

    /// <summary>
    /// Turns objectives into kills by kind of monster. Types other than 0 and 1 cost none.
    /// </summary>
    static Dictionary<int, int> Kills(WorldData data, Newtonsoft.Json.Linq.JObject quest)
    {
        var kills = new Dictionary<int, int>();
        foreach (var objective in quest["turnin"]!)
        {
            var (quantity, first) = ((int)objective["Quantity"]!, ((string)objective["RefIDs"]!).Split(',')[0]);
            // Hunts for the same monster add up. Only the first of several RefIDs is counted.
            if ((int)objective["QOType"]! == 1) kills[int.Parse(first)] = kills.GetValueOrDefault(int.Parse(first)) + quantity;
            if ((int)objective["QOType"]! != 0) continue;
            foreach (var kind in new[] { 101, 103 })
            {
                // The average number of items from one kill, over all drops of this item. Only
                // kinds 101 and 103 are considered as sources.
                var rate = (data.Kind[kind].Rules["drops"] ?? new Newtonsoft.Json.Linq.JArray()).Where(d => d["ID"]?.ToString() == first)
                    .Sum(d => (double)d["rate"]! * (int)d["qty"]!);
                // Six items at 0.5 for each kill take 12 kills. Kills already counted for a hunt
                // yield items too, so the larger number is kept, not the sum: 5 and 12 make 12.
                if (rate > 0) kills[kind] = Math.Max(kills.GetValueOrDefault(kind), (int)Math.Round(quantity / rate));
            }
        }
        // Some always stand in the way.
        return kills.ToDictionary(k => k.Key, k => k.Key < 105 ? (int)Math.Round(k.Value * 1.35) : k.Value);
    }
}
