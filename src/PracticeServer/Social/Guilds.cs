namespace Everglow.PracticeServer;

sealed class Guild(Accounts accounts, int id, string name)
{
    public const int Most = 50, Keeper = 3, Officer = 2;

    [Kept] public int ID => id;
    [Kept] public string Name => name;
    [Kept] public string MOTD { get; set; } = "Bring a chair.";

    /// <summary>The rank of each member.</summary>
    [Kept] public Dictionary<int, int> Ranks { get; } = [];
    public HashSet<Hero> Asked { get; } = [];

    public IEnumerable<Hero> Members => Ranks.Keys.Select(accounts.Player).OfType<Hero>();

    public JObject Record() => new()
    {
        ["ID"] = id, ["Name"] = name, ["maxMembers"] = Most, ["dateUpdated"] = DateTime.UtcNow, ["MOTD"] = MOTD,
        ["Users"] = new JObject(Members.Select(member => new JProperty(member.Uid.ToString(), Member(member))))
    };

    public JObject Member(Hero hero) => new()
    {
        ["Rank"] = Ranks[hero.Uid], ["ID"] = hero.Uid, ["userName"] = hero.Name, ["Level"] = hero.Level,
        ["Server"] = hero.Line == null ? "Offline" : "Practice"
    };

    public void Tell(JObject message)
    {
        foreach (var hero in Members) hero.Send(message);
    }
}

/// <summary>Guilds: founding, joining, ranks and the message of the day.</summary>
sealed class Guilds(GameWorld world) : IKept
{
    const int LongestMessage = 500;

    readonly List<Guild> all = [];

    public string Name => "guilds";

    public JToken Write() => JToken.FromObject(all, KeptRecords.Serializer());

    public void Read(JToken state, Action<string> leftOut)
    {
        foreach (var stored in state)
        {
            var guild = new Guild(world.Accounts, (int)stored["ID"]!, (string)stored["Name"]!);
            KeptRecords.Read(stored.ToString(), guild, leftOut);
            foreach (int gone in guild.Ranks.Keys.Where(uid => !world.Accounts.Has(uid)).ToList()) guild.Ranks.Remove(gone);
            if (guild.Ranks.Count > 0) all.Add(guild);
        }
    }

    public Guild? Of(Hero hero) => all.Find(guild => guild.Ranks.ContainsKey(hero.Uid));

    [Request("gc")]
    static void Found(GameWorld world, Hero hero, Request request)
    {
        string name = request.Text(0).Trim();
        if (hero.Guild != null)
        {
            Talking.Warn(hero, "You have a guild. One is plenty.");
            Show(hero, hero.Guild);
            return;
        }
        if (name.Length is < 3 or > 30 || name.AsSpan().IndexOfAny('<', '>') >= 0)
        {
            Talking.Warn(hero, "A guild's name has 3 to 30 letters.");
            return;
        }
        hero.Guild = new Guild(world.Accounts, world.NextNumber(), name);
        hero.Guild.Ranks[hero.Uid] = Guild.Keeper;
        world.Guilds.all.Add(hero.Guild);
        Show(hero, hero.Guild);
        Talking.Notice(hero, $"You have founded {name}.");
    }

    [Request("gi")]
    static void Invite(GameWorld world, Hero hero, Request request)
    {
        if (Manages(hero) is not { } guild) { Talking.Warn(hero, "You cannot invite anybody to a guild."); return; }
        if (world.Find(request.Text(0)) is not { IsCompanion: false } other || other.Guild != null || !other.Preferences["Guild"])
        {
            Talking.Warn(hero, $"{request.Text(0)} cannot join.");
            if (world.Find(request.Text(0)) is not { } member || member.Guild != guild) return;
            Show(member, guild);
            Show(hero, guild);
            return;
        }
        guild.Asked.Add(other);
        other.Send(new JObject { ["Cmd"] = "guildinvite", ["guildID"] = guild.ID, ["owner"] = hero.Name, ["gName"] = guild.Name });
        Talking.Notice(hero, $"{other.Name} has been asked.");
    }

    [Request("gia")]
    static void Accept(GameWorld world, Hero hero, Request request)
    {
        if (hero.Guild is { } own) { Show(hero, own); return; }
        if (world.Find(request.Text(0))?.Guild is not { } guild || !guild.Asked.Remove(hero))
        {
            Talking.Warn(hero, "That invitation is over.");
            return;
        }
        if (guild.Ranks.Count >= Guild.Most) { Talking.Warn(hero, "That guild is full."); return; }
        guild.Ranks[hero.Uid] = 0;
        hero.Guild = guild;
        foreach (var member in guild.Members.Where(m => m != hero))
        {
            member.Send(new JObject { ["Cmd"] = "gAddMem", ["player"] = guild.Member(hero) });
            Talking.Notice(member, $"{hero.Name} has joined {guild.Name}.");
        }
        Show(hero, guild);
        Talking.Notice(hero, $"You have joined {guild.Name}.");
    }

    /// <summary>Tells a player which guild is his, also once more: he may have missed it.</summary>
    static void Show(Hero hero, Guild guild) => hero.Send(News(guild));

    static JObject News(Guild guild) => new() { ["Cmd"] = "newGuild", ["guild"] = guild.Record() };

    /// <summary>Shows the other members that one has come or gone.</summary>
    public static void TellOthers(Hero hero)
    {
        if (hero.Guild is not { } guild) return;
        var news = News(guild);
        foreach (var member in guild.Members.Where(it => it != hero)) member.Send(news);
    }

    [Request("gid")]
    static void Decline(GameWorld world, Hero hero, Request request)
    {
        if (world.Find(request.Text(0)) is { Guild: { } guild } owner && guild.Asked.Remove(hero))
            Talking.Notice(owner, $"{hero.Name} would rather not.");
    }

    [Request("gp")]
    static void Promote(GameWorld world, Hero hero, Request request) => Move(hero, request.Int(0), 1);

    [Request("gd")]
    static void Demote(GameWorld world, Hero hero, Request request) => Move(hero, request.Int(0), -1);

    static void Move(Hero hero, int uid, int by)
    {
        if (Manages(hero) is not { } guild || guild.Members.FirstOrDefault(m => m.Uid == uid) is not { } member) return;
        int rank = guild.Ranks[member.Uid] + by;
        if (guild.Ranks[member.Uid] >= Guild.Keeper || rank is < 0 or > Guild.Officer) return;
        Rank(guild, member, rank);
    }

    static void Rank(Guild guild, Hero member, int rank)
    {
        string command = rank > guild.Ranks[member.Uid] ? "guildPromote" : "guildDemote";
        guild.Ranks[member.Uid] = rank;
        guild.Tell(new JObject { ["Cmd"] = command, ["rank"] = rank, ["userID"] = member.Uid });
    }

    [Request("gk")]
    static void Kick(GameWorld world, Hero hero, Request request)
    {
        // With one's own number one leaves.
        bool leaves = request.Int(0) == hero.Uid;
        if ((leaves ? hero.Guild : Manages(hero)) is not { } guild) return;
        if (guild.Members.FirstOrDefault(m => m.Uid == request.Int(0)) is not { } member)
        {
            Show(hero, guild);
            return;
        }
        if (!leaves && guild.Ranks[member.Uid] >= Guild.Keeper) return;
        guild.Tell(new JObject { ["Cmd"] = "guildRemove", ["UserID"] = member.Uid });
        guild.Ranks.Remove(member.Uid);
        member.Guild = null;
        foreach (var other in guild.Members) Talking.Notice(other, $"{member.Name} has left {guild.Name}.");
        if (guild.Ranks.Count == 0) world.Guilds.all.Remove(guild);
        else if (!guild.Ranks.ContainsValue(Guild.Keeper)) Rank(guild, guild.Members.MaxBy(m => guild.Ranks[m.Uid])!, Guild.Keeper);
        // Clients keep the guild of who has gone until the next sign-in.
        if (leaves) Talking.Notice(member, $"You have left {guild.Name}.");
        else Talking.Notice(member, $"{guild.Name} goes on without you.");
    }

    [Request("gmotd")]
    static void SetMessage(GameWorld world, Hero hero, Request request)
    {
        if (Manages(hero) is not { } guild) return;
        if (request.Text(0).Length > LongestMessage) Talking.Warn(hero, $"A guild's message has at most {LongestMessage} letters.");
        else guild.MOTD = request.Text(0);
        guild.Tell(new JObject { ["Cmd"] = "gMOTD", ["MOTD"] = guild.MOTD });
    }

    static Guild? Manages(Hero hero) => hero.Guild is { } guild && guild.Ranks[hero.Uid] >= Guild.Officer ? guild : null;
}
