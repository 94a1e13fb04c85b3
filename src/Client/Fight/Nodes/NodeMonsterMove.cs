using System.Numerics;
using Everglow.Engine.Physics;
using Everglow.Entities;
using Everglow.World;
using Newtonsoft.Json.Linq;

namespace Everglow.Fight;

/// <summary>Moves a monster where the server wants it, but never into a wall or onto an exit.</summary>
static class NodeMonsterMove
{
    /// <summary>How far from walls and exits it stops.</summary>
    const float WallMargin = 0.25f, PadAvoidMargin = 3, PadCornerRadius = 6;
    /// <summary>How much of the room between two walls it crosses when it flees, and how much of that it goes up or down.</summary>
    const float EscapeSpanFactor = 0.5f, VerticalSpanScale = 0.5f;
    const float WallProbe = 200, SideStickiness = 1, MinCredibleExtent = 10, Diag = 0.70710677f;

    static readonly Hit[] WallHits = new Hit[8];

    public static void TeleportApply(Entity caster, int instanceID, JObject node) => Apply(caster, node, true);
    public static void WalkApply(Entity caster, int instanceID, JObject node) => Apply(caster, node, false);

    /// <summary>Sends the server the positions of the monster and its target.</summary>
    public static List<string> ReportPositions(string monster, JObject node, long requestTS)
    {
        if (NodeKeys.Find(monster) is not { } caster || !caster.inSameFrame()) return [];
        if (ResolveTarget(caster, node) is not { } target || !target.eGO.IsAlive()) return [];
        return [monster, node.Need<string>("Name"), .. NodeKeys.Coordinates(FootOf(caster)), .. NodeKeys.Coordinates(FootOf(target))];
    }

    static Entity? ResolveTarget(Entity caster, JObject node) =>
        node.Read("Target", "") is not "" and var name ? NodeKeys.Find(name) : caster.target;

    static Vector2 FootOf(Entity entity) => entity.GetFootprintLocalPosition().AsVector2();

    static void Apply(Entity caster, JObject node, bool snap)
    {
        if (caster is not Monster || !caster.inSameFrame() || node["destX"] == null || node["destY"] == null) return;
        if (caster.eGO.OrNull() is not { Transform.Parent: { } ground } own) return;
        var foot = FootOf(caster);
        var destination = new Vector2(node.Need<float>("destX"), node.Need<float>("destY"));
        var target = ResolveTarget(caster, node);
        bool isCheckedByServer = node["sv"] != null;
        if (!isCheckedByServer) destination = FindLanding(ground, target, foot, destination, node, snap);

        // The server speaks of the monster's feet.
        var position = own.Transform.Position;
        var place = new Vector3(destination - (foot - position.AsVector2()), position.Z);
        if (snap) Teleport(caster, place, target);
        else WalkTo(caster, place, node);
    }

    static void Teleport(Entity caster, Vector3 place, Entity? target)
    {
        caster.walk?.StopWalking();
        caster.setLocalPosition(place.X, place.Y);
        if (target?.eGO.OrNull() is { } body) caster.walk?.LookAt(body.Transform.Position.X);
    }

    static void WalkTo(Entity caster, Vector3 place, JObject node)
    {
        if (caster.walk is not { } legs) return;
        float speed = node.Read("pace", 0f) is > 0 and var pace ? pace * Walk.CellWalkSpeed : node.Read("speed", 0f);
        legs.walkTo(place, speed > 0 ? speed : legs.speed, true, node.Need<string>("Name") == "MonsterLeap");
    }

    /// <summary>The destination, or where the monster has to stop on its way there.</summary>
    static Vector2 FindLanding(Transform ground, Entity? target, Vector2 foot, Vector2 destination, JObject node, bool snap)
    {
        bool isEscape = snap ? node.Read("Trigger", "WhenFar") == "WhenClose" : node.Need<string>("Name") == "MonsterRetreat";
        if (isEscape) return ClampEscapeLanding(ground, target, foot, destination, snap);
        if (!snap || target?.eGO.IsAlive() != true) return ClampLanding(ground, foot, foot, destination);
        destination.X = ResolvePlacementSide(ground, target, destination, node.Read("Placement", "InFront") == "Behind");
        return ClampLanding(ground, FootOf(target), foot, destination);
    }

    /// <summary>In front of the target, or behind it, unless something stands there.</summary>
    static float ResolvePlacementSide(Transform ground, Entity target, Vector2 destination, bool isBehind)
    {
        float middle = FootOf(target).X, offset = destination.X - middle, mirrored = middle - offset;
        float facing = target.eGO!.Transform.Scale.X < 0 ? -1 : 1;
        float wantedSide = isBehind ? -facing : facing;
        bool isOnWantedSide = MathF.Abs(offset) < 0.01f || MathF.Sign(offset) == wantedSide;
        return isOnWantedSide || Blockers.Cover(ground.ToWorld(new(mirrored, destination.Y))) ? destination.X : mirrored;
    }

    /// <summary>Stops before a wall between the start and the destination, and before an exit on the monster's way.</summary>
    static Vector2 ClampLanding(Transform ground, Vector2 wallStart, Vector2 foot, Vector2 destination)
    {
        Vector2 from = ground.ToWorld(foot), to = ground.ToWorld(destination), start = ground.ToWorld(wallStart);
        if (Vector2.DistanceSquared(from, to) < 1e-6f) return destination;
        if (Vector2.DistanceSquared(start, to) >= 1e-6f && FirstWallHit(start, to) is { } wall)
        {
            var way = Vector2.Normalize(to - start);
            to = wall - way * WallMargin;
            bool isBeforeStart = Vector2.Dot(way, to - start) <= 0;
            if (isBeforeStart) to = start;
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

    /// <summary>The exits of the cell, in the world.</summary>
    static IEnumerable<Rect> Pads(float margin)
    {
        if (Area.currentArea?.CurrentCell?.Object is not { } cell) yield break;
        var zones = new List<MapZone>();
        cell.GetAllBelow(zones);
        foreach (var zone in zones)
            if (zone is MapChangeArea or MapGoToCell && zone.Object.Get<Collider>() is { } area)
                yield return Rect.FromCorners(area.Bounds.Min - new Vector2(margin), area.Bounds.Max + new Vector2(margin));
    }

    /// <summary>A monster that stands at an exit already may move there.</summary>
    static Vector2 ClampToPadZones(Vector2 from, Vector2 to)
    {
        float first = float.MaxValue;
        foreach (var zone in Pads(PadAvoidMargin))
            if (!zone.Contains(from) && SegmentEntersRect(from, to, zone) is >= 0 and var share) first = MathF.Min(first, share);
        return first == float.MaxValue ? to : from + (to - from) * MathF.Max(first - 0.01f, 0);
    }

    /// <summary>The share of a line at which it enters a rectangle; -1 if it never does.</summary>
    static float SegmentEntersRect(Vector2 from, Vector2 to, Rect zone)
    {
        float enter = 0, leave = 1;
        for (int axis = 0; axis < 2; axis++)
        {
            float start = from[axis], way = to[axis] - start, min = zone.Min[axis], max = zone.Max[axis];
            if (MathF.Abs(way) < 1e-6f)
            {
                if (start < min || start > max) return -1;
                continue;
            }
            float atMin = (min - start) / way, atMax = (max - start) / way;
            enter = MathF.Max(enter, MathF.Min(atMin, atMax));
            leave = MathF.Min(leave, MathF.Max(atMin, atMax));
            if (enter > leave) return -1;
        }
        return enter;
    }

    /// <summary>Away from the target, in the direction that leads farthest. Where none does, the monster stays.</summary>
    static Vector2 ClampEscapeLanding(Transform ground, Entity? target, Vector2 foot, Vector2 destination, bool snap)
    {
        if (Combat.Instance is { mapHasGeometry: true }) return ClampLanding(ground, foot, foot, destination);
        if (!TryPadExtentLocalX(ground, out float left, out float right)) (left, right) = (float.NegativeInfinity, float.PositiveInfinity);
        destination.X = Math.Clamp(ClampToWallSpan(ground, foot, destination.X), left, right);
        if (target?.eGO.IsAlive() != true) return ClampLanding(ground, foot, foot, destination);

        var threat = FootOf(target);
        float distance = MathF.Abs(destination.X - (snap ? threat.X : foot.X));
        float away = foot.X >= threat.X ? 1 : -1;
        ReadOnlySpan<Vector2> ways =
        [
            new(away, 0), new(away * Diag, -Diag), new(away * Diag, Diag), new(0, -1),
            new(0, 1), new(-away * Diag, -Diag), new(-away * Diag, Diag), new(-away, 0),
        ];
        var best = foot;
        float needed = Vector2.Distance(foot, threat) + 0.25f;
        foreach (var way in ways)
        {
            var wanted = foot + way * new Vector2(distance, distance * VerticalSpanScale);
            wanted.X = Math.Clamp(wanted.X, left, right);
            var landing = ClampLanding(ground, foot, foot, wanted);
            bool isHere = MathF.Abs(landing.X - foot.X) < 1 && MathF.Abs(landing.Y - foot.Y) < 1;
            if (isHere || NearAnyPad(ground.ToWorld(landing))) continue;
            float fromThreat = Vector2.Distance(landing, threat);
            if (fromThreat <= needed) continue;
            best = landing;
            // The first ways look most natural, so a later one has to lead clearly farther.
            needed = fromThreat + SideStickiness;
        }
        return best;
    }

    static bool NearAnyPad(Vector2 point) => Pads(PadCornerRadius).Any(zone => zone.Contains(point));

    /// <summary>Keeps a flight within a part of the room between the walls on both sides.</summary>
    static float ClampToWallSpan(Transform ground, Vector2 foot, float x)
    {
        var from = ground.ToWorld(foot);
        var probe = new Vector2(WallProbe, 0);
        float scale = MathF.Abs(ground.WorldScale.X);
        if (scale < 1e-4f) return x;
        if (FirstWallHit(from, from - probe) is not { } left || FirstWallHit(from, from + probe) is not { } right) return x;
        float farthest = (right.X - left.X) * EscapeSpanFactor / scale;
        return Math.Clamp(x, foot.X - farthest, foot.X + farthest);
    }

    /// <summary>Exits mark both ends of most cells. Where they lie close together, nothing is known about the ends.</summary>
    static bool TryPadExtentLocalX(Transform ground, out float left, out float right)
    {
        (left, right) = (float.PositiveInfinity, float.NegativeInfinity);
        foreach (var pad in Pads(0))
        {
            left = MathF.Min(left, ground.ToLocal(pad.Min).X);
            right = MathF.Max(right, ground.ToLocal(pad.Max).X);
        }
        return right - left >= MinCredibleExtent;
    }
}
