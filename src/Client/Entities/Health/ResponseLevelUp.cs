/*
 * Hands the new level, maximum health and experience to the named player's LevelUp; only this
 * client's own player is also reported to analytics.
 */
namespace Everglow.Entities;

public sealed class ResponseLevelUp : Response
{
    public string? unm;
    public int Level;
    public int HPMax;
    public int ExpToLevel;
    public int Exp;

    public ResponseLevelUp() => Cmd = "LevelUp";

    public override void Execute()
    {
        if (Entity.getPlayer(unm) is not { } player) return;
        player.LevelUp(Level, HPMax, Exp, ExpToLevel);
        if (player.isMainPlayer) VorlanAnalytics.SendLevelUpEvent(player.Level);
    }
}
