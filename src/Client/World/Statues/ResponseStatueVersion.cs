namespace Everglow.World;

public sealed class ResponseStatueVersion : Response
{
    public int cid;
    public long version;

    public ResponseStatueVersion() => Cmd = "statueVersion";
}
