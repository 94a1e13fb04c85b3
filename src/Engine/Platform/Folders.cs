namespace Everglow.Engine.Platform;

/// <summary>Where the game stores its files on this machine.</summary>
public static class Folders
{
    /// <summary>The folder for settings and photos; the environment variable EVERGLOW_DATA overrides it.</summary>
    public static string Data { get; set; } = Named("EVERGLOW_DATA")
        ?? Path.Combine(Environment.GetFolderPath(Environment.SpecialFolder.LocalApplicationData, Environment.SpecialFolderOption.Create),
            "Everglow");

    /// <summary>The folder for what can be downloaded again; the system may empty it.</summary>
    public static string Cache { get; } = Named("EVERGLOW_DATA")
        ?? (OperatingSystem.IsWindows() ? Data
        : OperatingSystem.IsMacOS() ? Path.Combine(Home, "Library", "Caches", "Everglow")
        : Path.Combine(Named("XDG_CACHE_HOME") ?? Path.Combine(Home, ".cache"), "Everglow"));

    /// <summary>Who may open a folder that nobody else may.</summary>
    internal const UnixFileMode Owner = UnixFileMode.UserRead | UnixFileMode.UserWrite | UnixFileMode.UserExecute;

    /// <summary>Whether this run has folders of its own, which are not those of a player.</summary>
    public static bool AreOwn { get; } = Named("EVERGLOW_DATA") != null;

    /// <summary>Keeps other users of this machine out: whoever can read a file can also lock it, and then the game cannot.</summary>
    /// <remarks>A folder that the player has chosen or linked may be meant for others too, unless it is new.</remarks>
    public static void CloseToOthers()
    {
        if (OperatingSystem.IsWindows()) return;                    // there they lie in the player's profile
        foreach (string path in (string[])[Data, Cache])
            try
            {
                var folder = Directory.CreateDirectory(path, Owner);
                if (!AreOwn && folder.LinkTarget == null && (folder.UnixFileMode & ~Owner) != 0) folder.UnixFileMode &= Owner;
            }
            catch (Exception error) when (error is IOException or UnauthorizedAccessException) { }      // whoever writes there will say so
    }

    static string Home => Environment.GetFolderPath(Environment.SpecialFolder.UserProfile);

    static string? Named(string variable) => Environment.GetEnvironmentVariable(variable) is { Length: > 0 } folder ? folder : null;
}
