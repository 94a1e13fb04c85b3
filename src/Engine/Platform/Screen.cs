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

    /// <summary>Asks for another size, in pixels.</summary>
    public static void Request(int width, int height)
    {
        if (GlContext.Current is { } context)
        {
            context.Resize(width, height);
            (width, height) = context.Size;
        }
        Resize(width, height);
    }

    /// <summary>The finished picture as a PNG file; whole at the end of a frame.</summary>
    public static byte[] Capture() => Graphics.Texture.ToPng(ReadPixels(), Width, Height);

    /// <summary>Four bytes a pixel, the lowest row first.</summary>
    public static byte[] ReadPixels()
    {
        var pixels = new byte[Width * Height * 4];
        GlContext.Current?.Read(pixels);
        return pixels;
    }
}
