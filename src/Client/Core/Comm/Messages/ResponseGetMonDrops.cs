/*
 * Carries the item drops of one monID as getMonDrops, and defines the entries for item and quest
 * drops.
 */
namespace Everglow.Core.Comm.Messages;

public sealed class ResponseGetMonDrops : Response
{
    public int monID;
    public List<MonDropItem>? ItemDrops;

    public ResponseGetMonDrops() => Cmd = "getMonDrops";
}

public sealed class MonDropItem
{
    public int itemID;
    public int Quantity;
    public int QtyMax;
    public double Rate;
    /// <summary>
    /// Null when not sent; itemID is then all that names the item.
    /// </summary>
    public Item? ItemData;
    public bool Hide;
}

/// <summary>
/// Has the same Quantity, QtyMax and Rate as an item drop, tied to a quest and an optional set of
/// maps.
/// </summary>
public sealed class MonDropQuest
{
    public int QuestID;
    public string? MsgFail;
    public string? MsgSuccess;
    public int QuestObjectiveID;
    public string? Name;
    public int Quantity;
    public int QtyMax;
    public double Rate;
    public int[]? mapIDs;
}
