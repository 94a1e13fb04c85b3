namespace Everglow.World;

public sealed class ResponseMapGen : Response
{
    public ResponseMapGen() => Cmd = "mapGen";
}
