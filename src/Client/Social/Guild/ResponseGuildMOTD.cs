using Everglow.Entities;

namespace Everglow.Social;

public sealed class ResponseGuildMOTD : Response
{
    public string? MOTD;

    public ResponseGuildMOTD() => Cmd = "gMOTD";

    public override void Execute()
    {
        if (Entity.myPlayerData.Info?.guild is { } guild) guild.MOTD = MOTD;
    }
}
