namespace Everglow.Social;

/// <summary>A member of a guild.</summary>
public sealed class GuildPlayer
{
    public int Rank;
    public int ID;
    public string? userName;
    public int Level;
    public string? Server;
}
