using System.Numerics;

namespace Everglow.Core;

/// <summary>Two parts of a vector, in any order.</summary>
public static class Vector3Extensions
{
    extension(Vector3 it)
    {
        public Vector2 xy => new(it.X, it.Y);
        public Vector2 xz => new(it.X, it.Z);
        public Vector2 yz => new(it.Y, it.Z);
        public Vector2 yx => new(it.Y, it.X);
        public Vector2 zx => new(it.Z, it.X);
        public Vector2 zy => new(it.Z, it.Y);
    }
}
