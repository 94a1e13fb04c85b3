/*
 * Puts a guild invitation into the shared confirmation window. Both answers go out as
 * RequestGuildInvite with the owner's name, and only the command differs.
 */
using Everglow.AudioFx;
using Everglow.Ui.Windows;

namespace Everglow.Core.Comm.Messages;

public sealed class ResponseGuildInvite : Response
{
    public int guildID;
    public string? owner;
    public string? gName;

    public ResponseGuildInvite() => Cmd = "guildinvite";

    public override void Execute()
    {
        (UIConfirmation.ConfirmationMessage, UIConfirmation.Title) = ($"{owner} has invited you to join thie guild {gName}. Accept?", "Join Guild");
        (UIConfirmation.YesText, UIConfirmation.NoText) = ("Join", "Decline");
        // What an earlier question set is cleared before the new pair goes in, and the state
        // changes last, when texts and callbacks are in place.
        UIConfirmation.ClearCallbacks();
        UIConfirmation.SetCallBack(() => Tellum.Instance?.sendRequest(new RequestGuildInvite(owner ?? "", "gia")));
        UIConfirmation.SetDeclineCallback(() => Tellum.Instance?.sendRequest(new RequestGuildInvite(owner ?? "", "gid")));
        AudioManager.Play("SFX_Guild_Invite");
        UIManager.ChangeState("Confirm");
    }
}
