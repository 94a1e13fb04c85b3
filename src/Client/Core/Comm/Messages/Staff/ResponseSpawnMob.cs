namespace Everglow.Core.Comm.Messages;

public sealed class ResponseSpawnMob : Response
{
    public Monbranch? monBranch;
    public float x;
    public float y;
    public bool reload;

    public ResponseSpawnMob() => Cmd = "spawnMob";
}
