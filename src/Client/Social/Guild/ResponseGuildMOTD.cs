namespace Everglow.Core.Comm.Messages;

public sealed class ResponseGuildMOTD : Response
{
    public string? MOTD;

    public ResponseGuildMOTD() => Cmd = "gMOTD";

    public override void Execute()
    {
        if (Entity.myPlayerData.Info?.guild is { } guild) guild.MOTD = MOTD;
    }
}
