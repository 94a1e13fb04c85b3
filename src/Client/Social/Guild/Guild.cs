namespace Everglow.Social;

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
