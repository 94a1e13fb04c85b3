using Everglow.Audio;
using Everglow.Entities;

namespace Everglow.Fight;

public sealed class ResponsePlayerDeath : Response
{
    public int userID;
    public int monPad;
    public int entType;

    public ResponsePlayerDeath() => Cmd = "PlayerDeath";

    public override void Execute()
    {
        if (Entity.mainPlayer is not { } player) return;
        if (userID != player.ID)
        {
            if (NodeKeys.Find("p:" + userID.ToString()) is Player other) other.Die(0);
            return;
        }
        // The last hit may still have to be shown; the player dies with it.
        if (!player.hasDied) player.AwaitDeath(0);
        if (DamageTicketManager.CanMainPlayerDie(player)) player.Die(0);
        AudioManager.Play("SFX_Player_Death");
    }
}
