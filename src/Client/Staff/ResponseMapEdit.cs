using Everglow.Entities;
using Everglow.Social;
using Everglow.Ui;

namespace Everglow.Staff;

public sealed class ResponseMapEdit : Response
{
    public bool success;
    public string? msg;

    public ResponseMapEdit() => Cmd = "EditResponse";

    public override void Execute()
    {
        if (Entity.mainPlayer?.hasAccess(Access.Staff) != true) return;
        if (success) Tellum.Instance?.sendRequest(new requestReloadMap());
        else Toaster.Toast(string.IsNullOrEmpty(msg) ? "The server has refused the change." : msg);
    }
}
