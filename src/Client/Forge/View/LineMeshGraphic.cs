using System.Numerics;
using Everglow.Engine.Ui;

namespace Everglow.Forge;

/// <summary>Draws lines with soft edges.</summary>
public abstract class LineMeshGraphic : MeshGraphic
{
    const float Feather = 1, DashOn = 7, DashOff = 5;
    const int MaxVerts = 64000;

    /// <summary>Adds a line, unless the mesh has no room for all of it.</summary>
    protected static void Stroke(MeshBuilder mesh, ReadOnlySpan<Vector2> points, Color color, float width)
    {
        if (points.Length < 2 || mesh.Count + 4 * points.Length > MaxVerts) return;
        float inner = (width - Feather) / 2, outer = (width + Feather) / 2;
        var clear = color.WithAlpha(0);
        var before = Across(points[1] - points[0], Vector2.UnitY);
        for (int i = 0; i < points.Length; i++)
        {
            var after = i + 1 < points.Length ? Across(points[i + 1] - points[i], before) : before;
            // At a bend the edges go on to where they meet, unless that is far away.
            var side = Unit(before + after, after);
            side /= MathF.Max(Vector2.Dot(after, side), 0.5f);
            int first = mesh.Add(points[i] - side * outer, clear);
            mesh.Add(points[i] - side * inner, color);
            mesh.Add(points[i] + side * inner, color);
            mesh.Add(points[i] + side * outer, clear);
            before = after;
            if (i == 0) continue;
            for (int strip = first; strip < first + 3; strip++)
            {
                mesh.Triangle(strip - 4, strip - 3, strip + 1);
                mesh.Triangle(strip - 4, strip + 1, strip);
            }
        }
    }

    protected static void StrokeDashed(MeshBuilder mesh, ReadOnlySpan<Vector2> points, Color color, float width)
    {
        Span<Vector2> dash = stackalloc Vector2[points.Length + 2];
        int count = 0;
        bool isOn = true;
        float left = DashOn;
        dash[count++] = points[0];
        for (int i = 1; i < points.Length; i++)
        {
            var (from, to) = (points[i - 1], points[i]);
            for (float rest = Vector2.Distance(from, to); rest > left; rest = Vector2.Distance(from, to))
            {
                from += (to - from) * (left / rest);
                dash[count++] = from;
                if (isOn) Stroke(mesh, dash[..count], color, width);
                if (isOn) count = 0;
                isOn = !isOn;
                left = isOn ? DashOn : DashOff;
            }
            left -= Vector2.Distance(from, to);
            if (isOn) dash[count++] = to;
        }
        Stroke(mesh, dash[..count], color, width);
    }

    /// <summary>The point at a share of the way along a curve with one bend.</summary>
    internal static Vector2 QuadraticCurve(Vector2 a, Vector2 b, Vector2 c, float t) =>
        Vector2.Lerp(Vector2.Lerp(a, b, t), Vector2.Lerp(b, c, t), t);

    /// <summary>The same for a curve with two bends.</summary>
    internal static Vector2 CubicCurve(Vector2 a, Vector2 b, Vector2 c, Vector2 d, float t) =>
        Vector2.Lerp(QuadraticCurve(a, b, c, t), QuadraticCurve(b, c, d, t), t);

    static Vector2 Across(Vector2 way, Vector2 otherwise) => Unit(new(-way.Y, way.X), otherwise);

    static Vector2 Unit(Vector2 way, Vector2 otherwise)
    {
        float length = way.Length();
        return length < 0.00001f ? otherwise : way / length;
    }
}
