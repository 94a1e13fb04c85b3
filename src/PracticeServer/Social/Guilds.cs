namespace Everglow.PracticeServer;

sealed class Guild(int id, string name)
{
    public const int Most = 50, Keeper = 3, Officer = 2;

    public int ID => id;
    public string Name => name;
    public string MOTD { get; set; } = "Bring a chair.";
    public Dictionary<Hero, int> Ranks { get; } = [];
    public HashSet<Hero> Asked { get; } = [];

    public JObject Record() => new()
    {
        ["ID"] = id, ["Name"] = name, ["maxMembers"] = Most, ["dateUpdated"] = DateTime.UtcNow, ["MOTD"] = MOTD,
        ["Users"] = new JObject(Ranks.Select(r => new JProperty(r.Key.Uid.ToString(), Member(r.Key))))
    };

    public JObject Member(Hero hero) => new()
    {
        ["Rank"] = Ranks[hero], ["ID"] = hero.Uid, ["userName"] = hero.Name, ["Level"] = hero.Level,
        ["Server"] = hero.Line == null ? "Offline" : "Practice"
    };

    public void Tell(JObject message)
    {
        foreach (var hero in Ranks.Keys) hero.Send(message);
    }
}

/// <summary>Guilds: founding, joining, ranks and the message of the day.</summary>
static class Guilds
{
    const int LongestMessage = 500;

    [Request("gc")]
    static void Found(GameWorld world, Hero hero, Request request)
    {
        string name = request.Text(0).Trim();
        if (hero.Guild != null) { Talking.Warn(hero, "You have a guild. One is plenty."); return; }
        if (name.Length is < 3 or > 30 || name.AsSpan().IndexOfAny('<', '>') >= 0)
        {
            Talking.Warn(hero, "A guild's name has 3 to 30 letters.");
            return;
        }
        hero.Guild = new Guild(world.NextNumber(), name);
        hero.Guild.Ranks[hero] = Guild.Keeper;
        hero.Send(new JObject { ["Cmd"] = "newGuild", ["guild"] = hero.Guild.Record() });
    }

    [Request("gi")]
    static void Invite(GameWorld world, Hero hero, Request request)
    {
        if (Manages(hero) is not { } guild) return;
        if (world.Find(request.Text(0)) is not { IsCompanion: false } other || other.Guild != null || !other.Preferences["Guild"])
        {
            Talking.Warn(hero, $"{request.Text(0)} cannot join.");
            return;
        }
        guild.Asked.Add(other);
        other.Send(new JObject { ["Cmd"] = "guildinvite", ["guildID"] = guild.ID, ["owner"] = hero.Name, ["gName"] = guild.Name });
    }

    [Request("gia")]
    static void Accept(GameWorld world, Hero hero, Request request)
    {
        if (hero.Guild != null) return;
        if (world.Find(request.Text(0))?.Guild is not { } guild || !guild.Asked.Remove(hero))
        {
            Talking.Warn(hero, "That invitation is over.");
            return;
        }
        if (guild.Ranks.Count >= Guild.Most) { Talking.Warn(hero, "That guild is full."); return; }
        guild.Ranks[hero] = 0;
        hero.Guild = guild;
        foreach (var member in guild.Ranks.Keys.Where(m => m != hero))
        {
            member.Send(new JObject { ["Cmd"] = "gAddMem", ["player"] = guild.Member(hero) });
            Talking.Notice(member, $"{hero.Name} has joined {guild.Name}.");
        }
        hero.Send(new JObject { ["Cmd"] = "newGuild", ["guild"] = guild.Record() });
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
        if (Manages(hero) is not { } guild || guild.Ranks.Keys.FirstOrDefault(m => m.Uid == uid) is not { } member) return;
        int rank = guild.Ranks[member] + by;
        if (guild.Ranks[member] >= Guild.Keeper || rank is < 0 or > Guild.Officer) return;
        Rank(guild, member, rank);
    }

    static void Rank(Guild guild, Hero member, int rank)
    {
        string command = rank > guild.Ranks[member] ? "guildPromote" : "guildDemote";
        guild.Ranks[member] = rank;
        guild.Tell(new JObject { ["Cmd"] = command, ["rank"] = rank, ["userID"] = member.Uid });
    }

    [Request("gk")]
    static void Kick(GameWorld world, Hero hero, Request request)
    {
        // With one's own number one leaves.
        bool leaves = request.Int(0) == hero.Uid;
        if ((leaves ? hero.Guild : Manages(hero)) is not { } guild
            || guild.Ranks.Keys.FirstOrDefault(m => m.Uid == request.Int(0)) is not { } member
            || !leaves && guild.Ranks[member] >= Guild.Keeper)
            return;
        guild.Tell(new JObject { ["Cmd"] = "guildRemove", ["UserID"] = member.Uid });
        guild.Ranks.Remove(member);
        member.Guild = null;
        foreach (var other in guild.Ranks.Keys) Talking.Notice(other, $"{member.Name} has left {guild.Name}.");
        if (guild.Ranks.Count > 0 && !guild.Ranks.ContainsValue(Guild.Keeper))
            Rank(guild, guild.Ranks.MaxBy(r => r.Value).Key, Guild.Keeper);
        // Clients keep the guild of who has gone until the next sign-in.
        Talking.Notice(member, leaves ? $"You have left {guild.Name}." : $"{guild.Name} goes on without you.");
    }

    [Request("gmotd")]
    static void SetMessage(GameWorld world, Hero hero, Request request)
    {
        if (Manages(hero) is not { } guild) return;
        if (request.Text(0).Length > LongestMessage) Talking.Warn(hero, $"A guild's message has at most {LongestMessage} letters.");
        else guild.MOTD = request.Text(0);
        guild.Tell(new JObject { ["Cmd"] = "gMOTD", ["MOTD"] = guild.MOTD });
    }

    static Guild? Manages(Hero hero) => hero.Guild is { } guild && guild.Ranks[hero] >= Guild.Officer ? guild : null;
}
