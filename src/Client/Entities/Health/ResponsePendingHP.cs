/*
 * Stores the announced PendingHP on the entity that targetString names, if Entity.Nearby finds
 * one.
 */
namespace Everglow.Entities;

public sealed class ResponsePendingHP : Response
{
    public string? targetString;
    public int PendingHP;

    public ResponsePendingHP() => Cmd = "pendingHP";

    public override void Execute()
    {
        if (Entity.Nearby(targetString) is { } hit) hit.PendingHP = PendingHP;
    }
}
