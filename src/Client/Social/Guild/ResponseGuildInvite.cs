using Everglow.Audio;

namespace Everglow.Social;

public sealed class ResponseGuildInvite : Response
{
    public int guildID;
    public string? owner;
    public string? gName;

    public ResponseGuildInvite() => Cmd = "guildinvite";

    public override void Execute()
    {
        var decline = new RequestGuildInvite(owner ?? "", "gid");
        string? name = UIChatActions.Censor(gName, false);
        if (Invitation.IsDeclined(owner, decline, name)) return;
        AudioManager.Play("SFX_Guild_Invite");
        Invitation.Ask("Join Guild", $"{owner} has invited you to join thie guild {name}. Accept?", "Join", new RequestGuildInvite(owner ?? "", "gia"), "Decline", decline);
    }
}
