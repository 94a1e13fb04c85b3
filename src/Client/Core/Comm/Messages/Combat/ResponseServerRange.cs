/*
 * Carries four floats of a range and the target strings as srvrange.
 */
namespace Everglow.Core.Comm.Messages;

public sealed class ResponseServerRange : Response
{
    public float cx;
    public float cy;
    public float hw;
    public float hh;
    public string[]? targets;

    public ResponseServerRange() => Cmd = "srvrange";
}
