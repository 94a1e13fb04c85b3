namespace Everglow.Entities;

/// <summary>What a player must have or be before something is offered.</summary>
public interface Requirement
{
    bool hasRequirement(Player? p);
    /// <summary>What the player reads while it is not met; may be empty.</summary>
    string failMessage();
}

/// <summary>Reputation with a faction.</summary>
public sealed class ReqFaction(int id, string name, int points) : Requirement
{
    public int ID => id;
    public string Name => name;
    public int requiredPoints => points;
    public Rank requiredRank { get; } = new(points, Faction.FactionLevels);

    public bool hasRequirement(Player? p) => p?.Factions.hasFactionsValue(id, points) == true;
    public string failMessage() => $"Rank {requiredRank.getRankString()} {name} required.";
    public string getType() => "Faction";
}
