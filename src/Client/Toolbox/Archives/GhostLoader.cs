using Everglow.Assets;
using Everglow.Figures;

namespace Everglow.Toolbox;

/// <summary>Holds one transparent armour for each gender, shown while the real one is loading.</summary>
public sealed class GhostLoader(string gender) : assetLoader
{
    const string FilePrefix = "items/ghost_";

    public SceneObject? GhostArmorObject { get; private set; }
    public string gender { get; } = gender;

    public override AssetBundleData GetBundleData() => new(FilePrefix + gender + ".ostrel3d");

    public override void LoadCompleted()
    {
        if (GetLoadedAsset("ArmorSlots_" + gender) is not { } template) return;
        GhostArmorObject = template.Instantiate(null, false, false);
        ItemSlots = GhostArmorObject.Get<ItemSlots>();
    }

    public ItemSlots? GetItemSlots(HumanoidAvatar avt) => GhostArmorObject?.Clone(avt.Transform).Get<ItemSlots>();

    // All figures share it.
    protected override void Dispose(bool disposing) { }
}
