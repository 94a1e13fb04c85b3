using Everglow.Engine.Graphics;
using Everglow.Engine.Platform;

namespace Everglow.Events;

/// <summary>The pictures of events, which stay on the disk for a month.</summary>
public static class EventImageCache
{
    const int MaxBytes = 4 << 20;
    static readonly TimeSpan DiskLifetime = TimeSpan.FromDays(30);
    static readonly KeptPictures kept = new(Path.Combine(Folders.Cache, "EventImages"), DiskLifetime);

    /// <summary>Loads a picture in place of the one that was wanted there before.</summary>
    /// <param name="done">Gets it, or null if there is none.</param>
    public static void Load(WebPicture place, string url, Action<Sprite?> done) =>
        // A server on the player's own machine is quick, and mostly has another address the next time.
        place.Load(url, done, kept: Http.IsAddress(url, out var address) && !address.IsLoopback ? kept : null,
            maxBytes: MaxBytes);
}
