using Everglow.Ui;

namespace Everglow.SignIn;

public sealed class ResponseLoginQueue : Response
{
    public int ahead;

    public ResponseLoginQueue() => Cmd = "loginQueue";

    public override void Execute()
    {
        if (UILoader.Instance != null) UILoader.LoadingProgressMsg = $"Server busy - {ahead} ahead of you in queue...";
    }
}
