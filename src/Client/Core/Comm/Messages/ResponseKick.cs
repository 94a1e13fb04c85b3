/*
 * Carries one nullable text under the command kicked.
 */
namespace Everglow.Core.Comm.Messages;

public sealed class ResponseKick : Response
{
    public string? message;

    public ResponseKick() => Cmd = "kicked";
}
