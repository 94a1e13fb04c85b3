namespace Everglow.Engine.Platform;

/// <summary>Where the game keeps its own files on this machine.</summary>
public static class Folders
{
    /// <summary>Settings, pictures and the like; the environment variable EVERGLOW_DATA names another folder.</summary>
    public static string Data { get; set; } = Environment.GetEnvironmentVariable("EVERGLOW_DATA") is { Length: > 0 } named ? named
        : Path.Combine(Environment.GetFolderPath(Environment.SpecialFolder.LocalApplicationData, Environment.SpecialFolderOption.Create), "Everglow");
}
