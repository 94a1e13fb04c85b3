namespace Everglow.Core.Comm.Messages;

public sealed class ResponseGuildAddMember : Response
{
    public GuildPlayer? player;

    public ResponseGuildAddMember() => Cmd = "gAddMem";
}
