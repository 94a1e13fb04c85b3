using System.Numerics;
using Everglow.Engine.Physics;
using Everglow.Engine.Text;

namespace Everglow.World;

/// <summary>Lets the player walk into an exit by pressing its arrow, or the name beside it.</summary>
[ForArchives]
public sealed class MapArrowPress : Component, IWorldPress
{
    [Required] public BoxCollider exit = null!;
    public WorldText? name;

    protected override void OnStart()
    {
        if (name is not { Text: not "" } || Object.Get<BoxCollider>() is not { } area) return;
        var (arrow, words) = (area.Bounds, name.Bounds);
        var (low, high) = (Transform.ToLocal(Vector2.Min(arrow.Min, words.Min)), Transform.ToLocal(Vector2.Max(arrow.Max, words.Max)));
        (area.Size, area.Offset) = (high - low, (low + high) / 2);
    }

    public void OnWorldPress(Vector2 world)
    {
        if (exit.Object.Get<MapZone>()?.TryAgain() == true) return;
        var strip = exit.Bounds;
        // To the middle of its short side, and straight ahead along the long one.
        var reach = (strip.Size - new Vector2(MathF.Min(strip.Width, strip.Height))) / 2;
        TouchWalkController.WalkToward(Vector2.Clamp(world, strip.Center - reach, strip.Center + reach));
    }
}
