using System.Numerics;

namespace Everglow.Engine.Physics;

/// <summary>A collider that a query met, where, and at which share of its way.</summary>
public readonly record struct Hit(Collider Collider, Vector2 Point, Vector2 Normal, float Share);

/// <summary>What a query takes into account: by default every layer, and triggers too.</summary>
public readonly struct QueryFilter(uint mask, bool triggers = true)
{
    readonly uint left = ~mask;
    readonly bool withoutTriggers = !triggers;

    /// <summary>The layers it sees, a bit each.</summary>
    public uint Mask => ~left;
    public bool Triggers => !withoutTriggers;

    internal bool Takes(Collider it) => (1u << it.Object.Layer & left) == 0 && !(withoutTriggers && it.IsTrigger);
}
