using Everglow.Engine.Scene;

namespace Everglow.Engine.Input;

/// <summary>What the player holds in hand.</summary>
public static class Devices
{
    internal static void Join(Host host) { }
    public static Keyboard Keyboard { get; } = new();
    public static Mouse Mouse { get; } = new();
}
