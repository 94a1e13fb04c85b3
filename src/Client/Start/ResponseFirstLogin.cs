namespace Everglow.Core.Comm.Messages;

public sealed class ResponseFirstLogin : Response
{
    public ResponseFirstLogin() => Cmd = "firstLogin";

    public override void Execute() { }
}
