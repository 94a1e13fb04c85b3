namespace Everglow.Social;

public sealed class ResponseGuildPromote : Response
{
    public int rank;
    public int userID;

    public ResponseGuildPromote() => Cmd = "guildPromote";
}
