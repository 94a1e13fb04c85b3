namespace Everglow.PracticeServer;

/// <summary>Records of one kind that staff have made or changed. They lie over those of the files.</summary>
abstract class StaffRecords(string name) : IKept
{
    /// <summary>What staff add is numbered from here on, and the files stay below, so that both can grow.</summary>
    public const int FirstNew = 1000;

    /// <summary>How long news may take until staff have read them.</summary>
    const int NewsMs = 1000;

    // All as they were saved, also what the world cannot use today: other files may know it again.
    readonly Dictionary<string, JToken> records = [];
    readonly Dictionary<string, (string By, long At, long Told)> latest = [];
    int last = FirstNew - 1;

    public string Name => name;

    /// <summary>A number that nothing else has, or has ever had.</summary>
    protected int NextNumber(Func<int, bool> isTaken)
    {
        do last++;
        while (isTaken(last));
        return last;
    }

    /// <summary>Whether staff have made or changed it.</summary>
    public bool Has(int id) => records.ContainsKey($"{id}");

    /// <summary>Remembers who has changed something last. His colleagues hear of it once it is on the disk.</summary>
    /// <param name="by">A name from staff.</param>
    public void Note(GameWorld world, string what, string by)
    {
        long at = WorldClock.Now;
        latest[what] = (by, at, long.MaxValue);
        world.WhenStored(_ =>
        {
            if (latest[what].At == at) latest[what] = (by, at, WorldClock.Now);
        });
    }

    /// <summary>
    /// Whether a colleague has changed it so shortly before that somebody cannot know it yet. He must not replace it unseen.
    /// </summary>
    /// <param name="seen">When he has looked at it last, if that is known.</param>
    public bool IsNewsTo(string name, string what, long seen = 0) =>
        latest.TryGetValue(what, out var last) && !last.By.Equals(name, StringComparison.OrdinalIgnoreCase)
        && last.At > seen && last.Told > WorldClock.Now - NewsMs;

    protected void Keep(GameWorld world, string id, JToken record)
    {
        world.Remember(records, id);
        records[id] = record;
    }

    /// <summary>Puts a stored record into the world.</summary>
    /// <param name="leftOut">Hears what is missing of it.</param>
    /// <exception cref="Exception">It does not fit into the world any more; the message says why.</exception>
    protected abstract void Use(string id, JToken record, Action<string> leftOut);

    public JToken Write() => new JObject
    {
        ["last"] = last, ["records"] = new JObject(records.Select(record => new JProperty(record.Key, record.Value.DeepClone())))
    };

    public void Read(JToken state, Action<string> leftOut)
    {
        last = Math.Max(last, (int?)state["last"] ?? 0);
        foreach (var record in state["records"]?.Children<JProperty>() ?? [])
        {
            records[record.Name] = record.Value;
            void Tell(string why) => leftOut($"{record.Name}: {why}");
            try { Use(record.Name, record.Value, Tell); }
            catch (Exception misfit) { Tell(misfit.Message); }
        }
    }
}
