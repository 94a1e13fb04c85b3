namespace Everglow.PracticeServer;

/// <summary>A map with the players in it.</summary>
sealed class Area(Map map, Hero? host, int copy = 1)
{
    public Map Map => map;

    /// <summary>Its number among the copies of the map.</summary>
    public int Copy => copy;

    /// <summary>Which of the map's templates everybody here sees.</summary>
    public int Way { get; init; }

    /// <summary>Whose copy of the map it is, if there are several.</summary>
    public Hero? Host { get; set; } = host;

    /// <summary>The owner, if it is a house.</summary>
    public Hero? Owner => map.IsHouse ? Host : null;

    public List<Hero> Heroes { get; } = [];
    public Dictionary<int, Creature> Creatures { get; } = [];

    /// <summary>Items on the ground that players collect by walking over them.</summary>
    public Dictionary<int, Pickup> Pickups { get; } = [];

    /// <summary>What each machine that everybody sees has done last, and how long it takes.</summary>
    public Dictionary<string, (int Number, long Until)> Shown { get; } = [];

    /// <summary>The players whose statues can stand here, in the order in which they are taken.</summary>
    public List<Hero> Statues { get; } = [];

    /// <summary>When somebody last won the race here.</summary>
    public long RaceWonAt { get; set; } = -100_000;

    public bool Awake { get; set; }
    public long NextSecond { get; set; }
    public int LastSummoned { get; set; }

    public IEnumerable<Hero> In(string frame) => Heroes.Where(h => h.Frame == frame);

    /// <summary>Where a player arrives: at the wanted position, or at the nearest place where he and the others see each other.</summary>
    /// <remarks>Those whose maps still load count too. If all places are taken, it is the one where most room is left.</remarks>
    public (float X, float Y) PlaceFor(Hero hero, string frame, (float X, float Y) wanted)
    {
        // The width of a long name, and how far behind somebody a face can be seen above his name.
        const float Wide = 4, Deep = 5, Near = 0.99f;
        var others = In(frame).Where(h => h != hero).Select(h => (h.X, h.Y))
            .Concat(Creatures.Values.Where(c => c.Frame == frame && c.Condition != Condition.Dead).Select(c => (c.X, c.Y))).ToList();
        return map.Places(frame).Select(place => (X: place[0], Y: place[1])).Prepend(wanted).MinBy(place => (
            others.Sum(it => MathF.Max(0, Near - MathF.Abs(it.X - place.X) / Wide - MathF.Abs(it.Y - place.Y) / Deep)),
            MathF.Abs(place.X - wanted.X) + MathF.Abs(place.Y - wanted.Y)));
    }

    public void Tell(JObject message, Hero? except = null) => Tell(Heroes, message, except);

    public void TellCell(string frame, JObject message, Hero? except = null) => Tell(In(frame), message, except);

    static void Tell(IEnumerable<Hero> heroes, JObject message, Hero? except)
    {
        byte[]? bytes = null;
        foreach (var hero in heroes)
            if (hero.Line is { } line && hero != except) line.Send(bytes ??= GameConnection.Pack(message));
    }
}
