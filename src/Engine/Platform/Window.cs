using Everglow.Engine.Scene;

namespace Everglow.Engine.Platform;

/// <summary>The game's window and its graphics context.</summary>
public static class Window
{
    internal static void Join(Host host) { }
}
