using System.Numerics;
using Everglow.Engine.Physics;
using Everglow.Entities;

namespace Everglow.World;

/// <summary>Finds positions where entities can stand.</summary>
public static class FreeGround
{
    const float Step = 0.5f, Reach = 12, Room = 0.25f;      // the distance of feet to a wall
    const float Behind = 2.5f, Way = 0.01f;                 // the extra cost of a position behind an object, and of a longer way
    const float Depth = 0.65f;                              // how much more room entities need behind each other, as a share
    const float FromZones = 0.6f;                           // the distance of feet to an exit that nobody has chosen
    const float FromFront = 0.85f;      // the distance to the front edge, where exits lie in the way of whoever walks on
    const float Passing = 0.4f, Leaning = 0.3f;     // the distance of feet to walls and exits on the way, and to a wall that they touch
    const int Ways = 16, MostSteps = 200;

    static readonly Hit[] zone = new Hit[1], inWay = new Hit[16];

    /// <summary>Finds the free position nearest to a wanted one; false if there is no ground at all.</summary>
    /// <param name="wanted">A position in the world, maybe on a wall or in the sky.</param>
    /// <param name="from">Where the entity comes from: among positions at the same distance, the one on this side is taken.</param>
    /// <param name="place">The free position.</param>
    /// <param name="kept">Positions to keep away from. The place is then not on an exit either.</param>
    /// <param name="distance">The distance to keep.</param>
    public static bool TryFind(Vector2 wanted, Vector2 from, out Vector2 place, List<Vector2>? kept = null, float distance = 0)
    {
        place = wanted;
        // One behind the other, they need more room than side by side, or the front one hides the other.
        var depth = new Vector2(0, distance * Depth);
        if (kept != null) kept = [.. kept, .. kept.Select(it => it + depth), .. kept.Select(it => it - depth)];
        if (Colliders.At(wanted, Layers.Mask("Walkable")) == null && !TryClosest(wanted, out place)) return false;
        if (IsFree(place, kept, distance)) return true;
        var middle = place;
        float least = float.MaxValue;
        for (float radius = Step; radius <= Reach && radius < least; radius += Step)
            for (int i = 0; i < Ways; i++)
            {
                var (sine, cosine) = MathF.SinCos(i * 2 * MathF.PI / Ways);
                var at = middle + new Vector2(cosine, sine) * radius;
                // A position where the object hides the player costs more.
                float cost = radius + Way * Vector2.Distance(at, from) + (kept == null && sine > 0.01f ? Behind : 0);
                if (cost >= least || !CanStand(at, kept, distance)) continue;
                (least, place) = (cost, at);
            }
        return true;
    }

    /// <summary>The same among the entities of the cell; the wanted position itself if there is no ground at all.</summary>
    public static Vector3 Nearest(Vector3 wanted, List<Vector2>? kept = null)
    {
        var entities = Game.getEntityContainer().Transform;
        var place = entities.ToWorld(wanted.AsVector2());
        return TryFind(place, place, out var free, kept) ? new(entities.ToLocal(free), wanted.Z) : wanted;
    }

    /// <summary>Whether an entity can stand exactly there. The arguments are those of <see cref="TryFind"/>.</summary>
    public static bool CanStand(Vector2 place, List<Vector2>? kept, float distance) =>
        Colliders.At(place, Layers.Mask("Walkable")) != null && IsFree(place, kept, distance);

    /// <summary>Finds the shortest way to an exit that leads round walls and through no other exit.</summary>
    /// <returns>The corner of that way; the exit itself if it lies straight ahead, or if there is no such way.</returns>
    public static Vector2 FindCorner(Vector2 from, Vector2 to, Collider exit)
    {
        if (IsOpen(from, to, exit)) return to;
        var corner = to;
        float least = float.MaxValue;
        // Maps may have ground without end.
        var (low, high) = (Vector2.Min(from, to) - new Vector2(Reach), Vector2.Max(from, to) + new Vector2(Reach));
        float step = MathF.Max(Step, MathF.Max(high.X - low.X, high.Y - low.Y) / MostSteps);
        foreach (var ground in ClickableWalk.Present)
        {
            if (ground.Object.Get<Collider>() is not { IsRunning: true, Bounds: var area }) continue;
            var (first, last) = (Vector2.Max(area.Min, low), Vector2.Min(area.Max, high));
            for (float y = first.Y; y <= last.Y; y += step)
                for (float x = first.X; x <= last.X; x += step)
                {
                    var at = new Vector2(x, y);
                    float way = Vector2.Distance(from, at) + Vector2.Distance(at, to);
                    if (way < least && IsFree(at, null, 0) && IsOpen(from, at, exit) && IsOpen(at, to, exit)) (least, corner) = (way, at);
                }
        }
        return corner;
    }

    /// <summary>Whether the straight way to a point, or to the exit before it, is free.</summary>
    static bool IsOpen(Vector2 from, Vector2 to, Collider exit)
    {
        int count = Colliders.Circle(from, Passing, to, inWay, new(Layers.Mask("Level")));
        float end = 1;
        foreach (var hit in inWay.AsSpan(0, count))
            if (hit.Collider == exit) end = hit.Share;
            else if (hit.Share > 0 && hit.Share < end && hit.Collider.Object.Get<MapZone>() is MapGoToCell or MapChangeArea) return false;
        var walls = new QueryFilter(Layers.Mask("Blocker"));
        float room = Colliders.Circle(from, Passing, from, inWay, walls) == 0 ? Passing : Leaning;
        return Colliders.Circle(from, room, to, inWay, walls) == 0 || inWay[0].Share >= end;
    }

    static bool TryClosest(Vector2 wanted, out Vector2 place)
    {
        float nearest = float.MaxValue;
        place = wanted;
        foreach (var ground in ClickableWalk.Present)
        {
            if (ground.Object.Get<Collider>() is not { IsRunning: true } area) continue;
            var at = area.Closest(wanted);
            float away = Vector2.DistanceSquared(at, wanted);
            if (away < nearest) (nearest, place) = (away, at);
        }
        return nearest < float.MaxValue;
    }

    static bool IsFree(Vector2 place, List<Vector2>? kept, float distance)
    {
        if (Blockers.Cover(place + new Vector2(Room, 0)) || Blockers.Cover(place - new Vector2(Room, 0))
            || Blockers.Cover(place + new Vector2(0, Room)) || Blockers.Cover(place - new Vector2(0, Room))) return false;
        if (kept == null) return true;
        if (Blockers.Cover(place - new Vector2(0, FromFront))) return false;
        foreach (var other in kept)
            if (Vector2.DistanceSquared(other, place) < distance * distance - 1e-3f) return false;
        return Colliders.Circle(place, FromZones, place, zone, new(Layers.Mask("Level"))) == 0;
    }
}
