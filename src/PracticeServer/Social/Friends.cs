namespace Everglow.PracticeServer;

/// <summary>Friend lists, and messages when friends come and go.</summary>
static class Friends
{
    public static JObject Record(Hero friend) => new()
    {
        ["Level"] = friend.Level, ["ID"] = friend.Uid, ["Name"] = friend.Name, ["Server"] = friend.Area == null ? "Offline" : "Practice"
    };

    [Request("requestFriend")]
    static void Ask(GameWorld world, Hero hero, Request request)
    {
        if (world.Find(request.Text(0)) is not { } other || other == hero) Talking.Warn(hero, "Nobody of that name is about.");
        else if (!other.Preferences["Friend"]) Talking.Warn(hero, $"{other.Name} has enough friends. Both of them.");
        else if (other.IsCompanion) world.Clock.After(1500, () => Befriend(world, hero, other));
        else
        {
            other.FriendAsks.Add(hero.Uid);
            other.Send(new JObject { ["Cmd"] = "requestFriend", ["unm"] = hero.Name });
            Talking.Notice(hero, $"{other.Name} has been asked.");
        }
    }

    [Request("addFriend")]
    static void Accept(GameWorld world, Hero hero, Request request)
    {
        if (world.Find(request.Text(0)) is not { } other) Talking.Warn(hero, $"{request.Text(0)} has left.");
        else if (hero.FriendAsks.Remove(other.Uid) || hero.Friends.Contains(other.Uid)) Befriend(world, hero, other);
        else Talking.Warn(hero, "That question is over.");
    }

    [Request("declineFriend")]
    static void Decline(GameWorld world, Hero hero, Request request)
    {
        if (world.Find(request.Text(0)) is { } other && hero.FriendAsks.Remove(other.Uid))
            Talking.Notice(other, $"{hero.Name} would rather not.");
    }

    static void Befriend(GameWorld world, Hero hero, Hero other)
    {
        foreach (var (one, friend) in new[] { (hero, other), (other, hero) })
        {
            bool isNew = one.Friends.Add(friend.Uid);
            // Who asks again may have missed the first answer.
            one.Send(new JObject { ["Cmd"] = "addFriend", ["friend"] = Record(friend) });
            if (!isNew) continue;
            Talking.Notice(one, $"{friend.Name} is your friend now.");
            Tasks.Progress(world, one, TaskKind.AddFriend, friend.Uid);
        }
    }

    [Request("deleteFriend")]
    static void Drop(GameWorld world, Hero hero, Request request)
    {
        hero.Send(new JObject { ["Cmd"] = "deleteFriend", ["ID"] = request.Int(0) });
        if (!hero.Friends.Remove(request.Int(0))) return;
        if (world.Accounts.Player(request.Int(0)) is not { } other || !other.Friends.Remove(hero.Uid)) return;
        other.Send(new JObject { ["Cmd"] = "deleteFriend", ["ID"] = hero.Uid });
    }

    public static void Tell(GameWorld world, Hero hero, string where)
    {
        foreach (var friend in hero.Friends.Select(world.Find).OfType<Hero>())
            friend.Send(new JObject { ["Cmd"] = "FriendUpdate", ["ID"] = hero.Uid, ["status"] = where });
    }
}
