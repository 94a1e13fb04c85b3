using Everglow.Entities;

namespace Everglow.Social;

public sealed class ResponseGuildAddMember : Response
{
    public GuildPlayer? player;

    public ResponseGuildAddMember() => Cmd = "gAddMem";

    public override void Execute()
    {
        if (player != null) Entities.Guild.Mine?.addMember(player);
    }
}
