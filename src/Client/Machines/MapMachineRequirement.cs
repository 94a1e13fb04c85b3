using Everglow.Entities;
using Everglow.Story;

namespace Everglow.Machines;

public enum MapMachineRequirementType
{
    CurrentQuest, OnQuest, CompletedQuest, PlayerLevel, PlayerHasItem, PlayerHasItemEquipped, RandomChance, QuestObjective,
    CompletedQuestOrObjective,
}

/// <summary>What a machine of a map asks of the player, as the map's template says it.</summary>
[ForArchives]
public sealed class MapMachineRequirement
{
    static readonly string[] keys = ["curQuest", "QIP", "Quest", "Level", "HasItem", "Equipped", "Random", "QOC", "QuestOrObjective"];

    public MapMachineRequirementType RequirementType = MapMachineRequirementType.CompletedQuestOrObjective;
    /// <summary>A quest, objective or item, a level or a percentage.</summary>
    public string Value = "";
    /// <summary>The objective, where the value is a quest.</summary>
    public string Value2 = "";
    public RequirementOperator Operator;

    int Number => ValueParser.GetInt(Value);

    /// <summary>The same as a plain record.</summary>
    public RequirementData ToRecord() => new()
    {
        Type = keys.ElementAtOrDefault((int)RequirementType) ?? "", ID = Number, Level = Number, ItemID = Number, Val = Value, Qty = -1,
        QOID = Value2 == "" ? Number : ValueParser.GetInt(Value2), Operator = Operator.ToString(),
    };

    /// <summary>Whether it belongs to a quest that the player has accepted or completed.</summary>
    public bool IsOfHeldQuest => RequirementType switch
    {
        MapMachineRequirementType.QuestObjective => QuestOfObjective is { } quest
            && (PlayerQuestData.Mine.isQuestAccepted(quest.ID) || PlayerQuestData.Mine.isQuestComplete(quest.ID)),
        MapMachineRequirementType.CompletedQuest => PlayerQuestData.Mine.isQuestComplete(Number),
        MapMachineRequirementType.OnQuest => PlayerQuestData.Mine.isQuestAccepted(Number) && !PlayerQuestData.Mine.isQuestComplete(Number),
        _ => false,
    };

    Quest? QuestOfObjective => Quests.All.FirstOrDefault(quest => quest.Turnins.Any(objective => objective.QOID == Number));

    /// <summary>Whether the player meets it; an objective also after its quest is over.</summary>
    public bool IsMet() => RequirementType switch
    {
        MapMachineRequirementType.QuestObjective
            when QuestOfObjective is { } quest && PlayerQuestData.Mine.isQuestComplete(quest.ID) => true,
        // Without an objective it is about the quest alone.
        MapMachineRequirementType.CompletedQuestOrObjective when Value2 == "" => PlayerQuestData.Mine.isQuestComplete(Number),
        _ => RequirementBase.CreateRequirement(ToRecord())?.hasRequirement(Entity.mainPlayer) == true,
    };

    public static Requirements All(IEnumerable<MapMachineRequirement> entries) =>
        Requirements.CreateRequirements(entries.Select(static entry => entry.ToRecord()));
}

/// <summary>Reads the values that machines have as text.</summary>
public static class ValueParser
{
    /// <summary>-1 for what is no whole number.</summary>
    public static int GetInt(string? value) => int.TryParse(value, NumberStyles.Integer, null, out int number) ? number : -1;

    public static List<int> GetIntList(string? value)
    {
        var found = new List<int>();
        foreach (string piece in GetStringList(value))
            if (int.TryParse(piece, NumberStyles.Integer, null, out int number)) found.Add(number);
        return found;
    }

    public static string[] GetStringList(string? value) => (value ?? "").Split(',');
}
