namespace Everglow.Core;

/// <summary>An upright rectangle in whole numbers.</summary>
public record struct Rectangle(int x, int y, int width, int height)
{
    public override readonly string ToString() => $"x:{x}, y:{y}, width:{width}, height:{height}";
}
