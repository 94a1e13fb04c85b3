namespace Everglow.Story;

/// <summary>A requirement as a plain record, as dialogs and machines carry it.</summary>
public sealed class RequirementData
{
    /// <summary>What it is about: an item, a class, a quest, a map ...</summary>
    public int ID;
    public string Type = "";
    public int Level;
    public int ItemID;
    public int Qty;
    public int QuestID;
    public string Val = "";
    public int Index;
    public int Percentage;
    public bool Flag;
    public int Rank;
    public string ReqString = "";
    public int QOID;
    public string Operator = "";
}
