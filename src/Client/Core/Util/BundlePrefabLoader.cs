using System.Numerics;

namespace Everglow.Core.Util;

/// <summary>Brings an object out of an archive into the scene.</summary>
public static class BundlePrefabLoader
{
    /// <summary>Tells of the new object, or why there is none.</summary>
    public static void Load(AssetBundleData? bundle, string? linkage, Vector3 scale, Action<SceneObject>? onReady, Action<string>? onError)
    {
        if (bundle == null)
        {
            onError?.Invoke("BundlePrefabLoader: Bundle is null");
            return;
        }
        var loader = new AssetBundleLoader(bundle);
        loader.onComplete += _ =>
        {
            try
            {
                var template = loader.getGameObject(linkage) ?? throw new KeyNotFoundException("the archive does not hold it");
                var made = template.Instantiate();
                made.Transform.Scale = scale;
                onReady?.Invoke(made);
            }
            catch (Exception error)
            {
                Log.Error($"BundlePrefabLoader: Error loading {linkage} - {error.Message}");
                onError?.Invoke(error.Message);
            }
            finally { loader.Dispose(); }
        };
        loader.onError += error =>
        {
            Log.Error("BundlePrefabLoader: " + error);
            onError?.Invoke(error);
            loader.Dispose();
        };
        loader.Load();
    }
}
