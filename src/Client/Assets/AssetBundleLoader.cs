namespace Everglow.Assets;

/// <summary>One user's ticket for an archive: made from its record, started, waited for, asked for content, and disposed.</summary>
public sealed class AssetBundleLoader : IDisposable
{
    readonly Host host = Host.Current;
    Action<string>? failed;
    Action<AssetBundleLoader>? completed;
    bool disposed;

    public AssetBundleLoader(AssetBundleData? bundleData) => (BundleData, FullUrl) = (bundleData, GetUrl(bundleData));

    ~AssetBundleLoader() => Dispose(false);

    public bool isDone { get; private set; }
    public string? FullUrl { get; }
    public string? Error { get; private set; }
    public AssetBundleData? BundleData { get; }
    /// <summary>The archive, while this ticket holds it.</summary>
    public Archive? Bundle { get; private set; }

    public bool IsDone => isDone;
    public bool isError => isDone && !string.IsNullOrEmpty(Error);
    /// <summary>For routines that go on once the ticket is done.</summary>
    public Wait Done => Wait.Until(() => isDone);

    /// <summary>Raised once, when the archive is there.</summary>
    public event Action<AssetBundleLoader> onComplete { add => completed += value; remove => completed -= value; }
    /// <summary>Raised once, when it cannot be had.</summary>
    public event Action<string> onError { add => failed += value; remove => failed -= value; }

    /// <summary>The whole address of an archive.</summary>
    public static string? GetUrl(AssetBundleData? record) =>
        record?.Filename == null ? null : $"{Game.BaseURL}assetbundles/{GetPlatformPath()}{record.VersionedFileName}";

    public static string GetPlatformPath() => Core.Util.Util.GetPlatform() + "/";

    public void Load() => AssetBundleManager.LoadAssetBundle(this);
    public float GetProgress() => AssetBundleManager.GetProgress(this);

    /// <summary>A template of the archive, or null.</summary>
    public Template? getGameObject(string? assetName) => GetAsset<Template>(assetName);
    public T? GetAsset<T>(string? assetName) where T : class => Bundle != null && !string.IsNullOrEmpty(assetName) && Bundle.Has<T>(assetName) ? Bundle.Load<T>(assetName) : null;
    public string[] GetAssetNames() => [.. Bundle?.NamesOf<Template>() ?? []];

    internal void Complete(Archive archive)
    {
        (isDone, Bundle) = (true, archive);
        var told = completed;
        (completed, failed) = (null, null);
        told?.Invoke(this);
    }

    internal void Fail(string error)
    {
        (isDone, Error) = (true, error);
        var told = failed;
        (completed, failed) = (null, null);
        told?.Invoke(error);
    }

    public void Dispose()
    {
        Dispose(true);
        GC.SuppressFinalize(this);
    }

    void Dispose(bool disposing)
    {
        if (disposed) return;
        disposed = true;
        if (disposing)
        {
            AssetBundleManager.Remove(this, false);
            return;
        }
        if (Bundle == null && isDone || FullUrl == null) return;
        string url = FullUrl;
        host.Post(() =>
        {
            string warning = "AssetBundleLoader not disposed properly. URL: " + url;
            Log.Warning(warning);
            VorlanAnalytics.SendErrorEvent(LogLevel.Warning, warning);
        });
    }
}
