namespace Everglow.Engine.Scene;

public enum HostMode { Window, Offscreen, Headless }

/// <summary>What kind of world a host makes.</summary>
public sealed record HostOptions(HostMode Mode = HostMode.Window, int Width = 1280, int Height = 720)
{
    /// <summary>No window, no sound, no pictures, and a clock that only the caller moves.</summary>
    public static HostOptions Headless { get; } = new(HostMode.Headless);
    /// <summary>Real pictures without a display, and a clock that only the caller moves.</summary>
    public static HostOptions Offscreen { get; } = new(HostMode.Offscreen);

    public string Title { get; init; } = "";
    /// <summary>Whether frames take the time that really passes; else each call gives its own.</summary>
    public bool RealTime { get; init; } = Mode == HostMode.Window;
    /// <summary>Whether a device plays the sounds, beside the game; else they run on with the frames, unheard.</summary>
    public bool HasSpeakers { get; init; } = Mode == HostMode.Window;
}
