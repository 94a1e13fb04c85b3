using Everglow.Entities;

namespace Everglow.Social;

public sealed class ResponseFriendRequest : Response
{
    public string? unm;

    public ResponseFriendRequest() => Cmd = "requestFriend";

    public override void Execute()
    {
        var decline = new RequestFriendDecline(unm ?? "");
        if (Invitation.IsDeclined(unm, decline)) return;
        Invitation.Ask("Request", $"Accept friend request from {PlayerNames.Plain(unm)}?", "Yes", new RequestFriendAccept(unm ?? ""), "No",
            decline, "SFX_Friend_Request");
    }
}
