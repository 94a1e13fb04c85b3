/*
 * Fetches one item's template from its bundle by the item's Linkage, stores it in asset and
 * reports to the callbacks.
 */
using Everglow.Assets;
using Everglow.Entities;
using Everglow.Figures;

namespace Everglow.Toolbox;

/// <summary>Loads the template of any item.</summary>
public sealed class genericAssetLoader(Item i, int ver) : assetLoader
{
    public Action<int, Template?>? OnLoadCompleted;
    public Action<int, string>? OnError;

    public Template? asset { get; private set; }
    public Item itemInfo { get; } = i;
    public string? Filename { get; } = i.Filename;
    public int version { get; } = ver;

    public override AssetBundleData? GetBundleData() => itemInfo.Bundle;

    public override void LoadCompleted()
    {
        asset = GetLoadedAsset(itemInfo.Linkage);
        // A missing template raises OnError and then OnLoadCompleted as well, so listeners to the
        // latter must expect null.
        if (asset == null) OnError?.Invoke(itemInfo.ID, $"Error Loading {itemInfo.EquipSpot} Item: {playerName}: {itemInfo.Name}");
        OnLoadCompleted?.Invoke(itemInfo.ID, asset);
        // Comes last, so the callbacks run before the loader is disposed.
        Dispose();
    }
}
