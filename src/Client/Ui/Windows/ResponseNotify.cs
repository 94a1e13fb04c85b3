namespace Everglow.Ui;

public sealed class ResponseNotify : Response
{
    public string? msg;

    public ResponseNotify() => Cmd = "rNotify";

    public override void Execute()
    {
        if (!string.IsNullOrEmpty(msg)) UINotify.Show(msg, 1);
    }
}
