/*
 * Fetches a soundtrack's record from the web service, loads the archive it names and takes the
 * clip out of the template inside. Records are kept in a list that all loaders share, so a known
 * number goes straight to its archive. The outcome comes through OnAssetLoaded or LoadFailed, and
 * neither is raised once the loader is disposed.
 */
using Everglow.Assets;
using Everglow.Engine.Audio;

namespace Everglow.Audio;

/// <summary>A piece of music as the servers describe it.</summary>
public sealed class SoundtrackData
{
    public int SoundtrackID;
    public string? Name, PrefabName, Artist, SongName, Album, Tag;
    public bool SafeToStream;
    public AssetBundleData? assetbundleData;
}

/// <summary>Loads a piece of music by its number, and keeps its archive until it is disposed.</summary>
public sealed class SoundtrackLoader : IDisposable
{
    static readonly List<SoundtrackData> soundtrackData = [];
    AssetBundleLoader? loader;
    bool disposed;

    static string SoundtrackDataURL => Main.WebApiURL + "data/getsoundtracks?ids=";

    public event Action<string, Sound>? OnAssetLoaded;
    public event Action<string>? LoadFailed;
    public bool isDone { get; private set; }
    /// <summary>The ticket that holds the sound's archive.</summary>
    public AssetBundleLoader? Loader => loader;

    /// <summary>
    /// Attach handlers before calling: a known record without archive data fails before this method
    /// returns.
    /// </summary>
    public async void LoadSoundtrackByID(int soundtrackID)
    {
        if (soundtrackData.Find(record => record.SoundtrackID == soundtrackID) is { } known)
        {
            LoadClip(known);
            return;
        }
        var reply = await new WebCom { Answer = typeof(List<SoundtrackData>) }.Send(SoundtrackDataURL + soundtrackID.ToString());
        if (disposed) return;
        if (reply.Read<List<SoundtrackData>>() is not [var first, ..])
        {
            Fail(reply.Error is { } error ? "Error loading soundtrack data: " + SoundtrackDataURL + error
                : "Soundtrack data could not be loaded.");
            return;
        }
        // Another loader may have added the same number during the wait, so the list is checked
        // again.
        if (!soundtrackData.Exists(record => record.SoundtrackID == first.SoundtrackID)) soundtrackData.Add(first);
        LoadClip(first);
    }

    async void LoadClip(SoundtrackData record)
    {
        if (record.assetbundleData == null)
        {
            Fail("Soundtrack data could not be loaded.");
            return;
        }
        loader = new(record.assetbundleData);
        if (!await loader.LoadAsync())
        {
            // Without an error the load ends quietly: no event is raised and isDone stays false.
            if (loader.isError) FailAndRelease(loader.Error!);
            return;
        }
        string name = record.PrefabName ?? "";
        var archive = loader.Bundle!;
        var template = archive.Has<Template>(name) ? await archive.LoadAsync<Template>(name) : null;
        if (disposed) return;
        if (template == null)
        {
            FailAndRelease("Asset not found in bundle.");
            return;
        }
        // The copy is made inactive, only to read its tracks; the list stays reachable through the
        // local after the copy is destroyed.
        var made = template.Instantiate(null, false, false);
        var tracks = made.GetBelow<SFXPlayer>(true)?.MixerTracks;
        made.DestroyNow();
        // Only the first track counts: if it has no clip the load fails, even when a later one
        // has.
        if (tracks is not [{ Clip: { } clip }, ..])
        {
            FailAndRelease("No mixer tracks found in asset.");
            return;
        }
        isDone = true;
        // Emptied before the call, so a handler hears of success once at most.
        var told = OnAssetLoaded;
        OnAssetLoaded = null;
        told?.Invoke(name, clip);
    }

    void FailAndRelease(string text)
    {
        Fail(text);
        loader?.Dispose();
    }

    void Fail(string text)
    {
        if (disposed) return;
        isDone = true;
        var told = LoadFailed;
        LoadFailed = null;
        told?.Invoke(text);
    }

    public void Dispose()
    {
        disposed = true;
        loader?.Dispose();
    }
}
