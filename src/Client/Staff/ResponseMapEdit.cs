/*
 * Handles the server's answer to a map edit: success requests the map again, while a refusal shows
 * a toast and raises Refused.
 */
using Everglow.Entities;
using Everglow.Social;
using Everglow.Ui;

namespace Everglow.Staff;

public sealed class ResponseMapEdit : Response
{
    public bool success;
    public string? msg;

    public ResponseMapEdit() => Cmd = "EditResponse";

    /// <summary>Raised when the server has refused a change.</summary>
    public static Signal Refused { get; } = new();

    public override void Execute()
    {
        // Comparing with true also turns away the case without a main player, where the result is
        // null.
        if (Entity.mainPlayer?.hasAccess(Access.Staff) != true) return;
        if (success)
        {
            Tellum.Instance?.sendRequest(new requestReloadMap());
            return;
        }
        Toaster.Toast(string.IsNullOrEmpty(msg) ? "The server has refused the change." : msg);
        Refused.Raise();
    }
}
