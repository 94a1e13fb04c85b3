namespace Everglow.Core.Comm.Messages;

public sealed class ResponseGuildPromote : Response
{
    public int rank;
    public int userID;

    public ResponseGuildPromote() => Cmd = "guildPromote";
}
