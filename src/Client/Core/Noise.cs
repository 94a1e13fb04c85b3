namespace Everglow.Core;

/// <summary>Numbers that change gently from place to place.</summary>
public static class Noise
{
    static readonly byte[] Order = MakeOrder();

    static byte[] MakeOrder()
    {
        byte[] order = new byte[256];
        for (int i = 0; i < order.Length; i++) order[i] = (byte)i;
        new Random(1).Shuffle(order);
        return order;
    }

    /// <summary>Perlin noise from 0 to 1; 0.5 at whole numbers.</summary>
    public static float At(float x, float y)
    {
        int left = (int)MathF.Floor(x), low = (int)MathF.Floor(y);
        float u = x - left, v = y - low, across = Smooth(u);
        float bottom = Num.Lerp(Slope(left, low, u, v), Slope(left + 1, low, u - 1, v), across);
        float top = Num.Lerp(Slope(left, low + 1, u, v - 1), Slope(left + 1, low + 1, u - 1, v - 1), across);
        return Num.Clamp01(0.5f + 0.5f * Num.Lerp(bottom, top, Smooth(v)));
    }

    static float Smooth(float t) => t * t * t * (t * (t * 6 - 15) + 10);

    static float Slope(int x, int y, float u, float v) => (Order[(Order[x & 255] + y) & 255] & 7) switch
    {
        0 => u + v, 1 => u - v, 2 => v - u, 3 => -u - v, 4 => u, 5 => -u, 6 => v, _ => -v,
    };
}
