using System.Numerics;
using Everglow.Engine.Core;
using Everglow.Engine.Graphics;
using Everglow.Engine.Resources;

namespace Everglow.Engine.Ui;

public enum ImageMode { Simple, Sliced, Tiled, Filled }

/// <summary>Where a partly filled image starts; radial ones rotate from that side.</summary>
public enum FillFrom { Left, Right, Bottom, Top, RadialTop, RadialRight, RadialBottom, RadialLeft }

/// <summary>Draws a sprite in its rectangle, or a plain colour without one.</summary>
[ForArchives]
public sealed class Image : Graphic
{
    Sprite? sprite;
    ImageMode mode;

    public Sprite? Sprite
    {
        get => sprite;
        set
        {
            if (sprite == value) return;
            sprite = value;
            if (IsOn) Layout.Mark(Rect);
        }
    }

    public ImageMode Mode
    {
        get => mode;
        set
        {
            if (mode == value) return;
            mode = value;
            if (IsOn) Layout.Mark(Rect);
        }
    }

    public bool KeepAspect { get; set => Show(ref field, value); }
    public float FillAmount { get; set => Show(ref field, value); } = 1;
    public FillFrom FillFrom { get; set => Show(ref field, value); }
    public bool Clockwise { get; set => Show(ref field, value); } = true;
    /// <summary>Divides the size of the borders and of the tiles.</summary>
    public float BorderScale { get; set => Show(ref field, value); } = 1;
    /// <summary>Whether the middle of a sliced image is drawn.</summary>
    public bool FillCenter { get; set => Show(ref field, value); } = true;

    private protected override void Switched()
    {
        base.Switched();
        if (IsOn) sprite?.Texture.Prepare();
    }

    float UnitsPerPixel => 100 / (sprite?.PixelsPerUnit ?? 100);
    Vector4 Border => sprite == null ? default : sprite.Border * (UnitsPerPixel / BorderScale);

    public override float PreferredWidth =>
        sprite == null ? -1 : mode is ImageMode.Sliced or ImageMode.Tiled ? Border.X + Border.Z : sprite.Area.Width * UnitsPerPixel;
    public override float PreferredHeight =>
        sprite == null ? -1 : mode is ImageMode.Sliced or ImageMode.Tiled ? Border.Y + Border.W : sprite.Area.Height * UnitsPerPixel;

    internal override bool IsStill => true;

    protected internal override void Draw(Painter painter, Color tint)
    {
        var color = Color * Tint * tint;
        if (color.A <= 0) return;
        var rect = Rect;
        var area = KeepAspect && sprite != null && mode is ImageMode.Simple or ImageMode.Filled ? Fit(rect.Area) : rect.Area;
        if (area.Width <= 0 || area.Height <= 0) return;
        if (Object.Get<Shadow>() is { IsOn: true } shadow)
            Put(painter, rect.World, area, shadow.Distance, shadow.Color.WithAlpha(shadow.Color.A * color.A));
        if (Object.Get<Outline>() is { IsOn: true } outline)
        {
            var edge = outline.Color.WithAlpha(outline.Color.A * color.A);
            float width = outline.Distance;
            for (int x = -1; x <= 1; x += 2)
                for (int y = -1; y <= 1; y += 2) Put(painter, rect.World, area, new(x * width, y * width), edge);
        }
        Put(painter, rect.World, area, default, color);
    }

    Rect Fit(Rect area)
    {
        var size = new Vector2(sprite!.Area.Width, sprite.Area.Height);
        size *= MathF.Min(area.Width / size.X, area.Height / size.Y);
        var at = area.Min + (area.Size - size) * Rect.Pivot;
        return new(at.X, at.Y, size.X, size.Y);
    }

    void Put(Painter painter, in Matrix3x2 world, Rect area, Vector2 offset, Color color)
    {
        area = area with { X = area.X + offset.X, Y = area.Y + offset.Y };
        var texture = sprite?.Texture ?? Texture.White;
        var uv = sprite?.Uv ?? new Rect(0, 0, 1, 1);
        switch (mode)
        {
            case ImageMode.Sliced when sprite != null && sprite.Border != default:
                ImageShapes.Sliced(painter, world, area, texture, uv, sprite, Border, FillCenter, false, UnitsPerPixel, color); break;
            case ImageMode.Tiled when sprite != null:
                ImageShapes.Sliced(painter, world, area, texture, uv, sprite, Border, FillCenter, true, UnitsPerPixel / BorderScale, color);
                break;
            case ImageMode.Filled when FillAmount < 1:
                ImageShapes.Filled(painter, world, area, texture, uv, FillFrom, Clockwise, FillAmount, color); break;
            default: painter.Quad(world, area, texture, uv, color); break;
        }
    }
}
