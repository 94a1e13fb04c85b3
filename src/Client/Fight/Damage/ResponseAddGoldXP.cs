/*
 * Books experience, gold and class points for the player without any popup.
 */
using Everglow.Entities;

namespace Everglow.Fight;

public sealed class ResponseAddGoldXP : Response
{
    public Vals? CP;
    /// <summary>Below 1 it means the player's present class.</summary>
    public int classID = -1;
    public Vals? Exp;
    public int ExpTotal;
    public Vals? Rep;
    public int factionID;
    public Vals? Gold;

    public ResponseAddGoldXP() => Cmd = "addGoldXP";

    /// <summary>It is always about this client's player.</summary>
    public override void Execute()
    {
        if (Entity.myPlayerData.Info is not { } info) return;
        // Experience comes as a new total and replaces the old one, while gold and class points
        // are amounts to add: 100 gold and a val of 25 make 125.
        info.Exp = ExpTotal;
        if (Gold != null) info.SetGold(info.Gold + Gold.val);
        if (CP != null)
        {
            info.ClassPoints += CP.val;
            Entity.myPlayerData.playerInventory.AddClassPoints(classID, CP.val);
        }
        // Raised last, so listeners find all the new values.
        PlayerInfo.RaiseMoneyUpdated();
    }
}

public sealed class Vals
{
    public int val;
    public int bonus;
}
