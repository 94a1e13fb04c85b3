using System.Numerics;
using Everglow.Engine.Core;

namespace Everglow.Engine.Platform;

/// <summary>The picture that the player sees.</summary>
public static class Screen
{
    /// <summary>Pixels across.</summary>
    public static int Width { get; internal set; } = 1280;
    public static int Height { get; internal set; } = 720;
    public static Vector2 Size => new(Width, Height);
    /// <summary>The part that no notch or bar covers, in pixels from the lower left.</summary>
    public static Rect SafeArea => new(0, 0, Width, Height);
}
