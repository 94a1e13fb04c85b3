using Everglow.Entities;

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
        string question = $"{PlayerNames.Plain(owner)} has invited you to join thie guild {Util.PlainName(name)}. Accept?";
        Invitation.Ask("Join Guild", question, "Join", accept, "Decline", decline, "SFX_Guild_Invite");
    }
}
