using System.Numerics;

namespace Everglow.Engine.Physics;

/// <summary>A collider that a query hit, where, and after which share of the line.</summary>
public readonly record struct Hit(Collider Collider, Vector2 Point, Vector2 Normal, float Share);

/// <summary>What a query finds: by default all layers, including triggers.</summary>
public readonly struct QueryFilter(uint mask, bool triggers = true)
{
    readonly uint left = ~mask;
    readonly bool withoutTriggers = !triggers;

    /// <summary>The layers to search, one bit each.</summary>
    public uint Mask => ~left;

    /// <summary>Whether it takes a collider that is on its layers.</summary>
    internal bool Takes(Collider it) => !withoutTriggers || !it.IsTrigger;
}
