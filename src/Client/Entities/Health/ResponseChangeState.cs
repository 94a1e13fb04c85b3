namespace Everglow.Entities;

public sealed class ResponseChangeState : Response
{
    public string? unm;
    public Entity.State State;

    public ResponseChangeState() => Cmd = "ChangeState";

    public override void Execute()
    {
        var player = unm == Entity.mainPlayer?.Name ? Entity.mainPlayer : Entity.getPlayer(unm);
        // This client's player dies by the message of its death.
        if (player is { isMainPlayer: true } && State == Entity.State.Dead) return;
        player?.changeState(State);
    }
}
