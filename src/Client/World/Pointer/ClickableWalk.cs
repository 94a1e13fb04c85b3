namespace Everglow.World;

/// <summary>The ground of a map, with a collider over the area where entities can walk.</summary>
[ForArchives]
public sealed class ClickableWalk : Component
{
    /// <summary>The ground of the present cell.</summary>
    internal static List<ClickableWalk> Present { get; } = [];

    protected override void OnEnabled()
    {
        Present.Add(this);
        Object.Layer = Layers.Find("Walkable");
        Transform.WorldPosition = Transform.WorldPosition with { Z = 0 };
    }

    protected override void OnDisabled() => Present.Remove(this);
}
