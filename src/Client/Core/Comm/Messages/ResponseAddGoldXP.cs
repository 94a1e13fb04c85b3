/*
 * Carries CP, Exp, Rep and Gold as optional pairs of value and bonus under addGoldXP; a pair that
 * was not sent stays null.
 */
namespace Everglow.Core.Comm.Messages;

public sealed class ResponseAddGoldXP : Response
{
    public Vals? CP;
    public int classID;
    public Vals? Exp;
    public int ExpTotal;
    public Vals? Rep;
    public int factionID;
    public Vals? Gold;

    public ResponseAddGoldXP() => Cmd = "addGoldXP";
}

public sealed class Vals
{
    public int val;
    public int bonus;
}
