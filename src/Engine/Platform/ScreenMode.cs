namespace Everglow.Engine.Platform;

/// <summary>A size that a screen can show, in pixels, and how often a second.</summary>
public readonly record struct ScreenMode(int Width, int Height, float Rate)
{
    public override string ToString() => $"{Width} x {Height} @ {Rate:0.##} Hz";
}
