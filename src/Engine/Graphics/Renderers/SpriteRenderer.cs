using System.Numerics;
using System.Runtime.CompilerServices;
using Everglow.Engine.Core;
using Everglow.Engine.Resources;

namespace Everglow.Engine.Graphics;

/// <summary>How a sprite fills its size: scaled, stretched between its borders, or repeated.</summary>
public enum DrawMode { Simple, Sliced, Tiled }

/// <summary>Draws a sprite in the world.</summary>
[ForArchives]
public sealed class SpriteRenderer : Renderer
{
    Vector2 size;

    public Sprite? Sprite { get; set; }
    public bool FlipX { get; set; }
    public bool FlipY { get; set; }
    public DrawMode Mode { get; set; }

    /// <summary>In world units, for the sliced and tiled modes; by default the sprite's own size.</summary>
    public Vector2 Size
    {
        get => size == default && Sprite != null ? Sprite.Size : size;
        set => size = value;
    }

    /// <summary>Deforms a simple sprite: pairs of points, left and right, from the top down. Null draws its normal shape.</summary>
    [CodeOnly] public Vector2[]? Edges { get; set; }

    /// <summary>Its rectangle relative to the object.</summary>
    public Rect LocalBounds
    {
        [MethodImpl(MethodImplOptions.AggressiveInlining)]
        get
        {
            if (Sprite == null) return default;
            var area = Sprite.Local;
            if (Mode != DrawMode.Simple) area = new(-Size.X * Sprite.Pivot.X, -Size.Y * Sprite.Pivot.Y, Size.X, Size.Y);
            if (FlipX) area.X = -area.X - area.Width;
            if (FlipY) area.Y = -area.Y - area.Height;
            return area;
        }
    }

    private protected override void Switched()
    {
        base.Switched();
        if (IsOn) Sprite?.Texture.Prepare();
    }

    public override Rect Bounds => Cover(Transform.World, LocalBounds);

    public override void Draw(Painter painter)
    {
        if (Sprite == null || Packed == 0) return;
        painter.Use(Material, Overrides);
        var texture = Overrides == null ? Sprite.Texture : PictureOr(Sprite.Texture);
        var area = LocalBounds;
        if (FlipX) (area.X, area.Width) = (area.X + area.Width, -area.Width);
        if (FlipY) (area.Y, area.Height) = (area.Y + area.Height, -area.Height);
        ref readonly var place = ref Transform.World;
        if (Mode == DrawMode.Simple && Edges != null) SpriteShapes.Between(painter, place, Edges, Sprite, texture, Packed);
        else if (Mode == DrawMode.Simple) painter.Quad(place, area, texture, Sprite.Uv, Packed);
        else if (Mode == DrawMode.Sliced) SpriteShapes.Sliced(painter, place, area, Sprite, texture, Packed, 1 / Sprite.PixelsPerUnit);
        else SpriteShapes.Tiled(painter, place, area, Sprite, texture, Packed, 1 / Sprite.PixelsPerUnit);
    }
}
