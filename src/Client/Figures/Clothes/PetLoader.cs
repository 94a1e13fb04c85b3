/*
 * Loads the pet through BundlePrefabLoader instead of the base class's archive loading. A missing
 * pet, bundle or prefab name ends the work at once, and a failed load ends it too, so the avatar
 * hears that the pet's spot is finished unless it is gone or the loader was disposed.
 */
using System.Numerics;
using Everglow.Assets;
using Everglow.Entities;

namespace Everglow.Figures;

/// <summary>Loads the pet and hands it to the avatar.</summary>
public sealed class PetLoader(HumanoidAvatar avatar) : charItemLoader(avatar)
{
    /// <summary>
    /// Set by Dispose, since the request does not use ldr and its callbacks may still arrive
    /// afterwards.
    /// </summary>
    bool bailed;

    public override AssetBundleData? GetBundleData() => player.Pet?.Bundle;
    public override void LoadCompleted() { }

    public override void LoadItem()
    {
        if (player.Pet is not { Bundle: { } archive } item || string.IsNullOrEmpty(item.PrefabName))
        {
            Finish();
            return;
        }
        // A missing scale counts as 1 and a missing offset as 0.
        float scale = (float)(item.Scale ?? 1);
        var offset = new Vector2((float)(item.OffsetX ?? 0), (float)(item.OffsetY ?? 0));
        BundlePrefabLoader.Load(archive, item.PrefabName, new(scale, scale, 1), pet =>
        {
            // Nothing else holds the pet yet, so it must be destroyed here or it would be left
            // over.
            if (bailed || !avt.IsAlive() || avt.character == null)
            {
                pet.Destroy();
                return;
            }
            pet.Transform.SetParent(Landmarks.Entities.Transform, false);
            pet.Add<Walk>().isPet = true;
            pet.Add<FollowerGameObject>();
            avt.setupPet(pet, new Vector3(scale, scale, 1), offset);
            Finish();
        }, error =>
        {
            if (bailed || !avt.IsAlive() || avt.character == null) return;
            Log.Error("PetLoader error: " + error);
            SetChatAssetLoadMessage("<b><color=red> Error Loading Pet:</b></color>"
                + $"<color=white><i> {playerName}: {archive.Filename ?? "Unknown."}</i></color>");
            Finish();
        });
    }

    void Finish()
    {
        isDone = true;
        avt.onBundleLoaded(EquipSpots.Pet);
    }

    protected override void Dispose(bool disposing)
    {
        bailed = true;
        base.Dispose(disposing);
    }
}
