namespace Everglow.Social;

public sealed class ResponseGuildMOTD : Response
{
    public string? MOTD;

    public ResponseGuildMOTD() => Cmd = "gMOTD";

    public override void Execute()
    {
        if (Entities.Guild.Mine is not { } guild) return;
        guild.MOTD = MOTD;
        Entities.Guild.guildUpdate.Raise();
    }
}
