namespace Everglow.Assets;

/// <summary>Loads each address once, however many tickets ask for it, and unloads it when the last one is disposed.</summary>
public static class AssetBundleManager
{
    const float TimeOut = 120;

    /// <summary>A loaded archive and how many tickets hold it.</summary>
    public sealed class AssetBundleRef(string url, Archive assetBundle)
    {
        public readonly string url = url;
        public readonly Archive assetBundle = assetBundle;
        public int refCount;
    }

    static readonly Dictionary<string, ArchiveDownload> loads = [];
    static readonly Dictionary<string, AssetBundleRef> assetbundles = [];
    static readonly Dictionary<string, List<AssetBundleLoader>> listeners = [];

    public static void LoadAssetBundle(AssetBundleLoader request)
    {
        if (request.FullUrl is not { } url)
        {
            Log.Error("an archive is asked for, but its record names no file");
            request.Fail("its record names no file");
            return;
        }
        if (assetbundles.TryGetValue(url, out var known))
        {
            known.refCount++;
            request.Complete(known.assetBundle);
            return;
        }
        if (!listeners.TryGetValue(url, out var waiting)) listeners[url] = waiting = [];
        waiting.Add(request);
        if (loads.ContainsKey(url)) return;
        if (!request.BundleData!.IsAllowed || !Uri.TryCreate(url, UriKind.Absolute, out var address))
        {
            Host.Current.Post(() => CallbackError(url, $"'{request.BundleData.Filename}' is no name of an archive"));
            return;
        }
        var download = loads[url] = Archives.Get(address, request.BundleData.version, TimeOut,
            $"{Main.BaseURL} {request.BundleData.Filename}");
        download.Done.Add(() => onWebRequestComplete(download, url));
    }

    static void onWebRequestComplete(ArchiveDownload download, string url)
    {
        // A listener may ask for the same address again at once.
        loads.Remove(url);
        if (download.Result is { } archive) Callback(url, archive);
        else if (download.IsDamaged)
        {
            Log.Error(download.Error!);
            CallbackError(url, $"AssetBundle {url} could not be loaded.");
        }
        else CallbackError(url, $"{download.Error} | For URL = {url}");
    }

    static void CallbackError(string url, string error)
    {
        Log.Error($"{error} {url}");
        if (!listeners.Remove(url, out var waiting))
        {
            VorlanAnalytics.SendErrorEvent(ErrorSeverity.Error, error);
            return;
        }
        foreach (var request in waiting)
        {
            if (request.IsDisposed) continue;
            try { request.Fail(error); }
            catch (Exception failure) { Log.Error(failure.ToString()); }
            VorlanAnalytics.SendErrorEvent(ErrorSeverity.Error, error);
        }
    }

    static void Callback(string url, Archive archive)
    {
        if (!listeners.Remove(url, out var waiting) || waiting.Count == 0)
        {
            archive.Unload(false);
            return;
        }
        assetbundles[url] = new(url, archive) { refCount = waiting.Count };
        foreach (var request in waiting)
        {
            // Another ticket's listener may just have disposed it.
            if (request.IsDisposed)
            {
                Unload(url, false);
                continue;
            }
            try { request.Complete(archive); }
            catch (Exception failure) { Log.Error(failure.ToString()); }
        }
    }

    /// <summary>From 0 to 1.</summary>
    public static float GetProgress(AssetBundleLoader request)
    {
        if (request.FullUrl == null) return 0;
        if (assetbundles.ContainsKey(request.FullUrl)) return 1;
        return loads.TryGetValue(request.FullUrl, out var download) ? download.Progress : 0;
    }

    public static void Remove(AssetBundleLoader? abl, bool forceUnloadAssets)
    {
        if (abl?.FullUrl == null) return;
        if (listeners.TryGetValue(abl.FullUrl, out var waiting)) waiting.Remove(abl);
        // After the cache was emptied the address may stand for a newer archive.
        if (abl.Bundle != null && assetbundles.TryGetValue(abl.FullUrl, out var held) && held.assetBundle == abl.Bundle)
            Unload(abl.FullUrl, forceUnloadAssets);
    }

    /// <summary>Drops one reference of a loaded address.</summary>
    public static void Unload(string url, bool forceUnloadAssets)
    {
        if (!assetbundles.TryGetValue(url, out var held) || --held.refCount > 0) return;
        assetbundles.Remove(url);
        try { held.assetBundle.Unload(forceUnloadAssets); }
        catch (Exception error)
        {
            Log.Error("Asset Bundle Unload Exception Caught:");
            Log.Error(error.ToString());
            VorlanAnalytics.SendErrorEvent(ErrorSeverity.Error, error.Message);
        }
    }

    /// <summary>Unloads every archive, with all that came from them.</summary>
    public static void UnloadAll()
    {
        try
        {
            foreach (var held in assetbundles.Values.ToList())
            {
                held.assetBundle.Unload(true);
                assetbundles.Remove(held.url);
                listeners.Remove(held.url);
            }
        }
        catch (Exception error)
        {
            Log.Error("Asset Bundle Unload All Exception Caught:");
            Log.Error(error.ToString());
        }
    }

    /// <summary>Makes the next tickets load everything anew. Those that hold an archive keep it until they are disposed.</summary>
    internal static void ForgetAll() => assetbundles.Clear();

    /// <summary>Starts empty in a new host.</summary>
    internal static void Reset()
    {
        loads.Clear();
        assetbundles.Clear();
        listeners.Clear();
    }

    public static bool IsLoaded(string? url) => url != null && assetbundles.ContainsKey(url);

    /// <summary>The archive that some ticket holds, without adding a reference.</summary>
    public static Archive? GetBundle(string? url) => url == null ? null : assetbundles.GetValueOrDefault(url)?.assetBundle;
}
