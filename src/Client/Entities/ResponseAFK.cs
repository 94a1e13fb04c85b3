namespace Everglow.Entities;

public sealed class ResponseAFK : Response
{
    public string? unm;
    public bool isAFK;

    public ResponseAFK() => Cmd = "AFK";

    public override void Execute()
    {
        if (Entity.getPlayer(unm) is { } player) player.isAFK = isAFK;
    }
}
