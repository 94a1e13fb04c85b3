namespace Everglow.Start;

public sealed class ResponseFirstLogin : Response
{
    public ResponseFirstLogin() => Cmd = "firstLogin";

    public override void Execute() { }
}
