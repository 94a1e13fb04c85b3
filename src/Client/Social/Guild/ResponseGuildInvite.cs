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
        AudioManager.Play("SFX_Guild_Invite");
        Invitation.Ask("Join Guild", $"{Util.PlainName(owner)} has invited you to join thie guild {Util.PlainName(gName)}. Accept?", "Join",
            new RequestGuildInvite(owner ?? "", "gia"), "Decline", new RequestGuildInvite(owner ?? "", "gid"));
    }
}
