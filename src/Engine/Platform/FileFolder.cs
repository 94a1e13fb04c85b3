using Everglow.Engine.Core;

namespace Everglow.Engine.Platform;

/// <summary>Files in one folder; names may not contain paths. A write replaces the whole file or nothing.</summary>
public readonly record struct FileFolder(string Path)
{
    const int Patience = 1000, Pause = 20;        // milliseconds

    /// <summary>A subfolder.</summary>
    public FileFolder Folder(string name) => new(Place(name));

    /// <summary>The names of all files, sorted.</summary>
    public IReadOnlyList<string> Names =>
        Directory.Exists(Path)
            ? [.. Directory.GetFiles(Path).Select(file => System.IO.Path.GetFileName(file)).Where(name => !name.EndsWith(".new"))
                .Order(StringComparer.Ordinal)] : [];

    public bool Has(string name) => File.Exists(Place(name));

    /// <summary>When the file was last written; the year 1601 if it does not exist.</summary>
    public DateTime Written(string name) => File.GetLastWriteTimeUtc(Place(name));

    /// <summary>The file's contents; null if there is none, or if it cannot be read.</summary>
    public byte[]? Read(string name)
    {
        try { return Load(name); }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            Log.Error($"'{name}' cannot be read: {error.Message}");
            return null;
        }
    }

    /// <summary>Reads the file, or says why not; null if there is none.</summary>
    /// <exception cref="IOException">Another program holds it, for example.</exception>
    /// <exception cref="UnauthorizedAccessException">It is protected.</exception>
    public byte[]? Load(string name)
    {
        string file = Place(name);
        if (!File.Exists(file)) return null;
        try { return OnceFree(() => File.ReadAllBytes(file)); }
        catch (FileNotFoundException) { return null; }
    }

    /// <summary>Uses a file. One that another program holds, such as a backup or a virus scanner, is waited for, briefly.</summary>
    internal static T OnceFree<T>(Func<T> use)
    {
        long start = Environment.TickCount64;
        while (true)
            try { return use(); }
            catch (Exception error) when (error is (IOException and not FileNotFoundException) or UnauthorizedAccessException
                && Environment.TickCount64 - start < Patience) { Thread.Sleep(Pause); }
    }

    /// <returns>Whether the file was written to the disk.</returns>
    public bool Write(string name, ReadOnlySpan<byte> bytes)
    {
        try
        {
            Save(name, bytes);
            return true;
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            Log.Error($"'{name}' cannot be saved: {error.Message}");
            return false;
        }
    }

    /// <summary>Writes the file, or says why not.</summary>
    /// <exception cref="IOException">The disk is full, for example.</exception>
    /// <exception cref="UnauthorizedAccessException">The folder is protected.</exception>
    public void Save(string name, ReadOnlySpan<byte> bytes)
    {
        string file = Place(name);
        Directory.CreateDirectory(Path);
        using (var stream = File.Create(file + ".new"))
        {
            stream.Write(bytes);
            stream.Flush(true);
        }
        Replace(file, file + ".new");
    }

    /// <summary>Puts a finished file in the place of an old one. Windows refuses that while another program reads either of them.</summary>
    internal static void Replace(string old, string finished) => OnceFree(() =>
    {
        File.Move(finished, old, true);
        return old;
    });

    /// <summary>Takes a file for this program alone, until the result is disposed or the program ends; null if another one has it.</summary>
    public IDisposable? Hold(string name)
    {
        try
        {
            Directory.CreateDirectory(Path);
            return new FileStream(Place(name), FileMode.OpenOrCreate, FileAccess.ReadWrite, FileShare.None);
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException) { return null; }
    }

    public void Delete(string name)
    {
        try { File.Delete(Place(name)); }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            Log.Error($"'{name}' cannot be deleted: {error.Message}");
        }
    }

    string Place(string name)
    {
        bool isPlain = name.Length is > 0 and <= 200 && name[0] != '.'
            && name.IndexOfAny(['/', '\\', ':', '*', '?', '"', '<', '>', '|']) < 0 && !name.Any(char.IsControl);
        return isPlain ? System.IO.Path.Combine(Path, name) : throw new ArgumentException($"'{name}' is no plain file name");
    }
}
