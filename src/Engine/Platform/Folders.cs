namespace Everglow.Engine.Platform;

/// <summary>Where the game stores its files on this machine.</summary>
public static class Folders
{
    /// <summary>The folder for settings and photos; the environment variable EVERGLOW_DATA overrides it.</summary>
    public static string Data { get; set; } = Environment.GetEnvironmentVariable("EVERGLOW_DATA") is { Length: > 0 } named ? named
        : Path.Combine(Environment.GetFolderPath(Environment.SpecialFolder.LocalApplicationData, Environment.SpecialFolderOption.Create),
            "Everglow");

    /// <summary>The folder for what can be downloaded again; the system may empty it.</summary>
    public static string Cache { get; } = Environment.GetEnvironmentVariable("EVERGLOW_DATA") is { Length: > 0 } named
        ? named : OperatingSystem.IsWindows() ? Data
        : OperatingSystem.IsMacOS() ? Path.Combine(Home, "Library", "Caches", "Everglow")
        : Path.Combine(Environment.GetEnvironmentVariable("XDG_CACHE_HOME") is { Length: > 0 } cache ? cache : Path.Combine(Home, ".cache"),
            "Everglow");

    static string Home => Environment.GetFolderPath(Environment.SpecialFolder.UserProfile);
}
