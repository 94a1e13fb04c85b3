using System.Numerics;
using Everglow.Engine.Physics;
using Everglow.Entities;

namespace Everglow.World;

/// <summary>Sends the player out by the exit that an arrow belongs to, when the arrow is pressed.</summary>
public sealed class MapArrowPress : Component, IWorldPress
{
    /// <summary>The strip of ground that leads out.</summary>
    [Required] public BoxCollider exit = null!;

    public void OnWorldPress(Vector2 world)
    {
        var strip = exit.Bounds;
        // To its middle by the short way, and straight ahead along the long one.
        var reach = (strip.Size - new Vector2(MathF.Min(strip.Width, strip.Height))) / 2;
        TouchWalkController.WalkToward(Vector2.Clamp(world, strip.Center - reach, strip.Center + reach));
    }
}
