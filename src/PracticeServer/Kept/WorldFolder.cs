namespace Everglow.PracticeServer;

/// <summary>The folder in which a world lies: its state, the one before it, and a lock while a server has it open.</summary>
sealed class WorldFolder(string path) : IDisposable
{
    const int Patience = 80, PauseMs = 25;
    const UnixFileMode Owner = UnixFileMode.UserRead | UnixFileMode.UserWrite | UnixFileMode.UserExecute;

    readonly string state = Path.Combine(path, "world.json"), before = Path.Combine(path, "world-before.json");
    readonly string next = Path.Combine(path, "world-next.json"), guard = Path.Combine(path, "open.lock");
    FileStream? held;

    /// <summary>The files that may hold the state, the newest first.</summary>
    public IEnumerable<string> States => new[] { state, before }.Where(MayExist);

    /// <summary>Whether there is a file, or something that hides it.</summary>
    static bool MayExist(string file)
    {
        try { _ = File.GetAttributes(file); }
        catch (Exception error) when (error is FileNotFoundException or DirectoryNotFoundException) { return false; }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException) { }
        return true;
    }

    /// <summary>Locks the folder, unless another server has it open.</summary>
    /// <remarks>A folder in which nothing can be written counts as free, because its state can still be read.</remarks>
    public bool Open()
    {
        CloseToOthers();
        for (int tries = 0; ; tries++)
            try
            {
                Lock();
                return true;
            }
            catch (Exception error) when (error is IOException or UnauthorizedAccessException)
            {
                if (!IsHeld()) return true;
                // A game that was just closed may still be writing.
                if (tries == Patience) return false;
                Thread.Sleep(PauseMs);
            }
    }

    /// <summary>Whether another server has the folder open. If nobody can write there, the lock can still be read.</summary>
    bool IsHeld()
    {
        if (!File.Exists(guard)) return false;
        try
        {
            using var free = new FileStream(guard, FileMode.Open, FileAccess.Read, FileShare.Read);
            return false;
        }
        catch (UnauthorizedAccessException) { return false; }
        catch (IOException) { return true; }
    }

    void Lock()
    {
        if (OperatingSystem.IsWindows()) Directory.CreateDirectory(path);
        else Directory.CreateDirectory(path, Owner);
        held ??= new(guard, Own(FileMode.OpenOrCreate, FileAccess.ReadWrite, FileShare.None));
    }

    /// <summary>How to open a file that is its owner's alone if it is new.</summary>
    /// <remarks>The state contains e-mail addresses, and whoever can read the lock can hold it.</remarks>
    static FileStreamOptions Own(FileMode mode, FileAccess access, FileShare share)
    {
        var options = new FileStreamOptions { Mode = mode, Access = access, Share = share, BufferSize = 1 << 16 };
        if (!OperatingSystem.IsWindows()) options.UnixCreateMode = UnixFileMode.UserRead | UnixFileMode.UserWrite;
        return options;
    }

    /// <summary>Takes from others what older games have left open to them.</summary>
    void CloseToOthers()
    {
        if (OperatingSystem.IsWindows() || !Directory.Exists(path)) return;
        try
        {
            var folder = new DirectoryInfo(Directory.ResolveLinkTarget(path, returnFinalTarget: true)?.FullName ?? path);
            // What a link leads to may be anybody's.
            foreach (var place in folder.GetFiles().Where(file => file.LinkTarget == null).Prepend<FileSystemInfo>(folder))
                if ((place.UnixFileMode & ~Owner) != 0) place.UnixFileMode &= Owner;
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException) { }      // it is somebody else's
    }

    /// <summary>Replaces the state at once; until then, the old one is complete.</summary>
    public void Write(Action<Stream> write)
    {
        Lock();
        using (var file = new FileStream(next, Own(FileMode.Create, FileAccess.Write, FileShare.Read)))
        {
            write(file);
            file.Flush(flushToDisk: true);
        }
        for (int tries = 0; ; tries++)
            try
            {
                Replace();
                return;
            }
            // On Windows nobody can replace a file that a virus scanner reads.
            catch (Exception error) when (error is IOException or UnauthorizedAccessException && tries < Patience) { Thread.Sleep(PauseMs); }
    }

    void Replace()
    {
        if (File.Exists(state))
            try
            {
                File.Replace(next, state, before);
                return;
            }
            catch (IOException) { }                     // some disks can only move files
        File.Move(next, state, overwrite: true);
    }

    /// <summary>Gives a file that cannot be read another name, so that nothing replaces it.</summary>
    public string SetAside(string file)
    {
        string name = $"{Path.GetFileNameWithoutExtension(file)}-broken-{DateTime.Now:yyyyMMdd-HHmmss}.json";
        File.Move(file, Path.Combine(path, name), overwrite: true);
        return name;
    }

    /// <summary>Copies a file of which not everything is taken up. Until a new state is written, it is still the only one.</summary>
    public string Copy(string file)
    {
        string name = $"{Path.GetFileNameWithoutExtension(file)}-copy-{DateTime.Now:yyyyMMdd-HHmmss}.json";
        File.Copy(file, Path.Combine(path, name), overwrite: true);
        return name;
    }

    public void Dispose() => held?.Dispose();
}
