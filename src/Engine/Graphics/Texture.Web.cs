using Everglow.Engine.Core;
using Everglow.Engine.Platform;
using Everglow.Engine.Scene;

namespace Everglow.Engine.Graphics;

// Pictures from the web. Servers and other players name them, so they may not take more memory than an archive.
public sealed partial class Texture
{
    const int MostAtOnce = 16;
    const long MostWebPixels = 8 << 20, MostWebBytes = 256 << 20;

    static readonly SemaphoreSlim Downloads = new(MostAtOnce);
    static readonly List<(WeakReference<Texture> It, long Bytes)> FromWeb = [];

    /// <summary>Loads a picture from the web. Why one does not appear stands in the log.</summary>
    /// <returns>Null when there is none, it is too large, or the caller has cancelled.</returns>
    public static async Task<Texture?> Download(string address, CancellationToken cancel = default)
    {
        HttpReply reply;
        try { await Downloads.WaitAsync(cancel); }
        catch (OperationCanceledException) { return null; }
        try { reply = await Http.Get(address, cancel: cancel); }
        finally { Downloads.Release(); }
        if (cancel.IsCancellationRequested) return null;
        string? error = reply.Error;
        if (reply.Outcome == HttpOutcome.Ok)
            try { return DecodeFromWeb(reply.Body); }
            catch (FormatException wrong) { error = wrong.Message; }
        Log.Warning($"the picture {address} does not appear: {error}");
        return null;
    }

    internal static Texture DecodeFromWeb(byte[] file)
    {
        var (width, height) = SizeOf(file);
        long pixels = (long)width * height, bytes = pixels * 4 + file.Length;
        if (pixels > MostWebPixels) throw new FormatException($"It is too large, with {width} x {height} pixels.");
        lock (FromWeb)
        {
            FromWeb.RemoveAll(static known => !known.It.TryGetTarget(out var texture) || texture.IsDead);
            if (FromWeb.Sum(static known => known.Bytes) + bytes > MostWebBytes)
                throw new FormatException("All pictures from the web together are too large.");
            var texture = Decode(file, mipmaps: true);
            FromWeb.Add((new(texture), bytes));
            return texture;
        }
    }
}
