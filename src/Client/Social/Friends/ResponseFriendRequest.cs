using Everglow.Audio;
using Everglow.Ui;

namespace Everglow.Social;

public sealed class ResponseFriendRequest : Response
{
    public string? unm;

    public ResponseFriendRequest() => Cmd = "requestFriend";

    public override void Execute()
    {
        AudioManager.Play("SFX_Friend_Request");
        UIConfirmation.Ask("Request", UIChatActions.NeutralizeTags($"Accept friend request from {unm}?"), "Yes", () => Answer(new RequestFriendAccept(unm ?? "")), "No", () => Answer(new RequestFriendDecline(unm ?? "")), true);
    }

    static void Answer(Request answer) => Tellum.Instance?.sendRequest(answer);
}
