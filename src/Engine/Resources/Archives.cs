using System.Diagnostics;
using System.Security.Cryptography;
using System.Text;
using Everglow.Engine.Core;
using Everglow.Engine.Platform;
using Everglow.Engine.Scene;

namespace Everglow.Engine.Resources;

/// <summary>Downloads versioned archives of content and caches them on disk.</summary>
public static class Archives
{
    const double UploadTime = 2;                   // milliseconds of each frame

    /// <summary>Downloads whose textures are being uploaded to the GPU.</summary>
    internal static Queue<ArchiveDownload> Arrived { get; } = new();

    /// <summary>The folder of the cache.</summary>
    public static string Folder { get => field ?? Path.Combine(Folders.Data, "archives"); set; }

    internal static void Join(Host host)
    {
        Arrived.Clear();
        host.At(FrameStep.Clock, Upload);
    }

    /// <summary>Loads an archive, from the cache if it has this version.</summary>
    /// <param name="timeout">Seconds until the download fails.</param>
    public static ArchiveDownload Get(Uri address, int version, float timeout = 120)
    {
        var download = new ArchiveDownload();
        var host = Host.Current;
        Task.Run(() => download.Run(host, address, version, timeout));
        return download;
    }

    internal static string PlaceOf(Uri address, int version) =>
        Path.Combine(Folder, Convert.ToHexStringLower(SHA256.HashData(Encoding.UTF8.GetBytes($"{address.AbsoluteUri} {version}")))[..40] + ".zip");

    /// <summary>Deletes all cached archives from the disk; loaded ones are not affected.</summary>
    /// <returns>Whether all of them were deleted.</returns>
    public static bool ClearCache()
    {
        try
        {
            if (Directory.Exists(Folder))
                foreach (string file in Directory.EnumerateFiles(Folder, "*.zip")) File.Delete(file);
            return true;
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            Log.Warning($"the kept archives cannot be removed: {error.Message}");
            return false;
        }
    }

    static void Upload()
    {
        long start = Stopwatch.GetTimestamp();
        while (Arrived.TryPeek(out var download))
        {
            while (download.UploadPart())
                if (Stopwatch.GetElapsedTime(start).TotalMilliseconds > UploadTime) return;
            Arrived.Dequeue();
            download.Finish();                     // last: its listeners may take long
            if (Stopwatch.GetElapsedTime(start).TotalMilliseconds > UploadTime) return;
        }
    }
}
