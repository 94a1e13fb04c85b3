using Everglow.Ui;

namespace Everglow.Social;

/// <summary>The party that the player is in.</summary>
public static class Party
{
    [PerVisit] static List<string> members = [];

    /// <summary>The other members.</summary>
    public static IReadOnlyList<string> Members => members;
    [field: PerVisit] public static string? Leader { get; set; }
    public static bool InParty => members.Count > 0;
    /// <summary>A player without a party starts one by inviting; in a party only the leader invites.</summary>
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

    [ChatCommand("partyinvite")]
    static void HandlePartyInvite(string[] words)
    {
        if (words is not [_, not "", ..]) return;
        if (CanInvite) Tellum.Instance?.sendRequest(new RequestPartyInvite(string.Join(' ', words[1..])));
        else ChatLines.Warn("Only the party leader can invite new members.");
    }

    [ChatCommand("partyleave")] static void HandlePartyLeave() => Tellum.Instance?.sendRequest(new RequestPartyLeave());

    [ChatCommand("partykick")]
    static void HandlePartyKick(string[] words) => UIChatActions.SendTo(words, static name => new RequestParty("pk", name));

    [ChatCommand("partypromote")]
    static void HandlePartyPromote(string[] words) => UIChatActions.SendTo(words, static name => new RequestParty("pp", name));
}
