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
        RequestGuildInvite accept = new(owner ?? "", "gia"), decline = new(owner ?? "", "gid");
        string name = UIChatActions.WithoutInvisible(gName ?? "", false);
        if (Invitation.IsDeclined(owner, decline, name)) return;
        AudioManager.Play("SFX_Guild_Invite");
        Invitation.Ask("Join Guild", $"{owner} has invited you to join thie guild {name}. Accept?", "Join", accept, "Decline", decline);
    }
}
