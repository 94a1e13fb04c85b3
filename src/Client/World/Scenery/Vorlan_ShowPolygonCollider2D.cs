/*
 * Draws a polygon collider as a filled mesh with an outline while DevMode is on, and hides both
 * when it is off. OnEnabled listens for changes of the mode and also calls toggle once itself,
 * since the mode may already be on. The collider is read only when toggle runs, so later changes
 * to its shape show at the next switch.
 */
using System.Numerics;
using Everglow.Engine.Graphics;
using Everglow.Engine.Physics;

namespace Everglow.World;

/// <summary>Shows developers the area of the polygon collider beside it.</summary>
[ForArchives]
public sealed class Vorlan_ShowPolygonCollider2D : Component
{
    public enum Interior { None, Filled }
    public enum Outline { None, Open, Closed }

    const float LineWidth = 0.05f;
    const string InFront = "UI";
    static readonly Color Blue = new(0.24f, 0.44f, 0.88f, 0.4f);

    public Interior interior = Interior.Filled;
    public Outline outline = Outline.Closed;
    /// <summary>Whether a texture repeats every unit instead of covering the whole area once.</summary>
    public bool isWorldSpaceUV;

    MeshRenderer? meshRenderer;
    LineRenderer? lineRenderer;

    protected override void OnEnabled()
    {
        Hear(DevMode.Changed, toggle);
        toggle();
    }

    void toggle()
    {
        if (DevMode.IsOn && Object.Get<PolygonCollider>() is { } shape)
            Show([.. shape.Points.Select(point => point + shape.Offset)], isWorldSpaceUV ? Vector2.One : shape.Bounds.Size);
        else
        {
            // Both fields are null until Show has run once, and then there is nothing to hide.
            meshRenderer?.Enabled = false;
            lineRenderer?.Enabled = false;
        }
    }

    /// <summary>
    /// Reuses renderers already on the object and adds them only when missing, so repeated
    /// switching does not pile them up.
    /// </summary>
    void Show(Vector2[] points, Vector2 tile)
    {
        meshRenderer ??= Object.Get<MeshRenderer>() ?? Object.Add<MeshRenderer>();
        lineRenderer ??= Object.Get<LineRenderer>() ?? Object.Add<LineRenderer>();
        (meshRenderer.SortingLayer, meshRenderer.Color, meshRenderer.Enabled) = (InFront, Blue, interior == Interior.Filled);
        // Texture coordinates are the position divided by tile: with a tile 4 wide, points 4 apart
        // differ by 1. Indices are narrowed to ushort, so they must not exceed 65535.
        meshRenderer.SetMesh([.. points.Select(point => new Vertex(point.X, point.Y, point.X / tile.X, point.Y / tile.Y, uint.MaxValue))],
            [.. new Triangulator(points).Triangulate().Select(static corner => (ushort)corner)]);
        (lineRenderer.SortingLayer, lineRenderer.Width, lineRenderer.Enabled) = (InFront, LineWidth, outline != Outline.None);
        (lineRenderer.Points, lineRenderer.IsClosed) = ([.. points], outline == Outline.Closed);
    }
}
