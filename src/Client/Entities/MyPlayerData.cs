namespace Everglow.Entities;

/// <summary>What only the signed-in player knows of the own character.</summary>
public sealed class MyPlayerData
{
    public PlayerInfo? Info;

    readonly HashSet<string> hiddenCapes = [], hiddenPets = [];

    public bool IsOtherPlayerCapeHidden(string? name) => !string.IsNullOrEmpty(name) && hiddenCapes.Contains(name);
    public bool IsOtherPlayerPetHidden(string? name) => !string.IsNullOrEmpty(name) && hiddenPets.Contains(name);
}
