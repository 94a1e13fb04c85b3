namespace Everglow.Social;

public sealed class ResponseGuildPromote : Response
{
    public int rank;
    public int userID;

    public ResponseGuildPromote() => Cmd = "guildPromote";

    public override void Execute() => Entities.Guild.Mine?.setRank(userID, rank);
}
