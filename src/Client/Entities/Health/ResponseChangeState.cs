namespace Everglow.Entities;

public sealed class ResponseChangeState : Response
{
    public string? unm;
    public Entity.State State;

    public ResponseChangeState() => Cmd = "ChangeState";

    public override void Execute()
    {
        var player = unm == Entity.mainPlayer?.Name ? Entity.mainPlayer : Entity.getPlayer(unm);
        if (player is { isMainPlayer: true } && State == Entity.State.Dead)
        {
            // The last hit may still have to be shown.
            if (!player.hasDied) player.AwaitDeath(0);
            return;
        }
        // A death that has not been shown yet does not happen any more.
        if (State == Entity.State.Alive) player?.hasDied = false;
        player?.changeState(State);
    }
}
