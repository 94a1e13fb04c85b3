namespace Everglow.Assets;

/// <summary>Goes from an archive's number to the loaded archive.</summary>
public sealed class BundleLoader(int id) : IDisposable
{
    public Action? onLoadComplete;
    public Action<string>? onError;
    readonly int bundleID = id;
    AssetBundleLoader? loader;
    bool disposed;

    public bool isDone { get; private set; }

    public void GetBundleDataAndLoad() => AssetBundleDataLoader.Load([bundleID], records =>
    {
        if (disposed) return;
        loader = new(records[0]);
        loader.onComplete += _ =>
        {
            isDone = true;
            var told = onLoadComplete;
            onLoadComplete = null;
            told?.Invoke();
        };
        loader.onError += Fail;
        loader.Load();
    }, Fail);

    void Fail(string error)
    {
        isDone = true;
        var told = onError;
        onError = null;
        told?.Invoke(error);
        loader?.Dispose();
    }

    public T? GetAsset<T>(string name) where T : class => loader?.GetAsset<T>(name);
    public string[] GetAssetNames() => loader?.GetAssetNames() ?? [];

    public void Dispose()
    {
        disposed = true;
        loader?.Dispose();
    }
}
