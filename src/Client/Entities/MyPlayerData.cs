namespace Everglow.Entities;

/// <summary>What only the signed-in player knows of the own character.</summary>
public sealed class MyPlayerData
{
    public PlayerInfo? Info;
}
