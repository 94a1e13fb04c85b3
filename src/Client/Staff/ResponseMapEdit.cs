using Everglow.Social;

namespace Everglow.Staff;

public sealed class ResponseMapEdit : Response
{
    public bool success;
    public string? msg;

    public ResponseMapEdit() => Cmd = "EditResponse";

    public override void Execute()
    {
        if (success) Tellum.Instance?.sendRequest(new requestReloadMap());
    }
}
