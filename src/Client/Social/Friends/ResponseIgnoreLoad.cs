namespace Everglow.Core.Comm.Messages;

public sealed class ResponseIgnoreLoad : Response
{
    public ResponseIgnoreLoad() => Cmd = "ignoreLoad";

    public override void Execute() { }
}
