using Everglow.Engine.Core;

namespace Everglow.Engine.Graphics;

/// <summary>Calculates with packed colours and with gradients.</summary>
static class Tints
{
    public static uint Multiply(uint a, uint b)
    {
        if (b == uint.MaxValue) return a;
        uint product = 0;
        for (int shift = 0; shift < 32; shift += 8) product |= ((a >> shift & 255) * (b >> shift & 255) + 127) / 255 << shift;
        return product;
    }

    /// <summary>The colour at a position from 0 to 1 of a gradient with evenly spaced colours.</summary>
    public static Color At(List<Color> colors, float share)
    {
        if (colors.Count == 0) return Color.White;
        float at = Num.Clamp01(share) * (colors.Count - 1);
        int first = (int)at;
        return first + 1 >= colors.Count ? colors[^1] : Color.Lerp(colors[first], colors[first + 1], at - first);
    }
}
