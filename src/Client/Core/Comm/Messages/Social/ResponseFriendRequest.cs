/*
 * Asks the player about a friend request in the shared confirmation window, and sends the answer
 * to the server through Tellum.
 */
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
        (UIConfirmation.ConfirmationMessage, UIConfirmation.Title) = ($"Accept friend request from {unm}?", "Request");
        (UIConfirmation.YesText, UIConfirmation.NoText) = ("Yes", "No");
        AudioManager.Play("SFX_Friend_Request");
        // The callbacks are shared by all questions, so those of an earlier one go before the new
        // pair is set.
        UIConfirmation.ClearCallbacks();
        UIConfirmation.SetCallBack(() => Answer(new RequestFriendAccept(unm ?? "")));
        UIConfirmation.SetDeclineCallback(() => Answer(new RequestFriendDecline(unm ?? "")));
        UIManager.ChangeState("Confirm");
    }

    /// <summary>
    /// Sends the choice if there is a Tellum instance; the fade follows either way.
    /// </summary>
    static void Answer(Request answer)
    {
        Tellum.Instance?.sendRequest(answer);
        Scenes.First<UIFader>()?.FadeOut(0);
    }
}
