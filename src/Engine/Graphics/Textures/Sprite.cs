using System.Numerics;
using Everglow.Engine.Core;

namespace Everglow.Engine.Graphics;

/// <summary>A part of a texture, with its pivot and the borders that do not stretch (left, top, right, bottom).</summary>
public sealed class Sprite(Texture texture, RectInt area, Vector2 pivot, float pixelsPerUnit = 100, Vector4 border = default)
{
    public string Name { get; internal set; } = "";
    public Texture Texture { get; } = texture;
    /// <summary>In pixels from the texture's lower left corner.</summary>
    public RectInt Area { get; } = area;
    /// <summary>The point at the object's position: from the lower left corner (0 0) to the upper right one (1 1).</summary>
    public Vector2 Pivot { get; } = pivot;
    public float PixelsPerUnit { get; } = pixelsPerUnit;
    public Vector4 Border { get; } = border;
    /// <summary>Its size in world units.</summary>
    public Vector2 Size { get; } = new Vector2(area.Width, area.Height) / pixelsPerUnit;
    /// <summary>Its rectangle relative to the pivot, in world units.</summary>
    public Rect Local { get; } = new(-area.Width * pivot.X / pixelsPerUnit, -area.Height * pivot.Y / pixelsPerUnit,
        area.Width / pixelsPerUnit, area.Height / pixelsPerUnit);
    /// <summary>Its part of the texture, from 0 to 1.</summary>
    public Rect Uv { get; } = new((float)area.X / texture.Width, (float)area.Y / texture.Height, (float)area.Width / texture.Width,
        (float)area.Height / texture.Height);
}
