namespace Everglow.World;

/// <summary>The ground of a map, with a collider over all that people can walk on.</summary>
public sealed class ClickableWalk : Component
{
    protected override void OnEnabled()
    {
        Object.Layer = Layers.Find("Walkable");
        Transform.WorldPosition = Transform.WorldPosition with { Z = 0 };
    }
}
