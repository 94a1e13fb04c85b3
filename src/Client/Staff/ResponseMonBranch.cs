/*
 * Passes the received template on to the listeners of OnMobDataReceived, who must be ready for
 * null.
 */
using Everglow.Entities;

namespace Everglow.Staff;

public sealed class ResponseMonBranch : Response
{
    public Monbranch? template;

    public ResponseMonBranch() => Cmd = "getMonBranch";

    public static Signal<Monbranch?> OnMobDataReceived { get; } = new();

    public override void Execute() => OnMobDataReceived.Raise(template);
}
