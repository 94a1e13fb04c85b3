/*
 * Chooses the archive and prefab for an avatar's armour when constructed: the armour if it has an
 * archive, else the class's outfit, else the default warrior file. If loading fails, Error tries
 * the class's outfit once, and after that tells the avatar null so that it can go on without
 * armour.
 */
using Everglow.Entities.Avatars;

namespace Everglow.Assets;

/// <summary>Loads the armour, or else the outfit of the class.</summary>
public sealed class ArmorLoader : charItemLoader
{
    readonly string gender;
    AssetBundleData? BundleData;
    bool hasRetried;

    public string? PrefabName { get; private set; }

    public ArmorLoader(HumanoidAvatar avatar) : base(avatar)
    {
        gender = player.GetGenderString().ToLowerInvariant();
        // Armour without an archive is passed over here, not treated as an error.
        var source = player.Armor is { Bundle: not null } armor ? armor : player.Class;
        if (source?.Bundle != null) (BundleData, PrefabName) = (source.Bundle, string.IsNullOrEmpty(source.PrefabName) ? "ArmorSlots" : source.PrefabName);
        else if (Game.defaultClasses?.Warrior is { } file) (BundleData, PrefabName) = (new(file), "ArmorSlots");
    }

    public override AssetBundleData? GetBundleData() => BundleData;
    public override void LoadCompleted() => Report(() => avt.ArmorLoaded(null));

    public override void Error(string error)
    {
        Log.Error(error);
        SetChatAssetLoadMessage($"<b><color=#f93822>Error Loading Armor:</b></color><color=white><i>{playerName}: {BundleData?.Filename ?? "NULL"}</i></color>");
        // The flag ends the cycle, since a failed second load comes back here. An outfit that is
        // the very record that just failed is not tried again.
        if (!hasRetried && player.Class is { Bundle: { } outfit } item && outfit != BundleData)
        {
            (hasRetried, BundleData, PrefabName) = (true, outfit, item.PrefabName);
            LoadItem();
            return;
        }
        avt.ArmorLoaded(null);
    }

    public override string ToString() => $"{nameof(ArmorLoader)} {gender}";
}
