namespace Everglow.Entities;

public sealed class ResponseChangeState : Response
{
    public string? unm;
    public Entity.State State;

    public ResponseChangeState() => Cmd = "ChangeState";

    public override void Execute()
    {
        var player = unm == Entity.mainPlayer?.Name ? Entity.mainPlayer : Entity.getPlayer(unm);
        // The last hit on this client's player may still have to be shown.
        if (player is not { isMainPlayer: true } || State != Entity.State.Dead) player?.changeState(State);
        else if (!player.hasDied) player.AwaitDeath(0);
    }
}
