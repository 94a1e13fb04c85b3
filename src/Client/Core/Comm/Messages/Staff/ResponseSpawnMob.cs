/*
 * Puts a monster into the current area, in place of one with the same map ID.
 */
using Everglow.AudioFx;

namespace Everglow.Core.Comm.Messages;

public sealed class ResponseSpawnMob : Response
{
    public Monbranch? monBranch;
    public float x;
    public float y;
    public bool reload;

    public ResponseSpawnMob() => Cmd = "spawnMob";

    public override void Execute()
    {
        if (Area.currentArea is not { } area || monBranch == null) return;
        area.getMonsterByMonMapID(monBranch.MonMapID)?.DestroyGameObject();
        var monster = area.addNewMonster(monBranch);
        // A monster in another frame stays in the area but is neither spawned nor heard here.
        if (!monster.inSameFrame()) return;
        monster.spawnMonster();
        if (monster.monMapID < 0) AudioManager.Play("SFX_Evil");
    }
}
