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
        // Asked twice, the server may answer twice; by then the player may be far away.
        bool moves = player.isMainPlayer && (player.hasDied || player.currentState == Entity.State.Dead);
        // The screen gets light again once the player stands at the respawn point.
        if (moves) Curtain.Draw(Curtain.Slow, static () => false);
        // His death has not been shown yet; what ends with it has to end all the same.
        if (player.hasDied) player.Die(0);
        player.Stats.MaxHP = MaxHP;
        (player.HP, player.RP) = (HP, player.ResourceStart);
        player.resPlayer();
        // The dead stay where they died; a respawn brings the player to his own cell.
        if (moves) Area.currentArea?.GoToCell(RespawnBind.GetFrame(), RespawnBind.GetPad());
    }
}
