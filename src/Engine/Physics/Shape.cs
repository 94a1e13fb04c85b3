/*
 * Holds outlines in world coordinates and does the geometry for queries and for moving bodies.
 * SetSize makes room for the points, and Measure must follow each change of Points or Radius,
 * because Contains, Overlaps and Cast first reject by Bounds. Areas are tested by counting crossed
 * edges, thick lines by their distance from a point. Cast treats a moving circle as a point that
 * meets outlines thickened by the circle's radius, while Stop moves one whole shape against
 * another, corner against edge.
 */
using System.Numerics;
using Everglow.Engine.Core;

namespace Everglow.Engine.Physics;

/// <summary>The shape of a collider in world coordinates: closed outlines around an area, or one thick line.</summary>
sealed class Shape
{
    public Vector2[] Points = [];
    /// <summary>For each closed outline, the index after its last point.</summary>
    public int[] Ends = [];
    /// <summary>Above 0 only for a thick line.</summary>
    public float Radius;
    public Rect Bounds;

    public void SetSize(int points, int lines)
    {
        // The sizes must fit exactly, since Measure and Stop go over the whole array. Old values
        // stay if the size is the same, so the caller must fill every slot.
        if (Points.Length != points) Points = new Vector2[points];
        if (Ends.Length != lines) Ends = new int[lines];
    }

    public void SetBox(in Matrix3x2 place, Vector2 center, Vector2 size)
    {
        SetSize(4, 1);
        var half = size / 2;
        // The corners go counter-clockwise with Y up: a size of (2, 4) around zero gives (-1, -2),
        // (1, -2), (1, 2) and (-1, 2) before the transform.
        Points[0] = Vector2.Transform(center - half, place);
        Points[1] = Vector2.Transform(center + half with { Y = -half.Y }, place);
        Points[2] = Vector2.Transform(center + half, place);
        Points[3] = Vector2.Transform(center + half with { X = -half.X }, place);
        (Ends[0], Radius) = (4, 0);
        Measure();
    }

    public void Measure()
    {
        if (Points.Length == 0)
        {
            Bounds = default;
            return;
        }
        Vector2 min = Points[0], max = min;
        foreach (var point in Points) (min, max) = (Vector2.Min(min, point), Vector2.Max(max, point));
        // The bounds already include the thickness, so tests against them must not add this Radius
        // again.
        Bounds = Rect.FromCorners(min - new Vector2(Radius), max + new Vector2(Radius));
    }

    public bool Contains(Vector2 point)
    {
        if (!Reaches(Bounds, point, 0)) return false;
        if (Radius > 0) return Vector2.DistanceSquared(point, Nearest(point)) <= Radius * Radius;
        bool inside = false;
        // Ends of [4, 7] stand for the points 0 to 3 and 4 to 6. In the second outline, first is 4
        // and before starts at 6, so the edge that closes it is visited first. The other loops
        // over Ends work the same way.
        for (int line = 0, first = 0; line < Ends.Length; first = Ends[line++])
            for (int i = first, before = Ends[line] - 1; i < Ends[line]; before = i++)
            {
                Vector2 a = Points[i], b = Points[before];
                // Counts the edges to the right of the point: an odd number means inside, and a
                // hole adds one more and makes it even. Comparing with > on both ends counts a
                // shared corner once and skips level edges, so the division is never by zero.
                if (a.Y > point.Y != b.Y > point.Y && point.X < (b.X - a.X) * (point.Y - a.Y) / (b.Y - a.Y) + a.X) inside = !inside;
            }
        return inside;
    }

    static bool Reaches(in Rect bounds, Vector2 point, float far) =>
        point.X >= bounds.X - far && point.Y >= bounds.Y - far && point.X <= bounds.X + bounds.Width + far
            && point.Y <= bounds.Y + bounds.Height + far;

    /// <summary>The nearest point of the area; the point itself if it is inside.</summary>
    public Vector2 Closest(Vector2 point)
    {
        if (Points.Length == 0 || Contains(point)) return point;
        var nearest = Nearest(point);
        // The point is outside here, so it is farther than Radius from the line and there is a
        // direction to normalize.
        return Radius > 0 ? nearest + Vector2.Normalize(point - nearest) * Radius : nearest;
    }

    /// <summary>The nearest point of the outlines.</summary>
    Vector2 Nearest(Vector2 point)
    {
        var nearest = Points[0];
        float best = float.MaxValue;
        for (int line = 0, first = 0; line < Ends.Length; first = Ends[line++])
            for (int i = first, before = Ends[line] - 1; i < Ends[line]; before = i++)
            {
                var at = OnLine(Points[before], Points[i], point);
                float far = Vector2.DistanceSquared(at, point);
                if (far < best) (best, nearest) = (far, at);
            }
        return nearest;
    }

    static Vector2 OnLine(Vector2 a, Vector2 b, Vector2 point)
    {
        var way = b - a;
        float length = way.LengthSquared();
        // The clamp keeps the result between the ends: for a line from (0, 0) to (4, 0), the point
        // (6, 3) gives 24 / 16 = 1.5, cut to 1, hence (4, 0).
        return length == 0 ? a : a + way * Math.Clamp(Vector2.Dot(point - a, way) / length, 0, 1);
    }

    public bool Overlaps(Shape other)
    {
        // Cheap rejection first, because the loops below compare each edge with each edge of the
        // other shape.
        if (!Bounds.Overlaps(other.Bounds)) return false;
        float reach = Radius + other.Radius;
        for (int line = 0, first = 0; line < Ends.Length; first = Ends[line++])
            for (int i = first, before = Ends[line] - 1; i < Ends[line]; before = i++)
                for (int otherLine = 0, otherFirst = 0; otherLine < other.Ends.Length; otherFirst = other.Ends[otherLine++])
                    for (int j = otherFirst, otherBefore = other.Ends[otherLine] - 1; j < other.Ends[otherLine]; otherBefore = j++)
                        if (Meet(Points[before], Points[i], other.Points[otherBefore], other.Points[j], reach)) return true;
        // No outlines intersect, so each one is completely inside or outside of the other shape.
        return other.HoldsAny(this) || HoldsAny(other);
    }

    bool HoldsAny(Shape other)
    {
        // What lies within a thick line is nearer to it than the reach, so Meet has found it
        // already.
        if (Radius > 0) return false;
        for (int line = 0, first = 0; line < other.Ends.Length; first = other.Ends[line++])
            if (Contains(other.Points[first])) return true;
        return false;
    }

    static bool Meet(Vector2 a, Vector2 b, Vector2 c, Vector2 d, float reach)
    {
        // Two lines cross if each has the ends of the other on opposite sides. From (0, 0) to (2,
        // 0) and from (1, -1) to (1, 1) give -2 and 2, then 2 and -2, so both products are
        // negative.
        float abc = Cross(b - a, c - a), abd = Cross(b - a, d - a), cda = Cross(d - c, a - c), cdb = Cross(d - c, b - c);
        // On one common line all products are 0 even if there is a gap, so the crossing test would
        // report a false hit.
        bool areOneLine = abc == 0 && abd == 0 && cda == 0 && cdb == 0;
        if (!areOneLine && abc * abd <= 0 && cda * cdb <= 0) return true;
        if (reach <= 0) return false;
        float most = reach * reach;
        // Lines that don't cross are nearest to each other at one of their four ends.
        return Vector2.DistanceSquared(a, OnLine(c, d, a)) < most || Vector2.DistanceSquared(b, OnLine(c, d, b)) < most
            || Vector2.DistanceSquared(c, OnLine(a, b, c)) < most || Vector2.DistanceSquared(d, OnLine(a, b, d)) < most;
    }

    static float Cross(Vector2 a, Vector2 b) => a.X * b.Y - a.Y * b.X;

    /// <summary>Moves a circle (or with radius 0 a point) along a line. If it starts inside, it hits at once, with share 0.</summary>
    public bool Cast(Vector2 from, Vector2 to, float radius, out float share, out Vector2 point, out Vector2 normal)
    {
        (share, point, normal) = (0, from, Vector2.Zero);
        // After false the outputs mean nothing; share may even be float.MaxValue.
        if (Points.Length == 0) return false;
        var way = to - from;
        var box = Rect.FromCorners(Vector2.Min(from, to), Vector2.Max(from, to));
        if (!(box.X <= Bounds.X + Bounds.Width + radius && Bounds.X - radius <= box.X + box.Width
            && box.Y <= Bounds.Y + Bounds.Height + radius && Bounds.Y - radius <= box.Y + box.Height)) return false;
        // Adding both radii reduces the circle to its center.
        float reach = radius + Radius;
        if (Contains(from) || (reach > 0 && Vector2.DistanceSquared(from, Nearest(from)) < reach * reach))
        {
            // There is no surface to take a normal from, so it points back along the way; without
            // a way it stays zero.
            if (way != Vector2.Zero) normal = -Vector2.Normalize(way);
            return true;
        }
        share = float.MaxValue;
        for (int line = 0, first = 0; line < Ends.Length; first = Ends[line++])
            for (int i = first, before = Ends[line] - 1; i < Ends[line]; before = i++)
                share = Math.Min(share,
                    reach > 0 ? Until(from, way, Points[before], Points[i], reach) : Until(from, way, Points[before], Points[i]));
        // Also covers float.MaxValue, which Until returns for no hit.
        if (share > 1) return false;
        var center = from + way * share;
        var near = Nearest(center);
        // Without a reach the center lies on the outline itself, so the difference would have no
        // direction and the edge must supply the normal.
        normal = reach > 0 ? Vector2.Normalize(center - near) : Facing(near, -way);
        point = center - normal * radius;
        return true;
    }

    /// <summary>The normal at a point of the outline, on the side of the second point.</summary>
    Vector2 Facing(Vector2 on, Vector2 towards)
    {
        var best = Vector2.Zero;
        float least = float.MaxValue;
        for (int line = 0, first = 0; line < Ends.Length; first = Ends[line++])
            for (int i = first, before = Ends[line] - 1; i < Ends[line]; before = i++)
            {
                float far = Vector2.DistanceSquared(on, OnLine(Points[before], Points[i], on));
                var along = Points[i] - Points[before];
                // Edges without length have no normal; of edges equally near, the first one
                // counts.
                if (far >= least || along == Vector2.Zero) continue;
                (least, best) = (far, Vector2.Normalize(new(along.Y, -along.X)));
            }
        return Vector2.Dot(best, towards) < 0 ? -best : best;
    }

    static float Until(Vector2 from, Vector2 way, Vector2 a, Vector2 b)
    {
        var line = b - a;
        float across = Cross(way, line);
        if (across == 0) return float.MaxValue;
        // Solves from + way * share = a + line * along. From (0, 0) by (4, 0) against the line
        // from (2, -1) to (2, 1), both are 4 / 8 = 0.5, a hit at (2, 0).
        float share = Cross(a - from, line) / across, along = Cross(a - from, way) / across;
        return share >= 0 && along is >= 0 and <= 1 ? share : float.MaxValue;
    }

    static float Until(Vector2 from, Vector2 way, Vector2 a, Vector2 b, float reach)
    {
        // A thick line is two round ends and two flat sides; the earliest hit on any of them
        // counts.
        float best = Math.Min(UntilRound(from - a, way, reach), a == b ? float.MaxValue : UntilRound(from - b, way, reach));
        if (a == b) return best;
        float length = Vector2.Distance(a, b);
        var along = (b - a) / length;
        var side = new Vector2(-along.Y, along.X);
        float far = Vector2.Dot(from - a, side), speed = Vector2.Dot(way, side);
        if (far * speed >= 0) return best;
        // Time until the distance to the line shrinks to the reach: at distance 5, speed -10 and
        // reach 1 it is (1 - 5) / -10 = 0.4. It counts only if the point is then beside the line,
        // not past an end.
        float share = (MathF.CopySign(reach, far) - far) / speed;
        float at = Vector2.Dot(from + way * share - a, along);
        return share >= 0 && at >= 0 && at <= length ? Math.Min(best, share) : best;
    }

    static float UntilRound(Vector2 from, Vector2 way, float reach)
    {
        float a = way.LengthSquared(), b = Vector2.Dot(from, way), c = from.LengthSquared() - reach * reach;
        // Half the usual discriminant form for the distance to a circle around zero. From (-5, 0)
        // by (10, 0) with reach 1, a is 100, b is -50 and c is 24, so inner is 100 and the share
        // is (50 - 10) / 100 = 0.4.
        float inner = b * b - a * c;
        if (a == 0 || b >= 0 || inner < 0) return float.MaxValue;
        float share = (-b - MathF.Sqrt(inner)) / a;
        return share >= 0 ? share : float.MaxValue;
    }

    /// <summary>How far another shape can move before it hits this one, as a share of its way; the normal is that of the hit.</summary>
    public float Stop(Shape other, Vector2 moved, Vector2 way, float skin, ref Vector2 normal)
    {
        // The skin widens the reach, so the shapes stop with that gap between them. If nothing is
        // hit, the share stays 1 and the normal is unchanged.
        float share = 1, reach = Radius + other.Radius + skin;
        for (int line = 0, first = 0; line < Ends.Length; first = Ends[line++])
            for (int i = first, before = Ends[line] - 1; i < Ends[line]; before = i++)
                foreach (var corner in other.Points) Stop(corner + moved, way, Points[before], Points[i], reach, 1, ref share, ref normal);
        // The same with the roles swapped: this shape's corners move backwards against the other's
        // edges, which finds corners that the first pass misses. The sign of -1 turns the normal
        // round to point towards the other shape.
        for (int line = 0, first = 0; line < other.Ends.Length; first = other.Ends[line++])
            for (int i = first, before = other.Ends[line] - 1; i < other.Ends[line]; before = i++)
                foreach (var corner in Points)
                    Stop(corner - moved, -way, other.Points[before], other.Points[i], reach, -1, ref share, ref normal);
        return share;
    }

    // A point that moves towards a thick line; if it is too near already, it may only move along it or away.
    static void Stop(Vector2 from, Vector2 way, Vector2 a, Vector2 b, float reach, float sign, ref float best, ref Vector2 normal)
    {
        // Slower approaches than this count as moving along the surface, so that rounding does not
        // block a slide.
        float least = way.Length() * 1e-5f;
        var rel = from - a;
        float near = -Vector2.Dot(rel, way), over = rel.LengthSquared() - reach * reach;
        // Only the end at a is tested, because in a closed outline b is the a of another edge.
        if (near > least * rel.Length())
        {
            float inner = near * near - way.LengthSquared() * over;
            // Blocked at once if already too near, free if it passes by, else the first time it
            // reaches the round end.
            float share = over <= 0 ? 0 : inner < 0 ? 1 : (near - MathF.Sqrt(inner)) / way.LengthSquared();
            if (share < best) (best, normal) = (share, sign * Vector2.Normalize(rel + way * share));
        }
        if (a == b) return;
        float length = Vector2.Distance(a, b);
        var along = (b - a) / length;
        var side = new Vector2(-along.Y, along.X);
        if (Vector2.Dot(rel, side) < 0) side = -side;
        float speed = -Vector2.Dot(way, side);
        if (speed <= least) return;
        // At distance 3 with reach 1 and speed 4 it stops after 0.5; at distance 0.9 the negative
        // value becomes 0. Beyond the ends of the edge, the round ends decide.
        float until = Math.Max((Vector2.Dot(rel, side) - reach) / speed, 0), at = Vector2.Dot(rel + way * until, along);
        if (until < best && at >= 0 && at <= length) (best, normal) = (until, sign * side);
    }
}
