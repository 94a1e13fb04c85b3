using System.Security.Cryptography;
using System.Text;

namespace Everglow.PracticeServer;

/// <summary>The state of the world: players, areas, and how players enter and leave them.</summary>
sealed class GameWorld : IDisposable
{
    public const string OtherKey = "This game has another login key than the server (EVERGLOW_KEY).";

    readonly byte[] key;
    readonly PracticeOptions options;
    readonly Dictionary<(string Map, int Host), Area> areas = [];
    readonly WorldStore? store;
    WorldData? data;
    Names? names;

    public GameWorld(string content, Uri address, int gamePort, string key, Trouble trouble, Log log, PracticeOptions options)
    {
        this.key = Encoding.UTF8.GetBytes(key);
        (Content, this.options, Address, GamePort, Trouble, Log) = (content, options, address, gamePort, trouble, log);
        Clock = new WorldClock(log);
        Accounts = new Accounts(this, options.KnowsGuests);
        Companions = new Companions(this);
        (ForgedSkills, ForgedSlots, NewDialogs, Films, MapPads) = (new(this), new(this), new(this), new(this), new(this));
        Strangers = new Strangers(this);
        Clones = new Clones(this);
        Guilds = new Guilds(this);
        Kept = [Guilds, ForgedSkills, ForgedSlots, NewDialogs, Films, MapPads];
        store = options.WorldFolder is { } folder ? new WorldStore(this, new WorldFolder(folder), options.SavePause) : null;
        Clock.Post(() =>
        {
            try { data = new WorldData(content, address); }
            catch (Exception e) when (e is InvalidDataException or ArgumentException or IOException)
            {
                log.Warn($"The practice world cannot be loaded, so nobody can sign in: {e.Message}");
                return;
            }
            store?.Open();
            Companions.Arrive();
        });
    }

    /// <summary>The folder of the world's files.</summary>
    public string Content { get; }
    public Uri Address { get; }
    public int GamePort { get; }
    public Trouble Trouble { get; }
    public Log Log { get; }
    public WorldClock Clock { get; }
    public Accounts Accounts { get; }
    public Companions Companions { get; }
    public ForgedSkills ForgedSkills { get; }
    public ForgedSlots ForgedSlots { get; }
    public NewDialogs NewDialogs { get; }
    public Films Films { get; }
    public MapPads MapPads { get; }
    public Strangers Strangers { get; }
    public Clones Clones { get; }
    public Guilds Guilds { get; }

    public Traffic Traffic { get; } = new();

    /// <summary>What stays beside the accounts, in the order in which it is read.</summary>
    public IReadOnlyList<IKept> Kept { get; }

    /// <summary>What players should know about the state of their world.</summary>
    public IEnumerable<string> News => store?.News ?? [];

    /// <summary>Why it will be forgotten, although players expect that it stays; null if all is well.</summary>
    public string? Obstacle => store?.Obstacle;

    /// <summary>Why staff cannot store anything now, in a sentence; null if they can.</summary>
    public string? WhyNotStored => store?.WhyNotStored;

    /// <inheritdoc cref="WorldStore.Write(Action{bool})"/>
    public void WhenStored(Action<bool> then)
    {
        if (store == null) then(true);
        else store.Write(then);
    }

    /// <inheritdoc cref="WorldStore.Remember"/>
    public void Remember<TKey, T>(Dictionary<TKey, T> all, TKey key) where TKey : notnull => store?.Remember(all, key);

    /// <summary>Answers staff who store something once it is on the disk.</summary>
    /// <param name="answer">Its "success" and "msg" say so if the disk refuses it.</param>
    /// <param name="isDone">Whether something is stored.</param>
    public void Answer(Hero hero, JObject answer, bool isDone = true) => WhenStored(isWritten =>
    {
        if (isDone && !isWritten) (answer["success"], answer["msg"]) = (false, WorldStore.Fails);
        hero.Send(answer);
    });

    /// <summary>Lets the world's time go on, and all that is due happen.</summary>
    public void Advance(double milliseconds)
    {
        Clock.Advance(milliseconds);
        store?.CatchUp();
    }

    /// <summary>The folder in which it stays; null if it is forgotten.</summary>
    public string? Folder => Obstacle != null ? null : options.WorldFolder;

    public WorldData Data => data ?? throw new InvalidOperationException("The practice world could not be loaded.");

    /// <summary>What the data refers to, for checks of what staff change.</summary>
    public Names Names => names ??= new Names(Data, Content);

    /// <summary>All players who are online, by name.</summary>
    public Dictionary<string, Hero> Heroes { get; } = new(StringComparer.OrdinalIgnoreCase);

    /// <summary>The highest number that <see cref="NextNumber"/> has given out.</summary>
    public int LastNumber { get; private set; } = 100;

    /// <summary>When the world was saved last before this server began.</summary>
    public long PausedAt { get; private set; }

    /// <summary>A number that nothing and nobody has ever had.</summary>
    public int NextNumber()
    {
        // Between these are the players that the server controls.
        const int First = 9000, Last = 30_000;
        return LastNumber = LastNumber + 1 == First ? Last : LastNumber + 1;
    }

    /// <summary>Goes on with a world that was saved.</summary>
    public void GoOnFrom(long time, TimeSpan since, int number)
    {
        Clock.GoOnFrom(time + Math.Max(0, (long)since.TotalMilliseconds));
        (PausedAt, LastNumber) = (time, number);
    }

    public Hero? Find(string name) => Heroes.GetValueOrDefault(name.Trim());

    public Hero? Find(int uid) => Heroes.Values.FirstOrDefault(h => h.Uid == uid);

    public void Take(GameConnection line, Request request)
    {
        if (line.Hero is { } hero) Requests.Play(this, hero, request);
        else if (request.Cmd == "Login") SignIn(line, request, Trouble.Queue);
        else Log.Once($"'{request.Cmd}' came before the sign-in; it was skipped.");
    }

    public bool IsKey(string text) => CryptographicOperations.FixedTimeEquals(Encoding.UTF8.GetBytes(text), key);

    public static JObject Refusal(string why) => new() { ["Cmd"] = "loginResponse", ["Success"] = false, ["failMessage"] = why };

    void SignIn(GameConnection line, Request request, int ahead)
    {
        if (ahead > 0)
        {
            line.Send(new JObject { ["Cmd"] = "loginQueue", ["ahead"] = ahead });
            Clock.After(400, () => SignIn(line, request, Math.Min(ahead - 1, Trouble.Queue)));
            return;
        }

        var account = Accounts.Find(request.Text(1), request.Text(2));
        string? refusal = Trouble.RefuseGame ?? (account == null ? "Your sign-in has run out. Please sign in again." : null);
        if (refusal != null)
        {
            line.Send(Refusal(refusal));
            return;
        }

        var hero = account!.Hero;
        if (hero.Line is { } older) Kick(older, "You signed in from another place.");
        (hero.Line, line.Hero) = (line, hero);
        Heroes[hero.Name] = hero;
        Log.Say($"{hero.Name} signed in.");
        line.Send(new JObject
        {
            ["Cmd"] = "loginResponse", ["Success"] = true, ["UserID"] = hero.Uid, ["Username"] = hero.Name,
            ["serverTime"] = DateTime.UtcNow.ToString("yyyy-MM-dd hh:mm:ss tt"), ["MOTD"] = Data.Chat.motd,
            ["info"] = "", ["TestResponse"] = hero.IsStaff ? new Uri(Address, Pages.Path).ToString() : ""
        });
        if (hero.Condition == Condition.Dead) Health.Revive(hero);
        var welcome = Records.InitPlayer(hero, Data);
        welcome["friends"] = new JArray(hero.Friends.Select(Accounts.Player).OfType<Hero>().Select(Friends.Record));
        line.Send(welcome);
    }

    public void Kick(GameConnection line, string reason)
    {
        line.Send(new JObject { ["Cmd"] = "kicked", ["message"] = reason });
        line.Finish();
        Lost(line);
    }

    /// <summary>A connection was closed; removes its player from the world.</summary>
    public void Lost(GameConnection line)
    {
        if (line.Hero is not { } hero || hero.Line != line) return;
        (hero.Line, line.Hero) = (null, null);
        Log.Say($"{hero.Name} left.");
        (hero.LostAt, hero.LostArea) = (WorldClock.Now, hero.Area);
        // Nobody comes back to where he fell.
        if (hero.Condition == Condition.Dead && hero.Stood is { } place) hero.Stood = (place.Map, Data.Start.Frame, Data.Start.Pad);
        Parties.Leave(hero, "");
        Leave(hero);
        Heroes.Remove(hero.Name);
        Friends.Tell(this, hero, "Offline");
        Guilds.TellOthers(hero);
    }

    /// <summary>Removes a companion from the world.</summary>
    public void Depart(Hero hero)
    {
        Leave(hero);
        Heroes.Remove(hero.Name);
    }

    /// <summary>Moves a player into a map and tells the others there.</summary>
    public void Enter(Hero hero, Map map, string cell, string pad, (float X, float Y)? at = null, Hero? host = null)
    {
        Leave(hero);
        host ??= HostOf(hero, map);
        var place = (map.name, host?.Uid ?? 0);
        if (!areas.TryGetValue(place, out var area) || map.perParty && area.Heroes.Count == 0 && cell == Data.Start.Frame)
            areas[place] = area = Build(map, host);
        if (map.perParty)
        {
            hero.NextWay = area.Way + 1;
            // The cell that he was in may be closed in another copy.
            if (hero.LostArea is { } lost && lost != area) (cell, pad) = (Data.Start.Frame, Data.Start.Pad);
        }

        (hero.Area, hero.Frame, hero.Pad) = (area, cell, pad);
        (hero.X, hero.Y) = at ?? area.PlaceFor(hero, cell, map.Pad(cell, pad));
        hero.IsPlaced = true;
        (hero.DirectionX, hero.DirectionY, hero.Settled) = (0, 0, hero.IsCompanion);
        area.Tell(new JObject { ["Cmd"] = "AreaAdd", ["userData"] = Records.User(hero, Data) });
        area.Heroes.Add(hero);
        if (hero.IsCompanion) return;

        hero.Send(Records.AreaJoin(hero, area, Data));
        Tasks.Progress(this, hero, TaskKind.GotoMap, map.areaId);
        Companions.SawEnter(hero, map);
        if (!area.Awake) Wake(area);
    }

    Hero? HostOf(Hero hero, Map map)
    {
        if (!map.perParty) return map.IsHouse ? hero : null;
        if (hero.Party?.Members.Select(m => m.Area).FirstOrDefault(a => a?.Map == map) is { } shared) return shared.Host;
        HandOver(hero, map);
        return hero;
    }

    /// <summary>A party keeps its copy of a map when the one who opened it has left the party; he gets another one.</summary>
    void HandOver(Hero hero, Map map)
    {
        if (!areas.TryGetValue((map.name, hero.Uid), out var area)
            || area.Heroes.Find(h => h.Party is { HasBegun: true } party && party != hero.Party) is not { } heir) return;
        areas.Remove((map.name, hero.Uid));
        area.Host = heir;
        areas[(map.name, heir.Uid)] = area;
    }

    void Leave(Hero hero)
    {
        if (hero.Area is not { } area) return;
        Casts.Interrupt(hero);
        hero.Pose = null;
        area.Heroes.Remove(hero);
        hero.Area = null;
        Monsters.Forget(area, hero, isGone: true);
        Monsters.Calm(area, hero.Frame);
        area.Tell(new JObject { ["Cmd"] = "AreaRemove", ["uid"] = hero.Uid, ["unm"] = hero.Name });
    }

    Area Build(Map map, Hero? host)
    {
        int copy = 1;
        while (areas.Values.Any(other => other.Map == map && other.Copy == copy)) copy++;
        var area = new Area(map, host, copy) { Way = map.perParty ? host!.NextWay % map.Templates.Length : 0 };
        MapPads.Fill(area);
        return area;
    }

    void Wake(Area area)
    {
        area.Awake = area.Heroes.Any(h => h.Line != null);
        if (!area.Awake) return;
        Monsters.Update(this, area);
        Machines.GoOn(this, area);
        Clock.After(250, () => Wake(area));
    }

    public void Dispose()
    {
        store?.Dispose();
        Clock.Dispose();
    }
}
