using System.Numerics;
using Everglow.Engine.Core;

namespace Everglow.Engine.Graphics;

/// <summary>A part of a texture, with its pivot and the borders that stretching keeps (left, top, right, bottom).</summary>
public sealed class Sprite(Texture texture, RectInt area, Vector2 pivot, float pixelsPerUnit = 100, Vector4 border = default)
{
    public string Name { get; internal set; } = "";
    public Texture Texture { get; } = texture;
    /// <summary>In pixels from the texture's lower left corner.</summary>
    public RectInt Area { get; } = area;
    public Vector2 Pivot { get; } = pivot;
    public float PixelsPerUnit { get; } = pixelsPerUnit;
    public Vector4 Border { get; } = border;
    /// <summary>Its size in world units.</summary>
    public Vector2 Size => new Vector2(Area.Width, Area.Height) / PixelsPerUnit;

    /// <summary>The part of the texture, from 0 to 1.</summary>
    public Rect Uv { get; } = new((float)area.X / texture.Width, (float)area.Y / texture.Height, (float)area.Width / texture.Width, (float)area.Height / texture.Height);
}
