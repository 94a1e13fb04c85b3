/*
 * Carries all that a reward may hold in one rewardPlayer message: experience, CP, gold, items and
 * quest counts. Nullable parts that were not sent stay null.
 */
using System.ComponentModel;

namespace Everglow.Core.Comm.Messages;

public sealed class ResponseRewardPlayer : Response
{
    public Exp? Exp;
    public int ExpTotal;
    public Exp? CP;
    /// <summary>
    /// The initializer, not the attribute, gives -1 when the message names no class, which keeps 0
    /// apart from absent.
    /// </summary>
    [DefaultValue(-1)] public int classID = -1;
    public string? typ;
    public int monID;
    public int monMapID;
    public int factionID;
    public Gold? Gold;
    public InventoryItem[]? items;
    public List<InventoryItem>? autoDiscarded;
    public List<QuestObj>? questObjectives;
    public bool showDropWindow;
    /// <summary>
    /// Stays true unless the message says otherwise, so a sender has to turn it off expressly.
    /// </summary>
    [DefaultValue(true)] public bool showGold = true;

    public ResponseRewardPlayer() => Cmd = "rewardPlayer";
}

public sealed class Exp
{
    public int val;
    public int bonus;
}

public sealed class Gold
{
    public int val;
    public int bonus;
}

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
