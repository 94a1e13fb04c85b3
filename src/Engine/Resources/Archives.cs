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

    static readonly TimeSpan Abandoned = TimeSpan.FromHours(1);

    /// <summary>How many bytes stay on the disk: of what was used last.</summary>
    internal static long MostKept { get; set; } = 2L << 30;

    /// <summary>The folder of the cache.</summary>
    public static string Folder { get => field ?? Path.Combine(Folders.Cache, "archives"); set; }

    /// <summary>Whether downloads stay on the disk for the next time.</summary>
    public static bool AreKept { get; set; } = true;

    /// <summary>Raised once, on the main thread, when a download cannot be written to the disk; it is used all the same.</summary>
    public static Signal<string> CannotBeKept { get; } = new();
    static int hasFailed;

    internal static void Join(Host host)
    {
        Arrived.Clear();
        UnpackedFile.Reset();
        hasFailed = 0;
        host.At(FrameStep.Clock, Upload);
    }

    /// <summary>Loads an archive, from the cache if it has this version.</summary>
    /// <param name="name">What stays the same when the archive has a new version, with its server; the address, if that does.</param>
    /// <param name="timeout">Seconds until the download fails.</param>
    public static ArchiveDownload Get(Uri address, int version, float timeout = 120, string? name = null)
    {
        var download = new ArchiveDownload();
        var host = Host.Current;
        Task.Run(() => download.Run(host, address, PlaceOf(name ?? address.OriginalString, version), timeout));
        return download;
    }

    static string PlaceOf(string name, int version) =>
        Path.Combine(Folder, $"{Convert.ToHexStringLower(SHA256.HashData(Encoding.UTF8.GetBytes(name)))[..40]}.{version}.zip");

    /// <summary>Writes a download to the disk, in place of its older versions.</summary>
    internal static void Keep(string place, MemoryStream file)
    {
        if (!AreKept) return;
        string part = $"{place}.{Guid.NewGuid():N}.part", name = Path.GetFileName(place);
        try
        {
            Directory.CreateDirectory(Folder);
            foreach (string old in Directory.EnumerateFiles(Folder, "*.part"))          // of games that were killed
                if (DateTime.UtcNow - File.GetLastWriteTimeUtc(old) > Abandoned) Drop(old);
            using (var to = File.Create(part)) file.WriteTo(to);
            FileFolder.Replace(place, part);
            Use(place);
            foreach (string old in Directory.EnumerateFiles(Folder, name[..name.IndexOf('.')] + ".*.zip"))
                if (Path.GetFileName(old) != name) Drop(old);
            long size = 0;
            foreach (var one in new DirectoryInfo(Folder).GetFiles("*.zip").Where(static it => it.Exists)
                .OrderByDescending(static it => it.LastAccessTimeUtc))
                if ((size += one.Length) > MostKept) Drop(one.FullName);
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            Drop(part);
            if (File.Exists(place)) return;             // another game was faster, and Windows replaces nothing that it reads
            Log.Warning($"a download is used, but cannot be kept: {error.Message}");
            if (Interlocked.Exchange(ref hasFailed, 1) == 0) Host.Current.Post(() => CannotBeKept.Raise(error.Message));
        }
    }

    /// <summary>
    /// Puts a download that the cache does not have into a file without a name, which is gone once nobody reads it. Without room on the
    /// disk it stays in memory.
    /// </summary>
    internal static Stream Lend(MemoryStream file)
    {
        FileStream? lent = null;
        string place = Path.Combine(Folder, $"{Guid.NewGuid():N}.part");
        try
        {
            Directory.CreateDirectory(Folder);
            lent = new(place, FileMode.CreateNew, FileAccess.ReadWrite, FileShare.Delete, 0);
            File.Delete(place);
            file.WriteTo(lent);
            return lent;
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            lent?.Dispose();
            return new MemoryStream(file.GetBuffer(), 0, (int)file.Length);
        }
    }

    /// <summary>Notes that a file is used now. Systems do so once a day, or never.</summary>
    internal static void Use(string file)
    {
        try { File.SetLastAccessTimeUtc(file, DateTime.UtcNow); }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException) { }
    }

    /// <summary>Deletes a file, unless it is protected or another running game reads it.</summary>
    internal static void Drop(string file)
    {
        try { File.Delete(file); }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException) { }
    }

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
