using Everglow.Engine.Graphics;
using Everglow.Entities;

namespace Everglow.Figures;

/// <summary>Where hundreds of players are, most of their figures take turns in being posed.</summary>
public static class Crowd
{
    const int Group = 150;                         // players; each further group of that size adds a turn

    /// <summary>Whether the player looks at somebody more closely than at others.</summary>
    public static Func<Player, bool> IsFriend { get; set; } = static _ => false;

    internal static void TakeTurns()
    {
        int turns = 1 + Entity.playersByID.Count / Group;
        foreach (var it in Entity.playersByID.Values)
            if (it.eGO?.Get<SortingGroup>() is { } group)
                group.Turns = it.isMainPlayer || it == Entity.mainPlayer?.target || turns > 1 && IsFriend(it) ? 1 : turns;
    }
}
