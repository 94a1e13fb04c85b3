namespace Everglow.Entities;

/// <summary>The guild of a player, with its members.</summary>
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
