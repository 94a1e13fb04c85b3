using System.ComponentModel;

namespace Everglow.Story;

/// <summary>A requirement as a plain record, as dialogs and machines carry it.</summary>
public sealed class RequirementData
{
    /// <summary>What it is about: an item, a class, a quest, a map ...</summary>
    public int ID;
    [DefaultValue("")] public string Type = "";
    public int Level;
    public int ItemID;
    public int Qty;
    public int QuestID;
    [DefaultValue("")] public string Val = "";
    public int Index;
    public int Percentage;
    public bool Flag;
    public int Rank;
    [DefaultValue("")] public string ReqString = "";
    public int QOID;
    [DefaultValue("")] public string Operator = "";
}
