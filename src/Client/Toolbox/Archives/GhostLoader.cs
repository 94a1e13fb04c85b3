using Everglow.Assets;
using Everglow.Figures;

namespace Everglow.Toolbox;

/// <summary>Holds one see-through armour for each body, to be put on whoever waits for the own.</summary>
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

    // It is kept for everybody.
    protected override void Dispose(bool disposing) { }
}
