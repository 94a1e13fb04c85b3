using Everglow.Engine.Core;
using Everglow.Engine.Platform;

namespace Everglow.Engine.Graphics;

/// <summary>A picture from the web, loaded once for all places that show it. It stays for a while after the last of them.</summary>
sealed class SharedPicture
{
    const int MostAtOnce = 16;
    // Servers and other players name these pictures, so they may not take more memory than an archive.
    const long MostPixels = 8 << 20, MostBytes = 256 << 20;
    /// <summary>Pictures between these sizes, such as those of cameras, are reduced.</summary>
    const long MostReducedPixels = 4 * MostPixels;
    /// <summary>Beyond this, pictures go as soon as nobody shows them.</summary>
    const long MostKeptBytes = 64 << 20;

    static readonly SemaphoreSlim Downloads = new(MostAtOnce);
    static readonly Dictionary<string, SharedPicture> Known = [];
    static readonly List<SharedPicture> Unused = [];       // the longest unused first
    static long allBytes;

    readonly string address;
    readonly KeptPictures? kept;
    readonly int maxBytes;
    readonly CancellationTokenSource stop = new();
    int users;
    Texture? texture;
    long bytes;

    SharedPicture(string address, KeptPictures? kept, int maxBytes)
    {
        (this.address, this.kept, this.maxBytes) = (address, kept, maxBytes);
        Loading = Load();
    }

    /// <summary>Its result is null if there is no such picture, or if nobody waits for it any more.</summary>
    public Task<Texture?> Loading { get; }

    bool HasFailed => Loading is { IsCompleted: true, Result: null };
    bool IsKnown => Known.GetValueOrDefault(address) == this;

    /// <summary>Each use ends with <see cref="Leave"/>.</summary>
    public static SharedPicture Use(string address, KeptPictures? kept, int maxBytes)
    {
        if (!Known.TryGetValue(address, out var it) || it.HasFailed) Known[address] = it = new(address, kept, maxBytes);
        if (it.users++ == 0) Unused.Remove(it);
        return it;
    }

    public void Leave()
    {
        if (--users > 0) return;
        if (texture == null) stop.Cancel();
        if (texture == null || !IsKnown) Free();
        else
        {
            Unused.Add(this);
            FreeUnused(MostKeptBytes);
        }
    }

    public static void ForgetAll()
    {
        FreeUnused(0);
        Known.Clear();
    }

    static void FreeUnused(long most)
    {
        while (allBytes > most && Unused.Count > 0)
        {
            Unused[0].Free();
            Unused.RemoveAt(0);
        }
    }

    void Free()
    {
        if (IsKnown) Known.Remove(address);
        allBytes -= bytes;
        texture?.Destroy();
    }

    async Task<Texture?> Load()
    {
        if (kept != null && await Task.Run(() => kept.Read(address)) is { } file && !stop.IsCancellationRequested)
            try { return await Decode(file); }
            catch (FormatException) { }            // a damaged file is loaded anew
        var reply = await Fetch();
        if (stop.IsCancellationRequested) return null;
        string? error = reply.Error;
        if (reply.Outcome == HttpOutcome.Ok)
            try
            {
                await Decode(reply.Body);
                if (kept != null) _ = Task.Run(() => kept.Write(address, reply.Body));
                return texture;
            }
            catch (FormatException wrong) { error = wrong.Message; }
        Log.Warning($"the picture {address} does not appear: {error}");
        return null;
    }

    async Task<HttpReply> Fetch()
    {
        try { await Downloads.WaitAsync(stop.Token).ConfigureAwait(false); }
        catch (OperationCanceledException) { return new(HttpOutcome.Connection, 0, [], null); }
        try { return await Http.Get(address, maxBytes: maxBytes, cancel: stop.Token).ConfigureAwait(false); }
        finally { Downloads.Release(); }
    }

    async Task<Texture?> Decode(byte[] file)
    {
        var (width, height) = Texture.SizeOf(new MemoryStream(file));
        long pixels = (long)width * height;
        if (pixels > MostReducedPixels) throw new FormatException($"It is too large, with {width} x {height} pixels.");
        if (pixels > MostPixels)
        {
            file = await Task.Run(() => Texture.Halve(file));
            if (stop.IsCancellationRequested) return null;
            pixels /= 4;
        }
        long size = pixels * 4 + file.Length;
        if (allBytes + size > MostBytes) throw new FormatException("All pictures from the web together are too large.");
        var made = Texture.Decode(file, mipmaps: true);
        allBytes += bytes = size;
        FreeUnused(MostKeptBytes);
        return texture = made;
    }
}
