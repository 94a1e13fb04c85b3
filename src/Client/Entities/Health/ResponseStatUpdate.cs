/*
 * Applies new health and stats to a player named by target string; other kinds of entity are
 * ignored.
 */
namespace Everglow.Entities;

public sealed class ResponseStatUpdate : Response
{
    public string? player;
    public int DmgMin;
    public int DmgMax;
    public int HP;
    public int MaxHP;
    public TotalStats? sta;

    public ResponseStatUpdate() => Cmd = "statUpdate";

    public override void Execute()
    {
        if (string.IsNullOrEmpty(player)) return;
        if ((player == Entity.mainPlayer?.TargetString ? Entity.mainPlayer : Entity.Nearby(player)) is not Player it) return;
        // PlayerStats.HP clamps to the current maximum, so that goes first.
        it.Stats.MaxHP = MaxHP;
        it.HP = HP;
        it.ApplyStats(sta);
    }
}
