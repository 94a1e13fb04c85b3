using System.Runtime.CompilerServices;

namespace Everglow.Assets;

/// <summary>One user's ticket for an archive: made from its record, loaded, asked for content, and disposed.</summary>
/// <example><code>
/// using var ticket = new AssetBundleLoader(record);
/// if (await ticket.LoadAsync()) Show(ticket.getGameObject("Lantern"));
/// else if (ticket.isError) ShowWithout(ticket.Error);
/// </code></example>
public sealed class AssetBundleLoader : IDisposable
{
    readonly Host host = Host.Current;
    Action? waiting;
    Action<string>? failed;
    Action<AssetBundleLoader>? completed;
    bool isStarted, disposed;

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
        record?.Filename == null ? null : $"{Main.BaseURL}assetbundles/{GetPlatformPath()}{record.VersionedFileName}";

    public static string GetPlatformPath() => Util.GetPlatform() + "/";

    public void Load()
    {
        if (isStarted || disposed) return;
        isStarted = true;
        AssetBundleManager.LoadAssetBundle(this);
    }

    /// <summary>
    /// Starts the load and waits until it ends, which it always does: true with the archive, and at once when that is loaded already; false
    /// with <see cref="Error"/> when it is missing, broken or too late; false without one when the ticket was disposed meanwhile.
    /// </summary>
    public Arrival LoadAsync()
    {
        Load();
        return new(this);
    }

    /// <summary>What is awaited. The caller goes on inside the frame in which the load ends.</summary>
    public readonly struct Arrival(AssetBundleLoader ticket) : INotifyCompletion
    {
        public Arrival GetAwaiter() => this;
        public bool IsCompleted => ticket.isDone || ticket.disposed;
        public bool GetResult() => ticket is { Bundle: not null, disposed: false };
        public void OnCompleted(Action continuation) => ticket.waiting += continuation;
    }

    void GoOn()
    {
        var told = waiting;
        waiting = null;
        told?.Invoke();
    }

    public float GetProgress() => AssetBundleManager.GetProgress(this);

    /// <summary>A template of the archive, or null.</summary>
    public Template? getGameObject(string? assetName) => GetAsset<Template>(assetName);
    public T? GetAsset<T>(string? assetName) where T : class =>
        Bundle != null && !string.IsNullOrEmpty(assetName) && Bundle.Has<T>(assetName) ? Bundle.Load<T>(assetName) : null;
    public string[] GetAssetNames() => [.. Bundle?.NamesOf<Template>() ?? []];

    internal bool IsDisposed => disposed;

    internal void Complete(Archive archive)
    {
        (isDone, Bundle) = (true, archive);
        var told = completed;
        (completed, failed) = (null, null);
        try { told?.Invoke(this); }
        finally { GoOn(); }
    }

    internal void Fail(string error)
    {
        (isDone, Error) = (true, error);
        var told = failed;
        (completed, failed) = (null, null);
        try { told?.Invoke(error); }
        finally { GoOn(); }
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
            (completed, failed) = (null, null);
            AssetBundleManager.Remove(this, false);
            // Not inside this call: the caller that disposes the ticket may be in the middle of its own work.
            if (waiting != null) host.Post(GoOn);
            return;
        }
        if (Bundle == null && isDone || FullUrl == null) return;
        string url = FullUrl;
        host.Post(() =>
        {
            string warning = "AssetBundleLoader not disposed properly. URL: " + url;
            Log.Warning(warning);
            VorlanAnalytics.SendErrorEvent(ErrorSeverity.Warning, warning);
        });
    }
}
