using System.Numerics;
using Everglow.Engine.Resources;

namespace Everglow.Engine.Physics;

/// <summary>One closed outline of a polygon; the last point is joined to the first.</summary>
[ForArchives]
public sealed class PolygonPath
{
    public Vector2[] Points { get; set; } = [];
}

/// <summary>The area inside closed outlines; an outline inside another one cuts a hole.</summary>
[ForArchives]
public sealed class PolygonCollider : Collider
{
    /// <summary>An outline with thousands of corners looks the same with fewer.</summary>
    const int MostCorners = 2000;

    /// <summary>All outlines. Assign it again after changing one.</summary>
    public PolygonPath[] Paths
    {
        get;
        set
        {
            field = value;
            Reshape();
        }
    } = [new() { Points = [new(-0.5f, -0.5f), new(0.5f, -0.5f), new(0.5f, 0.5f), new(-0.5f, 0.5f)] }];

    /// <summary>The first outline; setting it removes all others.</summary>
    public Vector2[] Points
    {
        get => Paths.Length > 0 ? Paths[0].Points : [];
        set => Paths = [new() { Points = value }];
    }

    private protected override void Build(Shape shape, in Matrix3x2 world)
    {
        int points = 0, lines = 0, every = 1 + Paths.Sum(static path => path.Points.Length) / MostCorners;
        foreach (var path in Paths)
            if (path.Points.Length > 2) (points, lines) = (points + (path.Points.Length + every - 1) / every, lines + 1);
        shape.SetSize(points, lines);
        (points, lines) = (0, 0);
        foreach (var path in Paths)
        {
            if (path.Points.Length <= 2) continue;
            for (int i = 0; i < path.Points.Length; i += every) shape.Points[points++] = Vector2.Transform(Offset + path.Points[i], world);
            shape.Ends[lines++] = points;
        }
        shape.Measure();
    }
}
