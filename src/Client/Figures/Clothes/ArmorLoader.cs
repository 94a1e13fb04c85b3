using Everglow.Assets;
using Everglow.Entities;

namespace Everglow.Figures;

/// <summary>Loads the armour, or else the outfit of the class, or else the outfit that new players get.</summary>
public sealed class ArmorLoader : charItemLoader
{
    readonly string gender;
    readonly Queue<(AssetBundleData Bundle, string? PrefabName)> outfits = new();
    AssetBundleData? BundleData;

    public string? PrefabName { get; private set; }
    /// <summary>Whether there is another outfit to load if this one turns out to be unusable.</summary>
    public bool HasFallback => outfits.Count > 0;

    public ArmorLoader(HumanoidAvatar avatar) : base(avatar)
    {
        gender = player.GetGenderString().ToLowerInvariant();
        foreach (var item in (EquipItem?[])[player.Armor, player.Class])
            if (item?.Bundle is { } bundle) Add(bundle, item.PrefabName);
        if (ResponseDefaultClasses.Latest?.Warrior is { } file) Add(new(file), null);
        TakeNext();
    }

    void Add(AssetBundleData bundle, string? prefab)
    {
        if (!outfits.Any(known => known.Bundle.Filename == bundle.Filename && known.Bundle.version == bundle.version))
            outfits.Enqueue((bundle, string.IsNullOrEmpty(prefab) ? "ArmorSlots" : prefab));
    }

    bool TakeNext()
    {
        if (!outfits.TryDequeue(out var next)) return false;
        (BundleData, PrefabName) = next;
        return true;
    }

    public override AssetBundleData? GetBundleData() => BundleData;
    public override void LoadCompleted() => Report(() => avt.ArmorLoaded(null));

    public override void Error(string error)
    {
        Log.Error(error);
        SetChatAssetLoadMessage("<b><color=#f93822>Error Loading Armor:</b></color>"
            + $"<color=white><i>{playerName}: {BundleData?.Filename ?? "NULL"}</i></color>");
        if (TakeNext()) LoadItem();
        else avt.ArmorLoaded(null);
    }

    public override string ToString() => $"{nameof(ArmorLoader)} {gender}";
}
