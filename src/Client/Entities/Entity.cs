namespace Everglow.Entities;

/// <summary>Everything that stands in the world and can be targeted.</summary>
public abstract class Entity
{
    public enum State { Dead, Alive, Combat }
    public enum EntType { Player, Monster }
    public enum Direction { Left, Right }
    /// <summary>The last one has no name.</summary>
    public enum Race { None, Human, Orc, Dragonkin, Undead, Chaos, Elemental, Seventh }
    public enum Element { None, Fire, Metal, Earth, Water, Ice, Darkness, Light, Energy, Wind }
    public enum ReactionType { neutral, Hostile, Friendly, pvpA, pvpB, NonInteractive }

    public static MyPlayerData myPlayerData { get; set; } = new();
    public static Player? mainPlayer { get; protected set; }
    public static Dictionary<int, Player> playersByID { get; } = [];
    public static Dictionary<string, Player> playersByName { get; } = new(StringComparer.OrdinalIgnoreCase);

    public static event Action<Player>? OnPlayerAdded;
    public static event Action<Player>? OnPlayerRemoved;

    public static Player? getPlayer(int id) => playersByID.GetValueOrDefault(id);
    public static Player? getPlayer(string? name) => name == null ? null : playersByName.GetValueOrDefault(name);

    protected static void addPlayer(Player player)
    {
        playersByID[player.ID] = player;
        playersByName[player.Name] = player;
        OnPlayerAdded?.Invoke(player);
    }

    public static void removePlayer(Player player)
    {
        if (playersByID.GetValueOrDefault(player.ID) == player) playersByID.Remove(player.ID);
        if (playersByName.GetValueOrDefault(player.Name) == player) playersByName.Remove(player.Name);
        OnPlayerRemoved?.Invoke(player);
    }

    public static void clearEntities()
    {
        playersByID.Clear();
        playersByName.Clear();
        mainPlayer = null;
    }
}
