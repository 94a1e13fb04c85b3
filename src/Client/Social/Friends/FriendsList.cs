using Everglow.Entities;

namespace Everglow.Social;

/// <summary>The player's friends, as the server tells them.</summary>
public static class FriendsList
{
    [PerVisit] static readonly Dictionary<int, FriendObject> friends = [];

    public static Signal FriendsChanged { get; } = new();

    public static IReadOnlyCollection<FriendObject> All => friends.Values;
    public static FriendObject? getFriend(int id) => friends.GetValueOrDefault(id);
    public static FriendObject? getFriend(string? name) =>
        friends.Values.FirstOrDefault(friend => string.Equals(friend.Name, name, StringComparison.OrdinalIgnoreCase));

    /// <summary>Takes the list of the sign-in. A friend who is there twice counts once.</summary>
    public static void Init(IEnumerable<FriendObject>? all)
    {
        friends.Clear();
        foreach (var friend in (all ?? []).Take(PlayerNames.MostKnown)) friends.TryAdd(friend.ID, friend);
        FriendsChanged.Raise();
    }

    public static void AddFriend(FriendObject friend)
    {
        if (friends.Count < PlayerNames.MostKnown && friends.TryAdd(friend.ID, friend)) FriendsChanged.Raise();
    }

    public static void removeFriend(int id)
    {
        if (friends.Remove(id)) FriendsChanged.Raise();
    }

    /// <summary>Tells where a friend is now.</summary>
    public static void updateFriend(int id, string? status)
    {
        if (getFriend(id) is not { } friend) return;
        friend.Server = status;
        FriendsChanged.Raise();
    }
}
