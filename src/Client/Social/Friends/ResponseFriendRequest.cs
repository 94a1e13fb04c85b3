using Everglow.Entities;

namespace Everglow.Social;

public sealed class ResponseFriendRequest : Response
{
    public string? unm;

    public ResponseFriendRequest() => Cmd = "requestFriend";

    public override void Execute()
    {
        Invitation.Ask(unm, "Request", $"Accept friend request from {PlayerNames.Plain(unm)}?", "Yes", new RequestFriendAccept(unm ?? ""),
            "No", new RequestFriendDecline(unm ?? ""), "", "SFX_Friend_Request");
    }
}
