namespace Everglow.Entities;

/// <summary>One game server.</summary>
public sealed class ServerSelectData
{
    public string? Name;
    public string? IP;
    public int Port;
    public int playerCount;
    public int maxPlayers;
    public bool Online;
    public int chatOptions;
    public bool upgradeOnly;
    public string? Language;
    public int Level;
    /// <summary>The lowest account access that may see it.</summary>
    public int AccessLevel;

    public static List<ServerSelectData> Parse(string data) => Wire.Read<List<ServerSelectData>>(data) ?? [];
}
