namespace Everglow.Story;

public sealed class ResponseOpenApop : Response
{
    public int ApopID;
    public int MonMapID;

    public ResponseOpenApop() => Cmd = "OpenApop";
}
