namespace Everglow.Social;

public sealed class ResponsePartyInvite : Response
{
    public string? leaderName;
    public int ownerID;

    public ResponsePartyInvite() => Cmd = "pi";

    public override void Execute()
    {
        if (!Invitation.IsDeclined(leaderName, new RequestPartyDecline(ownerID))) UIPartyInvitePopup.Open(leaderName ?? "", ownerID);
    }
}
