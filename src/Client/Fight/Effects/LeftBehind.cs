using Everglow.World;

namespace Everglow.Fight;

/// <summary>An effect at a place on the ground, which is not there in the next cell.</summary>
public sealed class LeftBehind : Component
{
    protected override void OnEnabled() => Hear(Area.changingMaps, Object.DestroyNow);
}
