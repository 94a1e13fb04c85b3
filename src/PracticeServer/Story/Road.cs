namespace Everglow.PracticeServer;

/// <summary>Simulates an average player who does all quests in order, to check level and duration.</summary>
static class Road
{
    static readonly int[] order = [1, 8, 2, 9, 3, 10, 11, 4, 5, 12, 6, 7];

    // The monsters that an average player fights for dropped items; from the third on they are not met in passing.
    const int Mirelet = 101, Bramblewolf = 103, OldNib = 105;

    public static (int Level, double Minutes) Walk(WorldData data, Report report)
    {
        var (level, exp, minutes) = (1, 0, 0.0);
        foreach (var quest in order.Select(id => data.Quests[id]))
        {
            if (quest.Level > level)
                report.Bad("quests.json", $"the road, {quest.Name}", $"wants level {quest.Level}, the player has {level}");
            foreach (var (kind, count) in Kills(data, quest))
            {
                double fight = data.Kinds[kind].Being.intHPMax / (1.1 * data.Level(level).damage);
                minutes += count * (fight + 9) / 60;
                exp += count * (data.Kinds[kind].Monster?.exp ?? 0);
            }
            // Time for reading, walking, machines and shops.
            minutes += 2.5 + 1.2 * quest.turnin.Length + (quest.QuestID >= 5 && quest.QuestID != 10 ? 4 : 1.5);
            exp += quest.Exp;
            for (; data.Level(level).ExpToLevel is > 0 and var next && exp >= next; level++) exp -= next;
        }
        return (level, minutes);
    }

    static Dictionary<int, int> Kills(WorldData data, Quest quest)
    {
        var kills = new Dictionary<int, int>();
        foreach (var objective in quest.turnin.Where(o => o.QOType is ObjectiveKind.Kill or ObjectiveKind.Item))
        {
            int first = int.Parse(objective.Refs[0]);
            if (objective.QOType == ObjectiveKind.Kill)
            {
                kills[first] = kills.GetValueOrDefault(first) + objective.Quantity;
                continue;
            }
            foreach (int kind in new[] { Mirelet, Bramblewolf })
            {
                double rate = data.Kinds[kind].Drops.Where(d => d.ID == first).Sum(d => (double)d.rate * (d.qty ?? 1));
                if (rate > 0) kills[kind] = Math.Max(kills.GetValueOrDefault(kind), (int)Math.Round(objective.Quantity / rate));
            }
        }
        // The player must also fight some monsters that are in the way.
        return kills.ToDictionary(k => k.Key, k => k.Key < OldNib ? (int)Math.Round(k.Value * 1.35) : k.Value);
    }
}
