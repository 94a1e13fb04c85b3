/*
 * Draws a graphic from vertices that a subclass supplies in code. Draw calls Build to refill the
 * MeshBuilder when Rebuild was called or the rectangle's area changed, then Paint copies the
 * vertices with the current color multiplied in, and the painter gets that copy with the
 * triangles. Shape and color are cached apart, so a fade repaints the vertices without running
 * Build again.
 */
using System.Numerics;
using System.Runtime.InteropServices;
using Everglow.Engine.Core;
using Everglow.Engine.Graphics;

namespace Everglow.Engine.Ui;

/// <summary>Collects the vertices and triangles of a graphic.</summary>
public sealed class MeshBuilder
{
    internal readonly List<Vertex> Vertices = [];
    internal readonly List<ushort> Triangles = [];

    public int Count => Vertices.Count;

    /// <summary>Adds a vertex and returns its index.</summary>
    public int Add(Vector2 at, Color color, Vector2 uv = default)
    {
        // Triangles stores indices as ushort, up to 65,535, so this limit keeps the casts in
        // Triangle from wrapping for indices that Add returned.
        if (Vertices.Count >= 64000) throw new InvalidOperationException("a mesh has at most 64,000 corners");
        Vertices.Add(new(at.X, at.Y, uv.X, uv.Y, color.Packed));
        return Vertices.Count - 1;
    }

    public void Triangle(int a, int b, int c)
    {
        Triangles.Add((ushort)a);
        Triangles.Add((ushort)b);
        Triangles.Add((ushort)c);
    }

    public void Quad(Vector2 a, Vector2 b, Vector2 c, Vector2 d, Color color)
    {
        int first = Add(a, color, new(0, 0));
        Add(b, color, new(0, 1));
        Add(c, color, new(1, 1));
        Add(d, color, new(1, 0));
        Triangle(first, first + 1, first + 2);
        Triangle(first, first + 2, first + 3);
    }

    internal void Clear()
    {
        Vertices.Clear();
        Triangles.Clear();
    }
}

/// <summary>A graphic whose vertices are computed in code; they are kept until <see cref="Rebuild"/> is called.</summary>
public abstract class MeshGraphic : Graphic
{
    readonly List<Vertex> tinted = [];
    Color drawnWith = Color.Clear;
    Rect builtFor;
    bool isStale = true;

    public virtual Texture? Texture => null;
    internal MeshBuilder Mesh { get; } = new();

    protected abstract void Build(MeshBuilder mesh);

    public void Rebuild() => isStale = true;

    protected internal override void Draw(Painter painter, Color tint)
    {
        var color = Color * Tint * tint;
        if (isStale || builtFor != Rect.Area)
        {
            (isStale, builtFor) = (false, Rect.Area);
            Mesh.Clear();
            Build(Mesh);
            // Forces Paint below, since a color that gets that far has alpha above 0 and so
            // differs from Clear; otherwise the tinted copy would keep the old vertices.
            drawnWith = Color.Clear;
        }
        if (Mesh.Triangles.Count == 0 || color.A <= 0) return;
        if (color != drawnWith) Paint(color);
        painter.Mesh(Rect.World, CollectionsMarshal.AsSpan(tinted), CollectionsMarshal.AsSpan(Mesh.Triangles), Texture ?? Texture.White);
    }

    void Paint(Color color)
    {
        drawnWith = color;
        tinted.Clear();
        foreach (var corner in Mesh.Vertices) tinted.Add(corner with { Color = Times(corner.Color, color) });
    }

    static uint Times(uint packed, Color color)
    {
        // Adding 0.5 before the cast rounds to the nearest value: a red byte of 200 with red 0.5
        // and alpha 0.5 gives 200 * 0.25 + 0.5 = 50.5, so 50.
        uint Part(int shift, float by) => (uint)((packed >> shift & 255) * by + 0.5f) << shift;
        return Part(0, color.R * color.A) | Part(8, color.G * color.A) | Part(16, color.B * color.A) | Part(24, color.A);
    }
}
