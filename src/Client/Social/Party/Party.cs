namespace Everglow.Social;

/// <summary>The party that the player is in.</summary>
public static class Party
{
    [PerVisit] static List<string> members = [];

    /// <summary>The others in it.</summary>
    public static IReadOnlyList<string> Members => members;
    [field: PerVisit] public static string? Leader { get; set; }
    public static bool InParty => members.Count > 0;
    /// <summary>Whoever is alone begins a party by inviting; in one only the leader invites.</summary>
    public static bool CanInvite => !InParty || UIChatActions.IsMe(Leader);

    public static void Update(IEnumerable<string?> names, string? leader)
    {
        members = [.. names.OfType<string>().Where(name => !UIChatActions.IsMe(name))];
        Leader = leader;
    }

    public static void Remove(string? name)
    {
        if (UIChatActions.IsMe(name)) Leave();
        else members.RemoveAll(member => member.Equals(name, StringComparison.OrdinalIgnoreCase));
    }

    public static void Leave() => (members, Leader) = ([], null);
}
