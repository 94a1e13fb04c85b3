/*
 * Carries a monID, its map id, a frame and an optional branch as RespawnMon.
 */
namespace Everglow.Core.Comm.Messages;

public sealed class ResponseRespawnMon : Response
{
    public int monID;
    public int monMapID;
    public string? Frame;
    public Monbranch? monBranch;

    public ResponseRespawnMon() => Cmd = "RespawnMon";
}
