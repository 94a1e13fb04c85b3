namespace Everglow.Core.Comm.Messages;

public sealed class ResponseMonBranch : Response
{
    public Monbranch? template;

    public ResponseMonBranch() => Cmd = "getMonBranch";
}
