using Everglow.Engine.Graphics;
using Everglow.Engine.Platform;
using Everglow.Engine.Scene;

namespace Everglow.Engine.Resources;

/// <summary>The download of an archive.</summary>
public sealed class ArchiveDownload
{
    // Decoding images takes memory, and other threads need the processor too.
    static readonly SemaphoreSlim Readers = new(Math.Clamp(Environment.ProcessorCount / 2, 1, 4));

    readonly CancellationTokenSource cancel = new();
    readonly List<Texture> pictures = [];
    Transfer? transfer;
    int uploaded;
    Catalog? catalog;

    /// <summary>From 0 to 1.</summary>
    public float Progress => Result != null ? 1 : 0.9f * (catalog != null ? 1 : transfer?.Progress ?? 0);
    /// <summary>The archive, once <see cref="Done"/> has been raised.</summary>
    public Archive? Result { get; private set; }
    /// <summary>An error message for the player, if it failed.</summary>
    public string? Error { get; private set; }
    /// <summary>Whether the downloaded file is not a valid archive.</summary>
    public bool IsDamaged { get; private set; }
    /// <summary>Raised on the main thread in a later frame, with either a result or an error.</summary>
    public Signal Done { get; } = new();

    /// <summary>Cancels the download; <see cref="Done"/> will not be raised any more.</summary>
    public void Cancel()
    {
        if (Result != null || Error != null) return;
        Error = "cancelled";
        cancel.Cancel();
    }

    internal async Task Run(Host host, Uri address, string place, float timeout)
    {
        string? error = null;
        try { catalog = await Fetch(address, place, timeout); }
        catch (OperationCanceledException) { }
        catch (Exception failure) { error = Describe(failure); }
        host.Post(() =>
        {
            if (error != null || cancel.IsCancellationRequested) Finish(error);
            else Archives.Arrived.Enqueue(this);
        });
    }

    async Task<Catalog> Fetch(Uri address, string place, float timeout)
    {
        if (!address.IsAbsoluteUri || address.Scheme is not ("http" or "https")) throw new IOException("only web addresses can be loaded");
        if (await ReadKept(place) is { } known) return known;
        transfer = Transfer.Join(address, place, timeout);
        MemoryStream file;
        try { file = await transfer.Arrival.WaitAsync(cancel.Token); }
        finally { transfer.Leave(); }
        if (await ReadKept(place) is { } kept) return kept;
        var lent = Archives.Lend(file);
        try { return await Read(lent); }
        catch (Exception error)
        {
            lent.Dispose();
            if (error is OperationCanceledException) throw;
            DropBroken(place);
            IsDamaged = true;
            throw;
        }
    }

    /// <summary>Null if the disk does not have it, or not in one piece.</summary>
    async Task<Catalog?> ReadKept(string place)
    {
        if (!Archives.AreKept || !File.Exists(place)) return null;
        FileStream file;
        // While it is open, others may delete and replace it, and this game still reads the old one.
        const FileShare shared = FileShare.Read | FileShare.Delete;
        try { file = FileFolder.OnceFree(() => new FileStream(place, FileMode.Open, FileAccess.Read, shared, 0)); }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException) { return null; }     // it may be whole
        Archives.Use(place);
        try { return await Read(file); }
        catch (Exception error)
        {
            file.Dispose();
            if (error is OperationCanceledException) throw;
            DropBroken(place);
            return null;
        }
    }

    async Task<Catalog> Read(Stream file)
    {
        await Readers.WaitAsync(cancel.Token);
        try { return ArchiveReader.Read(file, pictures, cancel.Token); }
        finally { Readers.Release(); }
    }

    void DropBroken(string place)
    {
        pictures.Clear();
        Archives.Drop(place);                      // one that stays is not used, but downloaded again
    }

    static string Describe(Exception error) => error switch
    {
        HttpRequestException { InnerException: { } inner } => $"no connection: {inner.Message}",
        HttpRequestException or IOException => error.Message,
        _ => $"the archive cannot be used: {error.Message}",
    };

    /// <summary>Uploads the next part of a texture to the GPU; false when all are uploaded.</summary>
    internal bool UploadPart()
    {
        if (uploaded == pictures.Count || cancel.IsCancellationRequested) return false;
        if (!pictures[uploaded].UploadPart()) uploaded++;
        return true;
    }

    internal void Finish(string? error = null)
    {
        if (cancel.IsCancellationRequested)
        {
            foreach (var picture in pictures) picture.DestroyNow();
            return;
        }
        if (error == null) Result = new(catalog!);
        Error = error;
        pictures.Clear();
        Done.Raise();
    }
}
