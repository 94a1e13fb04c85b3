namespace Everglow.Social;

public sealed class ResponseIgnoreLoad : Response
{
    public ResponseIgnoreLoad() => Cmd = "ignoreLoad";

    public override void Execute() { }
}
