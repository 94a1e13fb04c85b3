using Everglow.AudioFx;
using Everglow.Ui.Effects;
using Everglow.Ui.Windows;

namespace Everglow.Core.Comm.Messages;

public sealed class ResponseFriendRequest : Response
{
    public string? unm;

    public ResponseFriendRequest() => Cmd = "requestFriend";

    public override void Execute()
    {
        AudioManager.Play("SFX_Friend_Request");
        UIConfirmation.Ask("Request", UIChatActions.NeutralizeTags($"Accept friend request from {unm}?"), "Yes", () => Answer(new RequestFriendAccept(unm ?? "")), "No", () => Answer(new RequestFriendDecline(unm ?? "")));
    }

    static void Answer(Request answer)
    {
        Tellum.Instance?.sendRequest(answer);
        Scenes.First<UIFader>()?.FadeOut(0);
    }
}
