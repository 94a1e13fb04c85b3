/*
 * Carries a "visChange" message: whether user uid shows helm and cloak.
 */
namespace Everglow.Core.Comm.Messages;

public sealed class ResponseVisibilityChange : Response
{
    public bool showHelm;
    public bool showCloak;
    public int uid;

    public ResponseVisibilityChange() => Cmd = "visChange";
}
