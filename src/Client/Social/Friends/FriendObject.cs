namespace Everglow.Social;

/// <summary>A friend as the server sends it.</summary>
public sealed class FriendObject
{
    public int Level;
    public int ID;
    public string? Name;
    /// <summary>The server the friend is on, or "Offline".</summary>
    public string? Server;
}
