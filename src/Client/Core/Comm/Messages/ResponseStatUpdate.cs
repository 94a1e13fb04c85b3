/*
 * Carries a player's damage range, HP values and optional TotalStats as statUpdate.
 */
namespace Everglow.Core.Comm.Messages;

public sealed class ResponseStatUpdate : Response
{
    public string? player;
    public int DmgMin;
    public int DmgMax;
    public int HP;
    public int MaxHP;
    public TotalStats? sta;

    public ResponseStatUpdate() => Cmd = "statUpdate";
}
