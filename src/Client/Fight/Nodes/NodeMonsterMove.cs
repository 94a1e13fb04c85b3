using System.Numerics;
using Everglow.Engine.Physics;
using Everglow.Entities;
using Everglow.World;
using Newtonsoft.Json.Linq;

namespace Everglow.Fight;

/// <summary>Moves a monster where the server wants it, but never into a wall or onto an exit.</summary>
static class NodeMonsterMove
{
    const float WallMargin = 0.25f, PadAvoidMargin = 3, PadCornerRadius = 6, EscapeSpanFactor = 0.5f, SideStickiness = 1, WallProbe = 200, VerticalSpanScale = 0.5f, Diag = 0.70710677f, MinCredibleExtent = 10;

    static readonly Hit[] WallHits = new Hit[8];

    public static void TeleportApply(Entity caster, int instanceID, JObject node) => Apply(caster, node, true);
    public static void WalkApply(Entity caster, int instanceID, JObject node) => Apply(caster, node, false);

    static Entity? ResolveTarget(Entity caster, JObject node) => node.Read("Target", "") is not "" and var name ? NodeKeys.Find(name) : caster.target;

    /// <summary>Sends the server the positions of the monster and its target.</summary>
    public static List<string> ReportPositions(string monster, JObject node, long requestTS)
    {
        if (NodeKeys.Find(monster) is not { } caster || !caster.inSameFrame() || ResolveTarget(caster, node) is not { } target || !target.eGO.IsAlive()) return [];
        Vector3 own = caster.GetFootprintLocalPosition(), other = target.GetFootprintLocalPosition();
        return [monster, node.Need<string>("Name"), NodeKeys.Text(own.X), NodeKeys.Text(own.Y), NodeKeys.Text(other.X), NodeKeys.Text(other.Y)];
    }

    static void Apply(Entity caster, JObject node, bool snap)
    {
        if (caster is not Monster || !caster.inSameFrame() || node["destX"] == null || node["destY"] == null || caster.eGO.OrNull() is not { Transform.Parent: { } ground } own) return;
        Vector3 feet = caster.GetFootprintLocalPosition(), at = own.Transform.Position;
        var (foot, dest, target) = (new Vector2(feet.X, feet.Y), new Vector2(node.Need<float>("destX"), node.Need<float>("destY")), ResolveTarget(caster, node));
        string name = node.Need<string>("Name");
        bool isClose = node.Read("Trigger", "WhenFar") == "WhenClose";
        if (node["sv"] == null)
        {
            if (snap && !isClose) dest.X = ResolvePlacementSide(ground, target, dest, node.Read("Placement", "InFront") == "Behind");
            if (name == "MonsterRetreat" || snap && isClose) dest = ClampEscapeLanding(ground, target, foot, dest, snap);
            else dest = ClampLanding(ground, snap && target?.eGO.IsAlive() == true ? FootOf(target) : foot, foot, dest);
        }
        var place = new Vector3(dest.X - (feet.X - at.X), dest.Y - (feet.Y - at.Y), at.Z);
        var legs = caster.walk;
        if (snap)
        {
            legs?.StopWalking();
            caster.setLocalPosition(place.X, place.Y);
            if (target?.eGO.OrNull() is { } it) legs?.LookAt(it.Transform.Position.X);
            return;
        }
        float speed = node.Read("pace", 0f) is > 0 and var pace ? pace * Walk.CellWalkSpeed : node.Read("speed", 0f);
        legs?.walkTo(place, speed > 0 ? speed : legs.speed, true, name == "MonsterLeap");
    }

    static Vector2 FootOf(Entity it)
    {
        var feet = it.GetFootprintLocalPosition();
        return new(feet.X, feet.Y);
    }

    /// <summary>In front of the target, or behind it.</summary>
    static float ResolvePlacementSide(Transform ground, Entity? target, Vector2 dest, bool isBehind)
    {
        if (target?.eGO.OrNull() is not { } it) return dest.X;
        float t = FootOf(target).X, d = dest.X - t, facing = it.Transform.Scale.X < 0 ? -1 : 1, wanted = isBehind ? -facing : facing;
        if (MathF.Abs(d) < 0.01f || MathF.Sign(d) == wanted || Blockers.Cover(ground.ToWorld(new(t - d, dest.Y)))) return dest.X;
        return t - d;
    }

    static Vector2 ClampLanding(Transform ground, Vector2 wallStart, Vector2 foot, Vector2 dest)
    {
        Vector2 from = ground.ToWorld(foot), to = ground.ToWorld(dest), start = ground.ToWorld(wallStart);
        if (Vector2.DistanceSquared(from, to) < 1e-6f) return dest;
        if (Vector2.DistanceSquared(start, to) >= 1e-6f && FirstWallHit(start, to) is { } wall)
        {
            var way = Vector2.Normalize(to - start);
            to = wall - way * WallMargin;
            if (Vector2.Dot(way, to - start) <= 0) to = start;
        }
        return ground.ToLocal(ClampToPadZones(from, to));
    }

    static Vector2? FirstWallHit(Vector2 from, Vector2 to)
    {
        int count = Colliders.Ray(from, to, WallHits, new(Layers.Mask("Blocker")));
        for (int i = 0; i < count; i++)
            if (WallHits[i].Share > 0) return WallHits[i].Point;
        return null;
    }

    static IEnumerable<Rect> Pads(float margin)
    {
        if (Area.currentArea?.CurrentCell?.Object is not { } cell) yield break;
        var zones = new List<MapZone>();
        cell.GetAllBelow(zones);
        foreach (var zone in zones)
            if (zone is MapChangeArea or MapGoToCell && zone.Object.Get<Collider>() is { } area)
                yield return Rect.FromCorners(area.Bounds.Min - new Vector2(margin), area.Bounds.Max + new Vector2(margin));
    }

    static Vector2 ClampToPadZones(Vector2 from, Vector2 to)
    {
        float first = float.MaxValue;
        foreach (var zone in Pads(PadAvoidMargin))
            if (!zone.Contains(from) && SegmentEntersRect(from, to, zone) is >= 0 and var share) first = MathF.Min(first, share);
        return first == float.MaxValue ? to : from + (to - from) * MathF.Max(first - 0.01f, 0);
    }

    /// <summary>The share of a line at which it enters a rectangle; -1 if it never does.</summary>
    static float SegmentEntersRect(Vector2 a, Vector2 b, Rect zone)
    {
        float enter = 0, leave = 1;
        for (int axis = 0; axis < 2; axis++)
        {
            float way = b[axis] - a[axis], min = zone.Min[axis], max = zone.Max[axis];
            if (MathF.Abs(way) < 1e-6f)
            {
                if (a[axis] < min || a[axis] > max) return -1;
                continue;
            }
            float t1 = (min - a[axis]) / way, t2 = (max - a[axis]) / way;
            (enter, leave) = (MathF.Max(enter, MathF.Min(t1, t2)), MathF.Min(leave, MathF.Max(t1, t2)));
            if (enter > leave) return -1;
        }
        return enter;
    }

    /// <summary>Away from the target, in the direction that leads farthest.</summary>
    static Vector2 ClampEscapeLanding(Transform ground, Entity? target, Vector2 foot, Vector2 dest, bool snap)
    {
        if (Combat.Instance is { mapHasGeometry: true }) return ClampLanding(ground, foot, foot, dest);
        var world = ground.ToWorld(foot);
        if (FirstWallHit(world, world - new Vector2(WallProbe, 0)) is { } left && FirstWallHit(world, world + new Vector2(WallProbe, 0)) is { } right && MathF.Abs(ground.WorldScale.X) >= 1e-4f)
        {
            float half = (right.X - left.X) * EscapeSpanFactor / MathF.Abs(ground.WorldScale.X);
            dest.X = Math.Clamp(dest.X, foot.X - half, foot.X + half);
        }
        var (lo, hi) = (float.MaxValue, float.MinValue);
        foreach (var pad in Pads(0)) (lo, hi) = (MathF.Min(lo, ground.ToLocal(pad.Min).X), MathF.Max(hi, ground.ToLocal(pad.Max).X));
        bool isBound = hi - lo >= MinCredibleExtent;
        if (isBound) dest.X = Math.Clamp(dest.X, lo, hi);
        if (target?.eGO.IsAlive() != true) return ClampLanding(ground, foot, foot, dest);

        var tf = FootOf(target);
        float span = MathF.Abs(dest.X - (snap ? tf.X : foot.X)), s = foot.X >= tf.X ? 1 : -1, best = Vector2.Distance(foot, tf) + 0.25f;
        var (result, isFirst) = (foot, true);
        foreach (var way in (ReadOnlySpan<Vector2>)[new(s, 0), new(s * Diag, -Diag), new(s * Diag, Diag), new(0, -1), new(0, 1), new(-s * Diag, -Diag), new(-s * Diag, Diag), new(-s, 0)])
        {
            var wanted = foot + way * new Vector2(span, span * VerticalSpanScale);
            if (isBound) wanted.X = Math.Clamp(wanted.X, lo, hi);
            var landing = ClampLanding(ground, foot, foot, wanted);
            var at = ground.ToWorld(landing);
            if (MathF.Abs(landing.X - foot.X) < 1 && MathF.Abs(landing.Y - foot.Y) < 1 || Pads(PadCornerRadius).Any(zone => zone.Contains(at))) continue;
            float far = Vector2.Distance(landing, tf);
            if (far > best + (isFirst ? 0 : SideStickiness)) (best, result, isFirst) = (far, landing, false);
        }
        return result;
    }
}
