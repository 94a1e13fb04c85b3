using System.Diagnostics;
using System.Security.Cryptography;
using System.Text;
using Everglow.Engine.Core;
using Everglow.Engine.Platform;
using Everglow.Engine.Scene;

namespace Everglow.Engine.Resources;

/// <summary>Versioned archives of content, downloaded once and kept on disk.</summary>
public static class Archives
{
    const double UploadTime = 2;                   // milliseconds of each frame

    /// <summary>Downloads whose pictures are on their way to the graphics card.</summary>
    internal static Queue<ArchiveDownload> Arrived { get; } = new();

    /// <summary>Where downloaded archives are kept.</summary>
    public static string Folder { get => field ?? Path.Combine(Folders.Data, "archives"); set; }

    internal static void Join(Host host)
    {
        Arrived.Clear();
        host.At(FrameStep.Clock, Upload);
    }

    /// <summary>Fetches an archive, from the disk when this version has been here before.</summary>
    /// <param name="timeout">Seconds that the download may take.</param>
    public static ArchiveDownload Get(Uri address, int version, float timeout = 120)
    {
        var download = new ArchiveDownload();
        var host = Host.Current;
        Task.Run(() => download.Run(host, address, version, timeout));
        return download;
    }

    internal static string PlaceOf(Uri address, int version) =>
        Path.Combine(Folder, Convert.ToHexStringLower(SHA256.HashData(Encoding.UTF8.GetBytes($"{address.AbsoluteUri} {version}")))[..40] + ".zip");

    /// <summary>Removes every kept archive from the disk; those in use are not affected.</summary>
    /// <returns>Whether all of them went.</returns>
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
            download.Finish();                     // whoever waited for it may be at work for long
            if (Stopwatch.GetElapsedTime(start).TotalMilliseconds > UploadTime) return;
        }
    }
}
