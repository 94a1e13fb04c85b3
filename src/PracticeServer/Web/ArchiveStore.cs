namespace Everglow.PracticeServer;

/// <summary>Zips the folders of archives on request, and caches the result as long as memory allows.</summary>
sealed class ArchiveStore
{
    // Shared by all servers of a process, because tests start hundreds.
    static readonly Dictionary<string, (DateTime Stamp, WeakReference<byte[]> Zip)> packed = new(StringComparer.OrdinalIgnoreCase);

    readonly Trouble trouble;
    readonly WorldClock clock;
    readonly ArchiveFolders folders;
    readonly Dictionary<string, string> images = new(StringComparer.OrdinalIgnoreCase);

    public ArchiveStore(string contentFolder, Trouble trouble, WorldClock clock)
    {
        (this.trouble, this.clock) = (trouble, clock);
        folders = new(contentFolder);
        string pictures = Path.Combine(contentFolder, ".baked", "Practice", "images");
        if (Directory.Exists(pictures))
            foreach (string file in Directory.EnumerateFiles(pictures, "*.png")) images[Path.GetFileName(file)] = file;
        string painted = Path.Combine(contentFolder, "Practice", "images");
        foreach (string file in Directory.Exists(painted) ? Directory.GetFiles(painted, "*.png", SearchOption.AllDirectories) : [])
            images[Path.GetRelativePath(painted, file).Replace('\\', '/')] = file;
    }

    /// <summary>The path of an image, only if it is one of the existing files.</summary>
    public string? Image(string name) => images.GetValueOrDefault(name);

    /// <summary>The archive at an address such as "maps/tallowby/3/tallowby.ostrel3d"; null if there is none.</summary>
    public async Task<byte[]?> Get(string address)
    {
        string[] parts = address.Split('/');
        if (parts.Length < 3 || !int.TryParse(parts[^2], out _)) return null;
        string name = string.Join('/', parts[..^2]);
        if (folders.Find(name) is not { } folder) return null;

        string? troubled = trouble.ArchiveName is not { } only || name.Contains(only, StringComparison.OrdinalIgnoreCase)
            ? trouble.Archives : null;
        if (troubled == "missing") return null;
        if (troubled == "slow") await clock.Wait(4000);
        byte[] zip = Pack(folder);
        return troubled == "broken" ? zip[..(zip.Length / 2)] : zip;
    }

    byte[] Pack(string folder)
    {
        var stamp = folders.Changed(folder);
        lock (packed)
        {
            if (packed.TryGetValue(folder, out var known) && known.Stamp == stamp && known.Zip.TryGetTarget(out byte[]? ready))
                return ready;
            byte[] bytes = folders.Pack(folder);
            packed[folder] = (stamp, new WeakReference<byte[]>(bytes));
            return bytes;
        }
    }
}
