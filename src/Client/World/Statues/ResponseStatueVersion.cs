using Everglow.Figures;

namespace Everglow.World;

public sealed class ResponseStatueVersion : Response
{
    public int cid;
    public long version;

    public ResponseStatueVersion() => Cmd = "statueVersion";

    public override void Execute() => StatuePictures.SetVersion(cid, version);
}
