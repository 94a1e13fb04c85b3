namespace Everglow.Entities;

/// <summary>The clones that staff watch in a fight. All of their auras are shown, as for the player himself.</summary>
public static class DevCloneLive
{
    [PerVisit] static HashSet<int> uids = [];

    /// <summary>Replaces them by the players with these numbers.</summary>
    public static void Apply(IEnumerable<int> clones)
    {
        var before = uids;
        uids = [.. clones];
        if (uids.SetEquals(before)) return;
        foreach (int uid in before.Union(uids)) Entity.Nearby($"p:{uid}")?.AuraIcons.Refresh();
    }

    public static void Clear() => Apply([]);

    public static bool Owns(Entity? entity) => uids.Count > 0 && entity is Player && uids.Contains(entity.ID);
}
