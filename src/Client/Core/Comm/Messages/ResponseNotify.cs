/*
 * Carries one nullable text under the command rNotify.
 */
namespace Everglow.Core.Comm.Messages;

public sealed class ResponseNotify : Response
{
    public string? msg;

    public ResponseNotify() => Cmd = "rNotify";
}
