/*
 * Holds a player's reputation with factions. playerFactions builds a Faction from each server
 * record and finds it by ID; the Faction keeps its value and its Rank in step, so reputation
 * should change through awardRep alone.
 */
namespace Everglow.Entities;

/// <summary>What somebody counts for with one faction.</summary>
public sealed class Faction
{
    public static IReadOnlyList<int> FactionLevels { get; } = [900, 3600, 10000, 22500, 44100, 78400, 129600, 202500, 302500];

    public Faction(FactionData data)
    {
        (ID, charFactionID, Name, value) = (data.factionID, data.charFactionID, data.factionName, data.val);
        // Needs value, so it comes after the assignment above.
        factionRank = new(value, FactionLevels);
    }

    public int ID { get; }
    public int charFactionID { get; }
    public string? Name { get; }
    /// <summary>The reputation.</summary>
    public int value { get; private set; }
    public Rank factionRank { get; }

    public void awardRep(int rep)
    {
        // Capped at the rank's maximum before the rank is set from it. A negative rep lowers the
        // value, with no lower limit here.
        value = Math.Min(value + rep, factionRank.maxValue());
        factionRank.setRank(value);
    }

    public bool hasValue(int val) => value >= val;
    public string Rank() => factionRank.getRankString();
}

/// <summary>A faction as the server describes it.</summary>
public sealed class FactionData
{
    public int factionID;
    public int charFactionID;
    public string? factionName;
    public int val;
}

/// <summary>The factions that know a player.</summary>
public sealed class playerFactions
{
    public playerFactions() { }
    public playerFactions(List<FactionData> records) => records.ForEach(add);

    public Dictionary<int, Faction> factions { get; } = [];

    public void add(FactionData record) => add(new Faction(record));
    /// <summary>
    /// The first faction with an ID stays; a second record for it does not update the value.
    /// </summary>
    public void add(Faction f) => factions.TryAdd(f.ID, f);
    public void remove(int id) => factions.Remove(id);
    /// <summary>
    /// A faction the player does not have gives false, even when val is 0.
    /// </summary>
    public bool hasFactionsValue(int id, int val) => factions.GetValueOrDefault(id)?.hasValue(val) == true;
    public void awardRep(int id, int val) => factions.GetValueOrDefault(id)?.awardRep(val);
}
