namespace Everglow.Entities;

/// <summary>The player's guild.</summary>
public sealed class Guild
{
    /// <summary>From this rank on, members manage the others.</summary>
    public const int Officer = 2;

    /// <summary>Raised when the guild, its message or a member has changed.</summary>
    public static Signal guildUpdate { get; } = new();

    public int ID;
    public string? Name;
    public int maxMembers;
    public DateTime dateUpdated;
    public string? MOTD;
    public Dictionary<int, GuildPlayer> Users = [];

    /// <summary>The guild of the player; null without one.</summary>
    public static Guild? Mine => Entity.myPlayerData.Info?.guild;

    /// <summary>The player's own rank.</summary>
    public int GetRank() => GetRank(Entity.mainPlayer?.ID ?? 0);
    /// <summary>0 for those who are no members.</summary>
    public int GetRank(int id) => getPlayer(id)?.Rank ?? 0;
    public GuildPlayer? getPlayer(int id) => Users.GetValueOrDefault(id);

    public void setRank(int userID, int rank)
    {
        if (getPlayer(userID) is not { } member) return;
        member.Rank = rank;
        guildUpdate.Raise();
    }

    public void removeMember(int userID)
    {
        if (Users.Remove(userID)) guildUpdate.Raise();
    }

    public void addMember(GuildPlayer player)
    {
        if (Users.Count < PlayerNames.MostKnown && Users.TryAdd(player.ID, player)) guildUpdate.Raise();
    }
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
