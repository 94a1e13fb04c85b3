using System.IO.Compression;

namespace Everglow.PracticeServer;

/// <summary>Zips the folders of archives on request, and caches the result as long as memory allows.</summary>
sealed class ArchiveStore
{
    // Shared by all servers of a process, because tests start hundreds.
    static readonly Dictionary<string, (DateTime Stamp, WeakReference<byte[]> Zip)> packed = new(StringComparer.OrdinalIgnoreCase);

    readonly Trouble trouble;
    readonly WorldClock clock;
    readonly string root, drawn;
    readonly Dictionary<string, string> images = new(StringComparer.OrdinalIgnoreCase);

    public ArchiveStore(string contentFolder, Trouble trouble, WorldClock clock)
    {
        (this.trouble, this.clock) = (trouble, clock);
        root = Path.Combine(contentFolder, "Archives");
        drawn = Path.Combine(contentFolder, ".baked", "Archives");
        var pictures = Path.Combine(contentFolder, ".baked", "Practice", "images");
        if (Directory.Exists(pictures))
            foreach (var file in Directory.EnumerateFiles(pictures, "*.png")) images[Path.GetFileName(file)] = file;
        var painted = Path.Combine(contentFolder, "Practice", "images");
        foreach (var file in Directory.Exists(painted) ? Directory.GetFiles(painted, "*.png", SearchOption.AllDirectories) : [])
            images[Path.GetRelativePath(painted, file).Replace('\\', '/')] = file;
    }

    /// <summary>The path of an image, only if it is one of the existing files.</summary>
    public string? Image(string name) => images.GetValueOrDefault(name);

    /// <summary>The archive at an address such as "maps/tallowby/3/tallowby.ostrel3d"; null if there is none.</summary>
    public async Task<byte[]?> Get(string address)
    {
        var parts = address.Split('/');
        if (parts.Length < 3 || !int.TryParse(parts[^2], out _)) return null;
        var name = string.Join('/', parts[..^2]);
        if (Find(name) is not { } folder) return null;

        var troubled = trouble.ArchiveName is not { } only || name.Contains(only, StringComparison.OrdinalIgnoreCase)
            ? trouble.Archives : null;
        if (troubled == "missing") return null;
        if (troubled == "slow") await clock.Wait(4000);
        var zip = Pack(folder);
        return troubled == "broken" ? zip[..(zip.Length / 2)] : zip;
    }

    /// <summary>The folder of an archive, by its whole name or the last part of it.</summary>
    string? Find(string name)
    {
        if (!Directory.Exists(root)) return null;
        var folders = Directory.EnumerateDirectories(root, "*",
            new EnumerationOptions { RecurseSubdirectories = true, MaxRecursionDepth = 2 })
            .ToLookup(f => Path.GetRelativePath(root, f).Replace('\\', '/'), StringComparer.OrdinalIgnoreCase);
        return folders[name].FirstOrDefault() ?? folders[name[(name.LastIndexOf('/') + 1)..]].FirstOrDefault();
    }

    /// <summary>Zips the files of an archive together with the images that the build has drawn for it.</summary>
    byte[] Pack(string folder)
    {
        var art = Path.Combine(drawn, Path.GetRelativePath(root, folder));
        string[] files = [.. Directory.GetFiles(folder, "*", SearchOption.AllDirectories),
            .. Directory.Exists(art) ? Directory.GetFiles(art, "*", SearchOption.AllDirectories) : []];
        Array.Sort(files, StringComparer.Ordinal);
        var stamp = files.Select(File.GetLastWriteTimeUtc).DefaultIfEmpty().Max();
        lock (packed)
        {
            if (packed.TryGetValue(folder, out var known) && known.Stamp == stamp && known.Zip.TryGetTarget(out var ready)) return ready;
            var memory = new MemoryStream();
            using (var zip = new ZipArchive(memory, ZipArchiveMode.Create, true))
                foreach (var file in files)
                {
                    // These formats are compressed already.
                    var level = Path.GetExtension(file).ToLowerInvariant() is ".png" or ".ogg" ? CompressionLevel.NoCompression
                        : CompressionLevel.Fastest;
                    var from = file.StartsWith(folder, StringComparison.Ordinal) ? folder : art;
                    zip.CreateEntryFromFile(file, Path.GetRelativePath(from, file).Replace('\\', '/'), level);
                }
            var bytes = memory.ToArray();
            packed[folder] = (stamp, new WeakReference<byte[]>(bytes));
            return bytes;
        }
    }
}
