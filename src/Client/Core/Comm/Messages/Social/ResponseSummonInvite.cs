/*
 * Asks in the shared confirmation window whether to travel to a summoner, and answers with "sa" or
 * "sd" and the summoner's ID.
 */
using Everglow.Ui.Windows;

namespace Everglow.Core.Comm.Messages;

public sealed class ResponseSummonInvite : Response
{
    public string? summonerName;
    public int summonerID;

    public ResponseSummonInvite() => Cmd = "summonInvite";

    public override void Execute()
    {
        (UIConfirmation.ConfirmationMessage, UIConfirmation.Title) = ($"{summonerName} is requesting you. Travel to them?", "Summon Request");
        (UIConfirmation.YesText, UIConfirmation.NoText) = ("Travel", "Decline");
        UIConfirmation.ClearCallbacks();
        // The ID is read when the button is pressed, from this message, which the callback keeps
        // alive.
        UIConfirmation.SetCallBack(() => Tellum.Instance?.sendRequest(new RequestSummonAccept(summonerID)));
        UIConfirmation.SetDeclineCallback(() => Tellum.Instance?.sendRequest(new RequestSummonDecline(summonerID)));
        UIManager.ChangeState("Confirm");
    }
}
