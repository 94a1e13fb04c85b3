namespace Everglow.Story;

/// <summary>The new count of one objective.</summary>
public sealed class QuestObj
{
    public int Quantity;
    public string? Name;
    public int ID;
    public int QuestID;
    public int ItemID;
    public string? RefIds;
    public int QOType;
}
