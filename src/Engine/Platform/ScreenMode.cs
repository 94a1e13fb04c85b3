namespace Everglow.Engine.Platform;

/// <summary>How the picture stands on the monitor: alone in a mode of its own, in a window, or as a window that covers everything.</summary>
public enum WindowKind { FullScreen, Window, Borderless }

/// <summary>A size that the monitor offers, in pixels and pictures a second.</summary>
public readonly record struct ScreenMode(int Width, int Height, float Rate);
