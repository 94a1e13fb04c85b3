/*
 * Passes the received branch to the subscribers of OnMobDataReceived; they get null if none came.
 */
namespace Everglow.Core.Comm.Messages;

public sealed class ResponseMonBranch : Response
{
    public Monbranch? template;

    public ResponseMonBranch() => Cmd = "getMonBranch";

    public static event Action<Monbranch?>? OnMobDataReceived;

    public override void Execute() => OnMobDataReceived?.Invoke(template);
}
