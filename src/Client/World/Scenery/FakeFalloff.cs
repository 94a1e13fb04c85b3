using System.Numerics;

namespace Everglow.World;

/// <summary>How soft lights fade.</summary>
public static class FakeFalloff
{
    /// <summary>The point from which a light fades, from -1 to 1 with y pointing up; templates count from 0 0 in the upper left to 1 1.</summary>
    public static Vector2 ToOrigin(Vector2 authored) =>
        Vector2.Clamp(new(2 * authored.X - 1, 1 - 2 * authored.Y), -Vector2.One, Vector2.One);
}
