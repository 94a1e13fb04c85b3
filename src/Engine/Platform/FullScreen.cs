namespace Everglow.Engine.Platform;

/// <summary>How the game covers the screen: alone with a mode of its own, as a window of the desktop's size, or not at all.</summary>
public enum FullScreen { Off, Borderless, Exclusive }
