using System.IO.Compression;

namespace Everglow.PracticeServer;

/// <summary>The folders that become archives, and what clients download of them.</summary>
public sealed class ArchiveFolders(string contentFolder)
{
    const string Ending = ".ostrel3d";

    readonly string root = Path.Combine(contentFolder, "Archives"), drawn = Path.Combine(contentFolder, ".baked", "Archives");

    /// <summary>The folder of an archive, by its whole name or the last part of it.</summary>
    internal string? Find(string name) => Folders[name].FirstOrDefault() ?? Folders[name[(name.LastIndexOf('/') + 1)..]].FirstOrDefault();

    internal string? FolderOf(Archive archive) => Find(archive.Filename.Replace(Ending, ""));

    ILookup<string, string> Folders => field ??= (Directory.Exists(root)
        ? Directory.EnumerateDirectories(root, "*", new EnumerationOptions { RecurseSubdirectories = true, MaxRecursionDepth = 2 }) : [])
        .ToLookup(folder => Path.GetRelativePath(root, folder).Replace('\\', '/'), StringComparer.OrdinalIgnoreCase);

    /// <summary>All files of an archive, those that the build has drawn for it included.</summary>
    string[] Files(string folder, out string art)
    {
        art = Path.Combine(drawn, Path.GetRelativePath(root, folder));
        string[] files = [.. Directory.GetFiles(folder, "*", SearchOption.AllDirectories),
            .. Directory.Exists(art) ? Directory.GetFiles(art, "*", SearchOption.AllDirectories) : []];
        Array.Sort(files, StringComparer.Ordinal);
        return files;
    }

    internal DateTime Changed(string folder) => Files(folder, out _).Select(File.GetLastWriteTimeUtc).DefaultIfEmpty().Max();

    /// <summary>
    /// The version of an archive for its record, which follows its files: the second in which the newest of them was written.
    /// </summary>
    internal int Version(string filename) =>
        Find(filename.Replace(Ending, "")) is { } folder ? (int)(Changed(folder) - DateTime.UnixEpoch).TotalSeconds : 1;

    internal byte[] Pack(string folder)
    {
        string[] files = Files(folder, out string art);
        // Large enough from the start: what a growing one leaves behind sets off the garbage collector of the game beside it.
        var memory = new MemoryStream((int)files.Sum(static file => new FileInfo(file).Length + 1024));
        using (var zip = new ZipArchive(memory, ZipArchiveMode.Create, true))
            foreach (string file in files)
            {
                // These formats are compressed already.
                var level = Path.GetExtension(file).ToLowerInvariant() is ".png" or ".ogg" ? CompressionLevel.NoCompression
                    : CompressionLevel.Fastest;
                string from = file.StartsWith(folder, StringComparison.Ordinal) ? folder : art;
                zip.CreateEntryFromFile(file, Path.GetRelativePath(from, file).Replace('\\', '/'), level);
            }
        return memory.ToArray();
    }

    /// <summary>
    /// Writes all archives of the practice world into a folder as a web server hands them out, and their records into "archives.json".
    /// </summary>
    /// <returns>How many there are.</returns>
    public int Write(string target)
    {
        var data = new WorldData(contentFolder, new Uri("http://localhost/"));
        foreach (var archive in data.Archives.Values)
        {
            var (name, version) = (archive.Filename.Replace(Ending, ""), archive.Version);
            if (FolderOf(archive) is not { } folder) throw new InvalidDataException($"there is no folder for {archive.Filename}");
            string place = Path.Combine(target, "assetbundles", "android", name, version.ToString());
            Directory.CreateDirectory(place);
            File.WriteAllBytes(Path.Combine(place, Path.GetFileName(archive.Filename)), Pack(folder));
        }
        File.WriteAllText(Path.Combine(target, "archives.json"), new JArray(data.Archives.Keys.Select(id => data.Archive(id))).ToString());
        return data.Archives.Count;
    }
}
