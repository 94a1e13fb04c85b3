/*
 * Carries one number, ahead, under the command loginQueue.
 */
namespace Everglow.Core.Comm.Messages;

public sealed class ResponseLoginQueue : Response
{
    public int ahead;

    public ResponseLoginQueue() => Cmd = "loginQueue";
}
