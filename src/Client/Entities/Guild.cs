namespace Everglow.Entities;

/// <summary>The player's guild.</summary>
public sealed class Guild
{
    public int ID;
    public string? Name;
    public int maxMembers;
    public DateTime dateUpdated;
    public string? MOTD;
    public Dictionary<int, GuildPlayer> Users = [];
}

/// <summary>A member of a guild.</summary>
public sealed class GuildPlayer
{
    public int Rank;
    public int ID;
    public string? userName;
    public int Level;
    public string? Server;
}
