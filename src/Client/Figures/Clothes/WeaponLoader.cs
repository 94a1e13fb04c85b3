/*
 * Loads the weapon's archive through the base class, or makes placeholder slots at once if there
 * is no weapon. All three outcomes end in weaponLoaded, but only the placeholder is passed to it
 * as an object.
 */
using Everglow.Assets;

namespace Everglow.Figures;

public sealed class WeaponLoader(HumanoidAvatar avatar) : charItemLoader(avatar)
{
    public override AssetBundleData? GetBundleData() => player.Weapon?.Bundle;

    public override void LoadItem()
    {
        if (player.Weapon != null)
        {
            base.LoadItem();
            return;
        }
        var empty = new SceneObject("WeaponSlots", avt.Transform);
        empty.Add<WeaponSlots>().setDefaultSprites();
        // Set by hand, because loadAsset, which otherwise sees to it, does not run here.
        isDone = true;
        avt.weaponLoaded(empty);
    }

    public override void LoadCompleted() => Report(() => avt.weaponLoaded(null));

    public override void Error(string error)
    {
        Log.Error(error);
        if (player.Weapon != null)
            SetChatAssetLoadMessage("<b><color=red> Error Loading Weapon:</b></color>"
                + $"<color=white><i> {playerName}: {player.Weapon.Bundle?.Filename ?? "NULL"}</i></color>");
        avt.weaponLoaded(null);
    }
}
