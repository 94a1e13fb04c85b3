namespace Everglow.Social;

public sealed class ResponsejoinGuildBroadcast : Response
{
    public int UserID;
    public string? guildName;

    public ResponsejoinGuildBroadcast() => Cmd = "joinGuild";

    public override void Execute() { }
}
