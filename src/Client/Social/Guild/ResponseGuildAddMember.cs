using Everglow.Entities;

namespace Everglow.Social;

public sealed class ResponseGuildAddMember : Response
{
    public GuildPlayer? player;

    public ResponseGuildAddMember() => Cmd = "gAddMem";
}
