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
        // The light comes back at the place where he stands up.
        if (player.isMainPlayer) Curtain.Draw(Curtain.Slow, static () => false);
        // Nobody has seen him fall yet; what ends with a life ends all the same.
        if (player.hasDied) player.Die(0);
        player.Stats.MaxHP = MaxHP;
        (player.HP, player.RP) = (HP, player.ResourceStart);
        player.resPlayer();
        // The dead lie where they fell; the living come back at their own place.
        if (player.isMainPlayer) Area.currentArea?.GoToCell(RespawnBind.GetFrame(), RespawnBind.GetPad());
    }
}
