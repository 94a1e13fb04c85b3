namespace Everglow.World;

public sealed class ResponseKick : Response
{
    public string? message;

    public ResponseKick() => Cmd = "kicked";

    public override void Execute() =>
        Game.HandleDisconnect(string.IsNullOrWhiteSpace(message) ? "The server has ended your visit." : message, true);
}
