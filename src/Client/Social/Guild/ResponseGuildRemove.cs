namespace Everglow.Social;

public sealed class ResponseGuildRemove : Response
{
    public int UserID;

    public ResponseGuildRemove() => Cmd = "guildRemove";
}
