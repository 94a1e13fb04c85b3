namespace Everglow.Core.Comm.Messages;

public sealed class ResponsePartyClose : Response
{
    public int pid;

    public ResponsePartyClose() => Cmd = "pc";

    public override void Execute() => Party.Leave();
}
