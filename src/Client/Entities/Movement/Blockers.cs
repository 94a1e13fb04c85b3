using System.Numerics;
using Everglow.Engine.Physics;

namespace Everglow.Entities;

/// <summary>What entities cannot walk through.</summary>
public static class Blockers
{
    static readonly uint Mask = Layers.Mask("Blocker");
    static readonly Hit[] First = new Hit[1];

    /// <summary>Whether a blocker lies between two points, where, and at which share of the way.</summary>
    public static bool InWay(Vector2 from, Vector2 to, out Vector2 at, out float share)
    {
        bool found = Colliders.Ray(from, to, First, new(Mask)) > 0;
        (at, share) = found ? (First[0].Point, First[0].Share) : (to, 1);
        First[0] = default;
        return found;
    }

    public static bool InWay(Vector2 from, Vector2 to) => InWay(from, to, out _, out _);
    public static bool Cover(Vector2 place) => Colliders.At(place, Mask) != null;
}
