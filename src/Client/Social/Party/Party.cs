using Everglow.Ui;

namespace Everglow.Social;

/// <summary>The party that the player is in.</summary>
public static class Party
{
    [PerVisit] static List<PartyMemberData> others = [];

    /// <summary>Raised when members come or go, or the leader changes.</summary>
    public static Signal Changed { get; } = new();

    /// <summary>The other members.</summary>
    public static IReadOnlyList<PartyMemberData> Others => others;
    public static IEnumerable<string> MemberNames => others.Select(static member => member.name!);
    /// <summary>Whether that player is one of the others.</summary>
    public static bool IsPartyMember(string? name)
    {
        foreach (var member in others)
            if (member.name!.Equals(name, StringComparison.OrdinalIgnoreCase)) return true;
        return false;
    }

    [field: PerVisit] public static string? Leader { get; private set; }
    public static bool InParty => others.Count > 0;
    public static bool IsLeader => UIChatActions.IsMe(Leader);
    /// <summary>A player without a party starts one by inviting; in a party only the leader invites.</summary>
    public static bool CanInvite => !InParty || IsLeader;

    public static void UpdatePartyData(IEnumerable<PartyMemberData> all, string? leader)
    {
        others = [.. all.Where(static member => !string.IsNullOrEmpty(member.name) && !UIChatActions.IsMe(member.name))];
        Leader = others.Count == 0 ? null : leader;
        UIPartyInvitePopup.DestroyAllOpenPopups();
        Changed.Raise();
    }

    public static void SetLeader(string? name)
    {
        Leader = name;
        Changed.Raise();
    }

    public static void RemoveMember(string? name, bool isKicked)
    {
        if (UIChatActions.IsMe(name))
        {
            ClearParty();
            UIChat.sendMessage(isKicked ? "You have been kicked from the party." : "You have left the party.", "warning");
        }
        else if (others.RemoveAll(member => member.name!.Equals(name, StringComparison.OrdinalIgnoreCase)) > 0) Changed.Raise();
    }

    public static void ClearParty()
    {
        (others, Leader) = ([], null);
        Changed.Raise();
    }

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
