using System.Numerics;
using Everglow.Engine.Core;
using Everglow.Engine.Resources;

namespace Everglow.Engine.Graphics;

/// <summary>Draws triangles made in code.</summary>
[ForArchives]
public sealed class MeshRenderer : Renderer
{
    Vertex[] vertices = [], tinted = [];
    ushort[] triangles = [];
    uint tintedWith = uint.MaxValue;
    Rect local;

    /// <summary>Without one the material's texture or plain colours are drawn.</summary>
    public Texture? Texture { get; set; }
    public override Rect Bounds => Cover(Transform.World, local);

    /// <summary>Sets the vertices and, for each triangle, three indices of them.</summary>
    public void SetMesh(ReadOnlySpan<Vertex> vertices, ReadOnlySpan<ushort> triangles)
    {
        foreach (ushort corner in triangles)
            if (corner >= vertices.Length) throw new ArgumentException($"There is no vertex {corner}.", nameof(triangles));
        (this.vertices, this.triangles, tintedWith) = ([.. vertices], [.. triangles], uint.MaxValue);
        Vector2 min = new(float.MaxValue), max = new(float.MinValue);
        foreach (var vertex in vertices)
        {
            min = Vector2.Min(min, new(vertex.X, vertex.Y));
            max = Vector2.Max(max, new(vertex.X, vertex.Y));
        }
        local = vertices.Length == 0 ? default : Rect.FromCorners(min, max);
    }

    public override void Draw(Painter painter)
    {
        if (triangles.Length == 0) return;
        if (tintedWith != Packed) Tint();
        painter.Use(Material, Overrides);
        painter.Mesh(Transform.World, Packed == uint.MaxValue ? vertices : tinted, triangles, PictureOr(Texture));
    }

    void Tint()
    {
        tintedWith = Packed;
        if (tinted.Length != vertices.Length) tinted = new Vertex[vertices.Length];
        for (int i = 0; i < vertices.Length; i++) tinted[i] = vertices[i] with { Color = Tints.Multiply(vertices[i].Color, Packed) };
    }
}
