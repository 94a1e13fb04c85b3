using Everglow.Entities;

namespace Everglow.Social;

public sealed class ResponseNewGuild : Response
{
    public Guild? guild;

    public ResponseNewGuild() => Cmd = "newGuild";

    public override void Execute()
    {
        if (Entity.myPlayerData.Info is not { } info) return;
        info.guild = guild;
        Entities.Guild.guildUpdate.Raise();
    }
}
