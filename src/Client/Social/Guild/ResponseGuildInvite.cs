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
        string question = $"{PlayerNames.Plain(owner)} has invited you to join thie guild {Util.PlainName(name)}. Accept?";
        Invitation.Ask(owner, "Join Guild", question, "Join", accept, "Decline", decline, name, "SFX_Guild_Invite");
    }
}
