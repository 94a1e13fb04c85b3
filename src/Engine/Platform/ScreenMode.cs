namespace Everglow.Engine.Platform;

/// <summary>Full screen with its own resolution, a normal window, or a borderless window that covers the monitor.</summary>
public enum WindowKind { FullScreen, Window, Borderless }

/// <summary>A resolution of the monitor, in pixels and hertz.</summary>
public readonly record struct ScreenMode(int Width, int Height, float Rate);
