namespace Everglow.Social;

public sealed class ResponseGuildDemote : Response
{
    public int rank;
    public int userID;

    public ResponseGuildDemote() => Cmd = "guildDemote";

    public override void Execute() => Entities.Guild.Mine?.setRank(userID, rank);
}
