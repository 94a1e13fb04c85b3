namespace Everglow.Core.Comm.Messages;

public sealed class ResponseGuildRemove : Response
{
    public int UserID;

    public ResponseGuildRemove() => Cmd = "guildRemove";
}
