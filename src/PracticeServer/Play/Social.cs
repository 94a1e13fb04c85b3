/*
 * Keeps parties and friendships between heroes. Joining a party and making friends both take two
 * steps: asking leaves a mark, in Party.Asked or in FriendAsks, and accepting works only if that
 * mark is there and uses it up. Companions accept by themselves after a delay on the world's
 * clock. Party.Members and each member's Party must agree, so Join and LeaveParty change both
 * together and then tell the members.
 */
using Newtonsoft.Json.Linq;

namespace Everglow.PracticeServer.Play;

/// <summary>
/// The owner is a member from the start, but hero.Party is not set here; whoever makes a party must
/// store it on the owner.
/// </summary>
sealed class Party(int id, Hero owner)
{
    /// <summary>
    /// Counts the owner too, so there is room for four others.
    /// </summary>
    public const int Most = 5;

    public int ID => id;
    public Hero Owner { get; set; } = owner;
    public List<Hero> Members { get; } = [owner];
    public HashSet<Hero> Asked { get; } = [];
}

/// <summary>Parties and friends.</summary>
static class Social
{
    public static void InviteToParty(GameWorld world, Hero hero, Request request)
    {
        if (world.Find(request.Text(0)) is not { } other || other == hero) { Talking.Notice(hero, "Nobody of that name is about.", "warning"); return; }
        Invite(world, hero, other);
    }

    public static void Invite(GameWorld world, Hero hero, Hero other)
    {
        // Both refusals come before the party is made, so asking somebody who cannot or will not
        // come does not leave the hero in a new one.
        if (other.Party is not null) { Talking.Notice(hero, $"{other.Name} is in a party already.", "warning"); return; }
        if (!other.Wishes["Party"]) { Talking.Notice(hero, $"{other.Name} would rather be alone.", "warning"); return; }
        // A hero without a party gets one now, before any answer. The inviter need not be the
        // owner of an existing party, which is why the invitation carries the owner's Uid:
        // JoinParty finds the party through the hero with that number.
        var party = hero.Party ??= new Party(world.NextNumber(), hero);
        if (party.Members.Count >= Party.Most) { Talking.Notice(hero, "Your party is full.", "warning"); return; }
        party.Asked.Add(other);
        other.Send(new JObject { ["Cmd"] = "pi", ["leaderName"] = hero.Name, ["ownerID"] = party.Owner.Uid });
        // Much can change during the wait, so Join tests everything again when the time comes.
        if (other.IsCompanion) world.Clock.After(1200, () => Join(world, other, party));
    }

    public static void JoinParty(GameWorld world, Hero hero, Request request)
    {
        if (world.Find(request.Int(0))?.Party is { } party) Join(world, hero, party);
    }

    static void Join(GameWorld world, Hero hero, Party party)
    {
        // Remove stands first, so an invitation is used up even if the party turns out to be full.
        // The size is tested again because several may be asked while only one place is left.
        if (!party.Asked.Remove(hero) || hero.Party is not null || party.Members.Count >= Party.Most) return;
        hero.Party = party;
        party.Members.Add(hero);
        Show(party);
        foreach (var member in party.Members) Tasks.Earn(world, member, "party", 1);
    }

    /// <summary>
    /// Sends the whole member list to everybody, the newcomer included. A member without an area is
    /// shown with an empty map name.
    /// </summary>
    static void Show(Party party)
    {
        var news = new JObject
        {
            ["Cmd"] = "pa", ["owner"] = party.Owner.Name, ["pid"] = party.ID, ["members"] = new JArray(party.Members.Select(m => new JObject
            {
                ["name"] = m.Name, ["map"] = m.Area?.Map.Name ?? "", ["accessLevel"] = m.Access
            }))
        };
        foreach (var member in party.Members) member.Send(news);
    }

    public static void DeclineParty(GameWorld world, Hero hero, Request request)
    {
        // The number leads to a hero and through that hero to the party; the notice goes to that
        // same hero.
        if (world.Find(request.Int(0)) is not { Party: { } party } owner) return;
        party.Asked.Remove(hero);
        Talking.Notice(owner, $"{hero.Name} would rather be alone.");
    }

    public static void QuitParty(GameWorld world, Hero hero, Request request) => LeaveParty(world, hero, "l");

    public static void KickFromParty(GameWorld world, Hero hero, Request request)
    {
        if (hero.Party is { } party && party.Owner == hero && world.Find(request.Text(0)) is { } other && other != hero && other.Party == party)
            LeaveParty(world, other, "k");
    }

    /// <summary>
    /// Quitting and being kicked both end here; how is passed on to the clients as typ. The message
    /// goes out before the removal, so the one who leaves gets it too.
    /// </summary>
    public static void LeaveParty(GameWorld world, Hero hero, string how)
    {
        if (hero.Party is not { } party) return;
        foreach (var member in party.Members) member.Send(new JObject { ["Cmd"] = "pr", ["pid"] = party.ID, ["typ"] = how, ["unm"] = hero.Name });
        party.Members.Remove(hero);
        hero.Party = null;
        // A party lives on with at least two members of whom one is not a companion. If one of two
        // players leaves, or a player leaves two companions behind, it is dissolved.
        if (party.Members.Any(m => !m.IsCompanion) && party.Members.Count > 1)
        {
            // First cannot fail here, because the test above found a member who is not a
            // companion.
            if (party.Owner == hero) Promote(party, party.Members.First(m => !m.IsCompanion));
            return;
        }
        foreach (var member in party.Members)
        {
            member.Party = null;
            member.Send(new JObject { ["Cmd"] = "pc", ["pid"] = party.ID });
        }
    }

    public static void PromoteInParty(GameWorld world, Hero hero, Request request)
    {
        if (hero.Party is { } party && party.Owner == hero && world.Find(request.Text(0)) is { } other && other.Party == party) Promote(party, other);
    }

    /// <summary>
    /// The new owner must already be a member; both callers see to that.
    /// </summary>
    static void Promote(Party party, Hero owner)
    {
        party.Owner = owner;
        foreach (var member in party.Members) member.Send(new JObject { ["Cmd"] = "pp", ["Owner"] = owner.Name });
    }

    public static JObject FriendRecord(Hero friend) =>
        new() { ["Level"] = friend.Level, ["ID"] = friend.Uid, ["Name"] = friend.Name, ["Server"] = friend.Area is null ? "Offline" : "Practice" };

    public static void AskFriend(GameWorld world, Hero hero, Request request)
    {
        if (world.Find(request.Text(0)) is not { } other || other == hero) Talking.Notice(hero, "Nobody of that name is about.", "warning");
        else if (!other.Wishes["Friend"]) Talking.Notice(hero, $"{other.Name} has enough friends. Both of them.", "warning");
        else if (other.IsCompanion) world.Clock.After(1500, () => Befriend(world, hero, other));
        else
        {
            // The mark is kept on the hero who was asked and holds the asker's Uid, which is what
            // AcceptFriend looks for.
            other.FriendAsks.Add(hero.Uid);
            other.Send(new JObject { ["Cmd"] = "requestFriend", ["unm"] = hero.Name });
        }
    }

    public static void AcceptFriend(GameWorld world, Hero hero, Request request)
    {
        // Remove is test and clean-up in one: without an earlier request it gives false and
        // nothing happens.
        if (world.Find(request.Text(0)) is { } other && hero.FriendAsks.Remove(other.Uid)) Befriend(world, hero, other);
    }

    static void Befriend(GameWorld world, Hero hero, Hero other)
    {
        foreach (var (one, friend) in new[] { (hero, other), (other, hero) })
        {
            // Friendship is entered on both sides, but a side that already has it is skipped, so
            // it gets no second message and no task progress.
            if (!one.Friends.Add(friend.Uid)) continue;
            one.Send(new JObject { ["Cmd"] = "addFriend", ["friend"] = FriendRecord(friend) });
            Tasks.Progress(world, one, TaskKind.AddFriend, friend.Uid);
        }
    }

    public static void DropFriend(GameWorld world, Hero hero, Request request)
    {
        // The hero's own list decides whether anything happens. The other side is then cleared and
        // told only if it is found and had the hero as a friend.
        if (!hero.Friends.Remove(request.Int(0))) return;
        hero.Send(new JObject { ["Cmd"] = "deleteFriend", ["ID"] = request.Int(0) });
        if (world.Find(request.Int(0)) is not { } other || !other.Friends.Remove(hero.Uid)) return;
        other.Send(new JObject { ["Cmd"] = "deleteFriend", ["ID"] = hero.Uid });
    }

    public static void TellFriends(GameWorld world, Hero hero, string where)
    {
        // Find gives null for a friend who is not about, and OfType drops those.
        foreach (var friend in hero.Friends.Select(world.Find).OfType<Hero>())
            friend.Send(new JObject { ["Cmd"] = "FriendUpdate", ["ID"] = hero.Uid, ["status"] = where });
    }
}
