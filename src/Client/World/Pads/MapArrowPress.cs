using System.Numerics;
using Everglow.Engine.Physics;
using Everglow.Engine.Text;
using Everglow.Entities;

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
        if (Entity.mainPlayer is not { } player || player.eGO.OrNull()?.Transform is not { Parent: { } ground } body) return;
        var (corner, place) = FindWay(body.WorldPosition.AsVector2(), world);
        player.WalkBy(ground.ToLocal(corner), ground.ToLocal(place));
    }

    /// <summary>The place in the exit that a press means, and the corner by which the player gets there.</summary>
    internal (Vector2 Corner, Vector2 Place) FindWay(Vector2 from, Vector2 pressed)
    {
        var strip = exit.Bounds;
        // To the middle of its short side, and straight ahead along the long one.
        var reach = (strip.Size - new Vector2(MathF.Min(strip.Width, strip.Height))) / 2;
        var place = Vector2.Clamp(pressed, strip.Center - reach, strip.Center + reach);
        return (FreeGround.FindCorner(from, place, exit), place);
    }
}
