namespace Everglow.Core.Comm.Messages;

public sealed class ResponseMapGen : Response
{
    public ResponseMapGen() => Cmd = "mapGen";
}
