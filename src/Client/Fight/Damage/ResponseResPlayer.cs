using Everglow.Entities;
using Everglow.Ui;
using Everglow.World;

namespace Everglow.Fight;

public sealed class ResponseResPlayer : Response
{
    public string? unm;
    public int HP;
    public int MaxHP;

    public ResponseResPlayer() => Cmd = "playerRes";

    public override void Execute()
    {
        if ((Entity.getPlayer(unm) ?? (unm == Entity.mainPlayer?.Name ? Entity.mainPlayer : null)) is not { } player) return;
        // A second answer, after the player has asked again, must not take him away from where he is by now.
        if (player is { isMainPlayer: true, IsDefeated: false })
        {
            player.Stats.MaxHP = MaxHP;
            player.HP = HP;
            return;
        }
        // The screen gets light again once the player stands at the respawn point.
        if (player.isMainPlayer) Curtain.Draw(Curtain.Slow, static () => false);
        // His death has not been shown yet; what ends with it has to end all the same.
        if (player.hasDied) player.Die(0);
        player.Stats.MaxHP = MaxHP;
        player.HP = HP;
        player.RP = player.ResourceStart;
        player.resPlayer();
        // The dead stay where they died; a respawn brings the player to his own cell.
        if (player.isMainPlayer) Area.currentArea?.GoToCell(RespawnBind.GetFrame(), RespawnBind.GetPad());
    }
}
