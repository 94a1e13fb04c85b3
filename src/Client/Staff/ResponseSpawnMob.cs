/*
 * Replaces the monster with the same MonMapID in the current area, and spawns the new one at once
 * if it is in the same frame.
 */
using Everglow.Audio;
using Everglow.Entities;
using Everglow.Figures;
using Everglow.Social;
using Everglow.World;

namespace Everglow.Staff;

public sealed class ResponseSpawnMob : Response
{
    public Monbranch? monBranch;
    public float x;
    public float y;
    public bool reload;

    public ResponseSpawnMob() => Cmd = "spawnMob";

    public override void Execute()
    {
        // Comes before the checks, so the map is requested again even if there is no area or
        // monster here.
        if (reload) prefabAvatar.prefabComplete.Add(ReloadMap);
        if (Area.currentArea is not { } area || monBranch == null) return;
        area.getMonsterByMonMapID(monBranch.MonMapID)?.DestroyGameObject();
        var monster = area.addNewMonster(monBranch);
        if (!monster.inSameFrame()) return;
        monster.spawnMonster();
        if (monster.monMapID < 0) AudioManager.Play("SFX_Evil");
    }

    /// <summary>The new monster needs the whole map to be rebuilt.</summary>
    static void ReloadMap()
    {
        // Takes itself off the signal, so that later completions don't request the map again.
        prefabAvatar.prefabComplete.Remove(ReloadMap);
        Tellum.Instance?.sendRequest(new requestReloadMap());
    }
}
