namespace Everglow.PracticeServer;

/// <summary>The quests of one player: accepted ones with their progress, and finished ones.</summary>
sealed class QuestBook
{
    // One bit for each quest number; 32 bytes are enough for numbers up to 255.
    const int Bytes = 32;

    /// <summary>Progress by objective, for every accepted quest.</summary>
    [Kept] public Dictionary<int, Dictionary<int, int>> Accepted { get; } = [];

    [Kept] public HashSet<int> Complete { get; } = [];

    /// <summary>Machines that have counted for an objective. They look used whenever the player comes back.</summary>
    [Kept] public HashSet<(int Objective, string Machine)> Used { get; } = [];

    /// <summary>Those that cannot count again, because the client may tell the same use several times during a visit.</summary>
    public HashSet<(int Objective, string Machine)> UsedNow { get; } = [];

    [Kept] public Dictionary<string, long> MachineAgain { get; } = [];

    /// <summary>When daily, weekly and monthly quests were last finished.</summary>
    [Kept] public Dictionary<int, DateTime> Finished { get; } = [];

    /// <summary>The quest that was finished last, and when.</summary>
    [Kept] public (int Quest, long At)? Last { get; set; }

    [Kept] public int Tracked { get; set; }

    public static DateTime NextReset(Period period)
    {
        var today = DateTime.UtcNow.Date;
        return period switch
        {
            Period.Weekly => today.AddDays(7 - ((int)today.DayOfWeek + 6) % 7),
            Period.Monthly => new DateTime(today.Year, today.Month, 1, 0, 0, 0, DateTimeKind.Utc).AddMonths(1),
            _ => today.AddDays(1)
        };
    }

    public static DateTime LastReset(Period period) => period switch
    {
        Period.Weekly => NextReset(period).AddDays(-7), Period.Monthly => NextReset(period).AddMonths(-1),
        _ => NextReset(period).AddDays(-1)
    };

    public bool IsDone(Quest quest) => quest.ResetType == Period.None ? Complete.Contains(quest.QuestID)
        : Finished.TryGetValue(quest.QuestID, out var when) && when >= LastReset(quest.ResetType);

    /// <summary>The whole state, as sent at sign-in.</summary>
    public JObject Record(WorldData data)
    {
        // The client expects this spelling of the first name.
        var record = Bits(data, "questData", "questsCopmlete", "questsComplete");
        record["questObjectives"] = new JArray(Accepted.SelectMany(q => q.Value.Where(o => o.Value > 0)
            .Select(o => Progress(data.Quests[q.Key], data.Quests[q.Key].turnin.First(t => t.QOID == o.Key), o.Value))));
        record["questsAccepted"] = new JArray(Accepted.Keys);
        record["TrackedID"] = Tracked;
        record["quests"] = new JArray(Accepted.Keys.Select(id => Quests.Record(data, id)));
        return record;
    }

    public JObject Bits(WorldData data, string command, string all, string start) => new()
    {
        ["Cmd"] = command, [all] = Pack(data, Period.None),
        [start + "Daily"] = Pack(data, Period.Daily), ["nextDailyReset"] = NextReset(Period.Daily),
        [start + "Weekly"] = Pack(data, Period.Weekly), ["nextWeeklyReset"] = NextReset(Period.Weekly),
        [start + "Monthly"] = Pack(data, Period.Monthly), ["nextMonthlyReset"] = NextReset(Period.Monthly)
    };

    JArray Pack(WorldData data, Period period)
    {
        int[] bits = new int[Bytes];
        foreach (int id in data.Quests.Values.Where(q => q.ResetType == period && IsDone(q)).Select(q => q.QuestID))
            bits[Bytes - 1 - (id >> 3)] |= 1 << (id & 7);
        return new JArray(bits);
    }

    public static JObject Progress(Quest quest, Objective objective, int quantity) => new()
    {
        ["Quantity"] = quantity, ["Name"] = objective.Name, ["ID"] = objective.QOID, ["QuestID"] = quest.QuestID,
        ["ItemID"] = objective.ItemID, ["RefIds"] = objective.RefIDs, ["QOType"] = (int)objective.QOType
    };
}
