using System.Numerics;
using Everglow.Engine.Core;

namespace Everglow.Engine.Graphics;

/// <summary>Takes what is drawn, in order, and sends it in as few batches as it can.</summary>
public sealed class Painter
{
    /// <summary>Takes the space that is drawn in to the pixels of the picture.</summary>
    public Matrix3x2 View { get; internal set; } = Matrix3x2.Identity;

    /// <summary>A rectangle with a part of a texture (0 to 1, y up).</summary>
    public void Quad(in Matrix3x2 place, Rect at, Texture texture, Rect uv, Color color) { }
    public void Mesh(in Matrix3x2 place, ReadOnlySpan<Vertex> vertices, ReadOnlySpan<ushort> triangles, Texture texture) { }
    public void Use(Material? material) { }
    public void PushClip(in Matrix3x2 place, Rect area, Vector2 softness) { }
    public void PopClip() { }
}
