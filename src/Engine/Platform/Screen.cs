using System.Numerics;
using Everglow.Engine.Core;
using Everglow.Engine.Scene;

namespace Everglow.Engine.Platform;

/// <summary>The picture that the player sees.</summary>
public static class Screen
{
    /// <summary>Pixels across.</summary>
    public static int Width { get; private set; } = 1280;
    public static int Height { get; private set; } = 720;
    public static Vector2 Size => new(Width, Height);
    /// <summary>The part that no notch or bar covers, in pixels from the lower left.</summary>
    public static Rect SafeArea => new(0, 0, Width, Height);
    /// <summary>Raised inside the change of size.</summary>
    public static Signal Resized { get; } = new();

    internal static void Resize(int width, int height)
    {
        if (width == Width && height == Height) return;
        (Width, Height) = (width, height);
        Resized.Raise();
    }
}
