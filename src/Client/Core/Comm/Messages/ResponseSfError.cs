/*
 * Carries one nullable text under the command sfError.
 */
namespace Everglow.Core.Comm.Messages;

public sealed class ResponseSfError : Response
{
    public string? msg;

    public ResponseSfError() => Cmd = "sfError";
}
