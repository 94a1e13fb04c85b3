using System.Numerics;
using Everglow.Engine.Physics;
using Everglow.Entities;

namespace Everglow.World;

/// <summary>Lets the player walk into an exit by pressing its arrow.</summary>
public sealed class MapArrowPress : Component, IWorldPress
{
    [Required] public BoxCollider exit = null!;

    public void OnWorldPress(Vector2 world)
    {
        if (exit.Object.Get<MapZone>()?.TryAgain() == true) return;
        var strip = exit.Bounds;
        // To the middle of its short side, and straight ahead along the long one.
        var reach = (strip.Size - new Vector2(MathF.Min(strip.Width, strip.Height))) / 2;
        TouchWalkController.WalkToward(Vector2.Clamp(world, strip.Center - reach, strip.Center + reach));
    }
}
