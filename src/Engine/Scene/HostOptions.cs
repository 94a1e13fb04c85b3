namespace Everglow.Engine.Scene;

public enum HostMode { Window, Offscreen, Headless }

/// <summary>How a host runs: with or without window and sound, and by which clock.</summary>
public sealed record HostOptions(HostMode Mode = HostMode.Window, int Width = 1280, int Height = 720)
{
    /// <summary>No window, no sound, no drawing; only the caller advances the clock.</summary>
    public static HostOptions Headless { get; } = new(HostMode.Headless);
    /// <summary>Draws without a display; only the caller advances the clock.</summary>
    public static HostOptions Offscreen { get; } = new(HostMode.Offscreen);

    public string Title { get; init; } = "";
    /// <summary>Whether this size was asked for, so that the game leaves the window as it is when it starts.</summary>
    public bool KeepsSize { get; init; }
    /// <summary>Whether frames take real time; otherwise the caller passes the time of each frame.</summary>
    public bool RealTime { get; init; } = Mode == HostMode.Window;
    /// <summary>Whether sounds are played by a device; otherwise they advance with the frames and are not heard.</summary>
    public bool HasSpeakers { get; init; } = Mode == HostMode.Window;
}
