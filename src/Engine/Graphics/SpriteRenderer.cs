using System.Numerics;

namespace Everglow.Engine.Graphics;

public enum DrawMode { Simple, Sliced, Tiled }

/// <summary>Draws a sprite in the world.</summary>
public sealed class SpriteRenderer : Renderer
{
    public Sprite? Sprite { get; set; }
    public bool FlipX { get; set; }
    public DrawMode Mode { get; set; }
    public Vector2 Size { get; set; }
}
