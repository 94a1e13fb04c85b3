/*
 * Triangulates by cutting ears: Triangulate walks round the remaining corners, and where IsEar
 * agrees it records the triangle and removes the corner, until two are left. It works on indices
 * into m_points, which itself stays unchanged.
 */
using System.Numerics;

namespace Everglow.World;

/// <summary>Cuts a polygon into triangles. Where its edges cross, some of it may be missing.</summary>
public sealed class Triangulator(IEnumerable<Vector2> points)
{
    readonly List<Vector2> m_points = [.. points];

    /// <returns>Three indices of points for each triangle, clockwise.</returns>
    public int[] Triangulate()
    {
        if (m_points.Count < 3) return [];
        var left = Enumerable.Range(0, m_points.Count).ToList();
        // IsEar needs counter-clockwise corners, for which Area is positive: (0,0), (1,0), (0,1)
        // gives 0.5. Other orders are turned round.
        if (Area() <= 0) left.Reverse();
        var triangles = new List<int>();
        int corner = left.Count - 1;
        // After two rounds without a triangle there is none.
        for (int tries = 2 * left.Count; left.Count > 2; tries--)
        {
            if (tries <= 0) return [.. triangles];
            // Removing the last corner leaves the index one past the end, so it wraps to 0.
            int before = corner < left.Count ? corner : 0;
            corner = (before + 1) % left.Count;
            int after = (corner + 1) % left.Count;
            if (!IsEar(left, before, corner, after)) continue;
            triangles.AddRange([left[before], left[corner], left[after]]);
            left.RemoveAt(corner);
            // The loop takes one off straight after this, so the extra 1 leaves two full rounds
            // for the smaller polygon.
            tries = 2 * left.Count + 1;
        }
        // Reversing the flat list also flips each triangle to clockwise: 0,1,2,2,3,0 becomes
        // 0,3,2,2,1,0.
        triangles.Reverse();
        return [.. triangles];
    }

    float Area()
    {
        float twice = 0;
        for (int i = 0, last = m_points.Count - 1; i < m_points.Count; last = i++) twice += Cross(m_points[last], m_points[i]);
        return twice / 2;
    }

    bool IsEar(List<int> left, int before, int corner, int after)
    {
        Vector2 a = m_points[left[before]], b = m_points[left[corner]], c = m_points[left[after]];
        // Refuses corners that bend inwards or lie on a straight line.
        if (Cross(b - a, c - a) < float.Epsilon) return false;
        // Points on an edge count as inside, so they prevent the cut too.
        bool IsInside(Vector2 p) => Cross(c - b, p - b) >= 0 && Cross(b - a, p - a) >= 0 && Cross(a - c, p - c) >= 0;
        for (int i = 0; i < left.Count; i++)
            if (i != before && i != corner && i != after && IsInside(m_points[left[i]])) return false;
        return true;
    }

    static float Cross(Vector2 a, Vector2 b) => a.X * b.Y - a.Y * b.X;
}
