using Everglow.Audio;

namespace Everglow.Social;

public sealed class ResponseFriendRequest : Response
{
    public string? unm;

    public ResponseFriendRequest() => Cmd = "requestFriend";

    public override void Execute()
    {
        AudioManager.Play("SFX_Friend_Request");
        Invitation.Ask("Request", $"Accept friend request from {Util.PlainName(unm)}?",
            "Yes", new RequestFriendAccept(unm ?? ""), "No", new RequestFriendDecline(unm ?? ""));
    }
}
