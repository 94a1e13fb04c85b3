/*
 * Stores the received PendingHP on the target; a target that is not found is skipped.
 */
namespace Everglow.Core.Comm.Messages;

public sealed class ResponsePendingHP : Response
{
    public string? targetString;
    public int PendingHP;

    public ResponsePendingHP() => Cmd = "pendingHP";

    public override void Execute()
    {
        if (NodeKeys.Find(targetString) is { } it) it.PendingHP = PendingHP;
    }
}
