using Everglow.Entities;

namespace Everglow.World;

public sealed class ResponseRespawnMon : Response
{
    public int monID;
    public int monMapID;
    public string? Frame;
    public Monbranch? monBranch;

    public ResponseRespawnMon() => Cmd = "RespawnMon";

    public override void Execute()
    {
        if (Area.currentArea is not { } area || CellRandomizer.RefuseRespawn(monMapID)) return;
        var old = area.getMonsterByMonMapID(monMapID);
        if (old?.ID == monID)
        {
            old.Respawn();
            return;
        }
        if (monBranch == null) return;
        old?.DestroyGameObject();
        if (area.addNewMonster(monBranch) is { } monster && monster.inSameFrame()) monster.spawnMonster();
    }
}
