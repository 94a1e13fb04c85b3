using Newtonsoft.Json.Linq;

namespace Everglow.PracticeServer.World;

/// <summary>One player's quests: what runs, how far it is, and what is done.</summary>
sealed class QuestBook
{
    // One bit for each quest number; 32 bytes reach to number 255.
    const int Bytes = 32;

    /// <summary>Counts by objective, for every quest that runs.</summary>
    public Dictionary<int, Dictionary<int, int>> Accepted { get; } = [];

    public HashSet<int> Complete { get; } = [];

    /// <summary>Machines that count only once for the objective they belong to.</summary>
    public HashSet<(int Objective, string Machine)> Used { get; } = [];

    public Dictionary<string, long> MachineAgain { get; } = [];

    /// <summary>When periodic quests were finished last.</summary>
    public Dictionary<int, DateTime> Finished { get; } = [];

    public int Tracked { get; set; }

    public static DateTime NextReset(int kind)
    {
        var today = DateTime.UtcNow.Date;
        return kind switch
        {
            2 => today.AddDays(7 - ((int)today.DayOfWeek + 6) % 7),
            3 => new DateTime(today.Year, today.Month, 1, 0, 0, 0, DateTimeKind.Utc).AddMonths(1),
            _ => today.AddDays(1)
        };
    }

    static DateTime LastReset(int kind) => kind switch { 2 => NextReset(2).AddDays(-7), 3 => NextReset(3).AddMonths(-1), _ => NextReset(1).AddDays(-1) };

    public bool IsDone(JObject quest)
    {
        var (id, kind) = ((int)quest["QuestID"]!, (int)quest["ResetType"]!);
        return kind == 0 ? Complete.Contains(id) : Finished.TryGetValue(id, out var when) && when >= LastReset(kind);
    }

    /// <summary>The whole state, as sent at sign-in.</summary>
    public JObject Record(WorldData data)
    {
        // The first name is spelled as the client spells it.
        var record = Bits(data, "questData", "questsCopmlete", "questsComplete");
        record["questObjectives"] = new JArray(Accepted.SelectMany(q => q.Value.Where(o => o.Value > 0)
            .Select(o => Objective(data.Quest[q.Key], o.Key, o.Value))));
        record["questsAccepted"] = new JArray(Accepted.Keys);
        record["TrackedID"] = Tracked;
        record["quests"] = new JArray(Accepted.Keys.Select(id => QuestPlay.Record(data, id)));
        return record;
    }

    public JObject Bits(WorldData data, string command, string all, string start) => new()
    {
        ["Cmd"] = command, [all] = Pack(data, 0), [start + "Daily"] = Pack(data, 1), ["nextDailyReset"] = NextReset(1), [start + "Weekly"] = Pack(data, 2),
        ["nextWeeklyReset"] = NextReset(2), [start + "Monthly"] = Pack(data, 3), ["nextMonthlyReset"] = NextReset(3)
    };

    JArray Pack(WorldData data, int kind)
    {
        var bits = new int[Bytes];
        foreach (var quest in data.Quest.Values.Where(q => (int)q["ResetType"]! == kind && IsDone(q)))
        {
            var id = (int)quest["QuestID"]!;
            bits[Bytes - 1 - (id >> 3)] |= 1 << (id & 7);
        }
        return new JArray(bits);
    }

    public static JObject Objective(JObject quest, int id, int quantity)
    {
        var objective = quest["turnin"]!.First(o => (int)o["QOID"]! == id);
        return new JObject
        {
            ["Quantity"] = quantity, ["Name"] = objective["Name"], ["ID"] = id, ["QuestID"] = quest["QuestID"], ["ItemID"] = objective["ItemID"],
            ["RefIds"] = objective["RefIDs"], ["QOType"] = objective["QOType"]
        };
    }
}
