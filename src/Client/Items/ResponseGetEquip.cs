namespace Everglow.Core.Comm.Messages;

public sealed class ResponseGetEquip : Response
{
    public ResponseGetEquip() => Cmd = "getEquip";

    public override void Execute() { }
}
