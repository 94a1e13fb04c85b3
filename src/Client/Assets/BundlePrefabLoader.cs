using System.Numerics;

namespace Everglow.Assets;

/// <summary>Makes one template out of an archive.</summary>
public static class BundlePrefabLoader
{
    public static void Load(AssetBundleData? bundle, string linkage, float x, float y, float z, Action<SceneObject> onReady, Action<string>? onError)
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
                var made = (loader.getGameObject(linkage) ?? throw new InvalidOperationException("the archive has no such template")).Instantiate();
                made.Transform.Scale = new Vector3(x, y, z);
                onReady(made);
            }
            catch (Exception error)
            {
                string text = $"BundlePrefabLoader: Error loading {linkage} - {error.Message}";
                Log.Error(text);
                onError?.Invoke(text);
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
