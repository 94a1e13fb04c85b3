namespace Everglow.PracticeServer;

sealed class Party(int id, Hero owner)
{
    public const int Most = 5;

    public int ID => id;
    public Hero Owner { get; set; } = owner;
    public List<Hero> Members { get; } = [owner];
    public HashSet<Hero> Asked { get; } = [];
    /// <summary>Whether anybody has joined. Until then its founder is free to join another one.</summary>
    public bool HasBegun => Members.Count > 1;
}

/// <summary>Parties of up to five.</summary>
static class Parties
{
    [Request("pi")]
    static void Invite(GameWorld world, Hero hero, Request request)
    {
        if (world.Find(request.Text(0)) is not { } other || other == hero) { Talking.Warn(hero, "Nobody of that name is about."); return; }
        Invite(world, hero, other);
    }

    public static void Invite(GameWorld world, Hero hero, Hero other)
    {
        if (other.Party is { HasBegun: true })
        {
            Talking.Warn(hero, $"{other.Name} is in a party already.");
            // One of them may have missed that it is this one.
            if (other.Party == hero.Party) Show(other.Party);
            return;
        }
        if (!other.Preferences["Party"]) { Talking.Warn(hero, $"{other.Name} would rather be alone."); return; }
        var party = hero.Party ??= new Party(world.NextNumber(), hero);
        if (party.Members.Count >= Party.Most) { Talking.Warn(hero, "Your party is full."); return; }
        party.Asked.Add(other);
        other.Send(new JObject { ["Cmd"] = "pi", ["leaderName"] = hero.Name, ["ownerID"] = party.Owner.Uid });
        if (other.IsCompanion) world.Clock.After(1200, () => Join(world, other, party));
        else Talking.Notice(hero, $"{other.Name} has been asked.");
    }

    [Request("pa")]
    static void Join(GameWorld world, Hero hero, Request request)
    {
        var party = world.Find(request.Int(0))?.Party;
        // Two who invite each other both accept, and the first answer has brought them together.
        if (party != null && party == hero.Party) hero.Send(Record(party));
        else if (hero.Party is { HasBegun: true }) Talking.Warn(hero, "You are in a party already.");
        else if (party?.Asked.Contains(hero) == true) Join(world, hero, party);
        else Talking.Warn(hero, "That party is over.");
    }

    static void Join(GameWorld world, Hero hero, Party party)
    {
        if (!party.Asked.Remove(hero) || hero.Party is { HasBegun: true }) return;
        if (party.Members.Count >= Party.Most) { Talking.Warn(hero, "That party is full."); return; }
        hero.Party = party;
        party.Members.Add(hero);
        Show(party);
        TellOthers(party, hero, $"{hero.Name} has joined the party.");
        Talking.Notice(hero, $"You are in the party of {party.Owner.Name} now.");
        foreach (var member in party.Members) Achievements.Earn(world, member, feat => feat.party, 1);
    }

    /// <summary>Takes a hero back whose connection was broken, or whose server has ended.</summary>
    /// <remarks>A party that ended with it begins again with those who are still free.</remarks>
    public static void Return(GameWorld world, Hero hero)
    {
        if (hero.PartyID == 0) return;
        var others = world.Heroes.Values.Where(other => other.Area != null && other.PartyID == hero.PartyID).ToList();
        if (others.Count >= Party.Most) hero.PartyID = 0;
        if (others.Count is 0 or >= Party.Most) return;
        var party = others.Find(static other => other.Party is { HasBegun: true })?.Party
            ?? new(hero.PartyID, others.Find(static other => !other.IsCompanion) ?? hero);
        foreach (var member in others.Append(hero))
        {
            if (!party.Members.Contains(member)) party.Members.Add(member);
            member.Party = party;
        }
        TellOthers(party, hero, $"{hero.Name} is back in the party.");
    }

    static void TellOthers(Party party, Hero hero, GameLine line)
    {
        foreach (var member in party.Members)
            if (member != hero) Talking.Notice(member, line);
    }

    static JObject Record(Party party) => new()
    {
        ["Cmd"] = "pa", ["owner"] = party.Owner.Name, ["pid"] = party.ID, ["members"] = new JArray(party.Members.Select(m => new JObject
        {
            ["name"] = m.Name, ["map"] = m.Area?.Map.name ?? "", ["accessLevel"] = m.Access
        }))
    };

    public static void Show(Party party)
    {
        var news = Record(party);
        foreach (var member in party.Members)
        {
            member.Send(news);
            member.Shared = null;
        }
    }

    /// <summary>Tells members in other cells of the map how a player is; those nearby see every blow. Called every second.</summary>
    public static void Share(Hero hero)
    {
        var now = (hero.HP, (int)hero.RP);
        if (hero.Party is not { } party || hero.Shared == now) return;
        hero.Shared = now;
        foreach (var member in party.Members)
            if (member.Area == hero.Area && member.Frame != hero.Frame) member.Send(Balance.Health(hero));
    }

    [Request("pd")]
    static void Decline(GameWorld world, Hero hero, Request request)
    {
        if (world.Find(request.Int(0)) is { Party: { } party } && party.Asked.Remove(hero))
            TellOthers(party, hero, $"{hero.Name} would rather not.");
    }

    [Request("pl")]
    static void Quit(GameWorld world, Hero hero, Request request)
    {
        if (hero.Party is { HasBegun: true })
        {
            Leave(hero, "l");
            return;
        }
        Talking.Warn(hero, "You are not in a party.");
        // He may still see one, if he has missed its end.
        hero.Send(new JObject { ["Cmd"] = "pc" });
    }

    [Request("pk")]
    static void Kick(GameWorld world, Hero hero, Request request)
    {
        if (hero.Party is not { } party || party.Owner != hero) return;
        if (world.Find(request.Text(0)) is { } other && other != hero && other.Party == party) Leave(other, "k");
        // Who is gone already is still there for those who have not heard of it.
        else hero.Send(Record(party));
    }

    /// <param name="how">"l" when he leaves, "k" when he is kicked, and nothing when his connection ends.</param>
    public static void Leave(Hero hero, string how)
    {
        if (hero.Party is not { } party) return;
        int id = how == "" ? hero.PartyID : 0;
        TellOthers(party, hero,
            hero.Name + how switch { "l" => " has left the party.", "k" => " has been kicked from the party.", _ => " has gone offline." });
        foreach (var member in party.Members)
            member.Send(new JObject { ["Cmd"] = "pr", ["pid"] = party.ID, ["typ"] = how, ["unm"] = hero.Name });
        party.Members.Remove(hero);
        (hero.PartyID, hero.Party) = (id, null);
        if (party.Members.Any(m => !m.IsCompanion) && party.Members.Count > 1)
        {
            if (party.Owner == hero) Promote(party, party.Members.First(m => !m.IsCompanion));
            return;
        }
        foreach (var member in party.Members)
        {
            (member.PartyID, member.Party) = (id, null);
            member.Send(new JObject { ["Cmd"] = "pc", ["pid"] = party.ID });
        }
    }

    [Request("pp")]
    static void Promote(GameWorld world, Hero hero, Request request)
    {
        if (hero.Party is { } party && party.Owner == hero && world.Find(request.Text(0)) is { } other && other.Party == party)
            Promote(party, other);
    }

    static void Promote(Party party, Hero owner)
    {
        party.Owner = owner;
        foreach (var member in party.Members) member.Send(new JObject { ["Cmd"] = "pp", ["Owner"] = owner.Name });
        TellOthers(party, owner, $"{owner.Name} leads the party now.");
        Talking.Notice(owner, "You lead the party now.");
    }
}
