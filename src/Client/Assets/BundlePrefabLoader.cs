/*
 * Loads an archive, instantiates one object from it, scales it and hands it to the caller, or
 * reports why that failed. Load awaits the archive, then Make does the rest and returns null on
 * success or the failure text, which Load logs and passes to onError.
 */
using System.Numerics;

namespace Everglow.Assets;

/// <summary>Brings an object out of an archive into the scene.</summary>
public static class BundlePrefabLoader
{
    /// <summary>Calls back with the new object, or with the reason why there is none.</summary>
    public static async void Load(AssetBundleData? bundle, string? linkage, Vector3 scale, Action<SceneObject>? onReady,
        Action<string>? onError)
    {
        if (bundle == null)
        {
            onError?.Invoke("BundlePrefabLoader: Bundle is null");
            return;
        }
        using var loader = new AssetBundleLoader(bundle);
        string? failure;
        if (!await loader.LoadAsync()) Log.Error("BundlePrefabLoader: " + (failure = loader.Error));
        else if ((failure = Make(loader, linkage, scale, onReady)) != null)
            Log.Error($"BundlePrefabLoader: Error loading {linkage} - {failure}");
        if (failure != null) onError?.Invoke(failure);
    }

    static string? Make(AssetBundleLoader loader, string? linkage, Vector3 scale, Action<SceneObject>? onReady)
    {
        SceneObject? made = null;
        try
        {
            made = (loader.getGameObject(linkage) ?? throw new KeyNotFoundException("the archive does not hold it")).Instantiate();
            made.Transform.Scale = scale;
            // Runs inside the try: if the callback throws, the object it was just given is
            // destroyed and onError is called too.
            onReady?.Invoke(made);
            return null;
        }
        catch (Exception error)
        {
            made?.Destroy();
            return error.Message;
        }
    }
}
