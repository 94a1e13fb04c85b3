namespace Everglow.Entities;

public sealed class ResponseStopWalk : Response
{
    public int uid;

    public ResponseStopWalk() => Cmd = "stopWalk";

    public override void Execute() => Entity.getPlayer(uid)?.StopWalking();
}
