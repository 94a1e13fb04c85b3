using Everglow.Audio;
using Everglow.Ui;

namespace Everglow.Social;

public sealed class ResponseGuildInvite : Response
{
    public int guildID;
    public string? owner;
    public string? gName;

    public ResponseGuildInvite() => Cmd = "guildinvite";

    public override void Execute()
    {
        AudioManager.Play("SFX_Guild_Invite");
        UIConfirmation.Ask("Join Guild", UIChatActions.NeutralizeTags($"{owner} has invited you to join thie guild {gName}. Accept?"), "Join", () => Answer("gia"), "Decline", () => Answer("gid"), true);
    }

    void Answer(string command) => Tellum.Instance?.sendRequest(new RequestGuildInvite(owner ?? "", command));
}
