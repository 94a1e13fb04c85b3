/*
 * Loads the archive of a helmet that is worn and shown, otherwise that of the hair. If the helmet
 * fails, the hair is tried in its place, and a final failure still calls helmLoaded.
 */
using Everglow.Assets;

namespace Everglow.Figures;

/// <summary>Loads the helmet, or the hair when no helmet is shown.</summary>
public sealed class HelmLoader : charItemLoader
{
    AssetBundleData? BundleData;
    bool hasRetried;

    public string? PrefabName { get; private set; } = "HelmGO";

    public HelmLoader(HumanoidAvatar avatar) : base(avatar)
    {
        var hair = player.customization?.HairBundle;
        BundleData = player.showHelm && player.Helm is { } helm ? helm.Bundle : hair;
    }

    public override AssetBundleData? GetBundleData() => BundleData;
    public override void LoadCompleted() => Report(() => avt.helmLoaded(null));

    public override void Error(string error)
    {
        Log.Error(error);
        // Without hair the retry passes a null record, which fails at once; hasRetried then lets
        // that second error through.
        if (!hasRetried && player.customization?.HairBundle is var hair && BundleData != hair)
        {
            (hasRetried, BundleData, PrefabName) = (true, hair, player.customization?.HairPrefab);
            LoadItem();
            return;
        }
        Log.Info("Call Helm Loaded");
        avt.helmLoaded(null);
    }
}
