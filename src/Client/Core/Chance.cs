using System.Numerics;

namespace Everglow.Core;

/// <summary>What places and their scripts leave to chance.</summary>
static class Chance
{
    /// <summary>Any number from the one to the other, both included.</summary>
    public static float Between(float from, float to) => from + (to - from) * (Random.Shared.Next(1 << 24) / (float)((1 << 24) - 1));

    public static Vector2 InCircle()
    {
        var (sin, cos) = MathF.SinCos(Random.Shared.NextSingle() * MathF.Tau);
        return new Vector2(cos, sin) * MathF.Sqrt(Random.Shared.NextSingle());
    }
}
