/*
 * Looks up the record for a number, loads its archive through a ticket, and then calls
 * onLoadComplete or onError. Set both before GetBundleDataAndLoad, because a known record and a
 * loaded archive are delivered inside that call.
 */
namespace Everglow.Assets;

/// <summary>Loads an archive by its number.</summary>
public sealed class BundleLoader(int id) : IDisposable
{
    public Action? onLoadComplete;
    public Action<string>? onError;
    readonly int bundleID = id;
    AssetBundleLoader? loader;
    bool disposed;

    /// <summary>
    /// Also true after a failure, so it does not prove that there is content.
    /// </summary>
    public bool isDone { get; private set; }

    public void GetBundleDataAndLoad() => AssetBundleDataLoader.Load([bundleID], records => Load(records[0]), Fail);

    async void Load(AssetBundleData record)
    {
        // Disposal may come before the record does; no ticket is opened then.
        if (disposed) return;
        loader = new(record);
        // False without an error means that the ticket was disposed meanwhile, and neither
        // callback runs.
        if (await loader.LoadAsync())
        {
            isDone = true;
            var told = onLoadComplete;
            onLoadComplete = null;
            told?.Invoke();
        }
        else if (loader.isError) Fail(loader.Error!);
    }

    void Fail(string error)
    {
        if (disposed) return;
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
