/*
 * Carries one flag as mapGeometry; it is false when not sent.
 */
namespace Everglow.Core.Comm.Messages;

public sealed class ResponseMapGeometry : Response
{
    public bool hasGeometry;

    public ResponseMapGeometry() => Cmd = "mapGeometry";
}
