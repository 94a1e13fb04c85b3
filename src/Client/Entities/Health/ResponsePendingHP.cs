using Everglow.World;

namespace Everglow.Entities;

public sealed class ResponsePendingHP : Response
{
    public string? targetString;
    public int PendingHP;

    public ResponsePendingHP() => Cmd = "pendingHP";

    public override void Execute()
    {
        if (Area.currentArea?.GetEntityByTargetString(targetString) is { } hit) hit.PendingHP = PendingHP;
    }
}
