namespace Everglow.Engine.Platform;

/// <summary>Where the game stores its files on this machine.</summary>
public static class Folders
{
    /// <summary>The folder for settings, photos and downloads; the environment variable EVERGLOW_DATA overrides it.</summary>
    public static string Data { get; set; } = Environment.GetEnvironmentVariable("EVERGLOW_DATA") is { Length: > 0 } named ? named
        : Path.Combine(Environment.GetFolderPath(Environment.SpecialFolder.LocalApplicationData, Environment.SpecialFolderOption.Create), "Everglow");
}
