namespace Everglow.World;

public sealed class ResponseKick : Response
{
    public string? message;

    public ResponseKick() => Cmd = "kicked";

    public override void Execute() => Game.HandleDisconnect(message ?? "", true);
}
