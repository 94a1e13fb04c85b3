using Everglow.Entities;

namespace Everglow.Social;

public sealed class ResponseNewGuild : Response
{
    public Guild? guild;

    public ResponseNewGuild() => Cmd = "newGuild";

    public override void Execute()
    {
        if (Entity.myPlayerData.Info is { } info) info.guild = guild;
    }
}

public sealed class PlayerGuildInfo
{
    public string? Name;
    public int MaxMembers;
    public int GuildID;
    public string? MOTD;
    public List<GuildUser>? ul;
}

public sealed class GuildUser
{
    public int Rank;
    public int ID;
    public string? userName;
    public int Level;
    public string? Server;
}
