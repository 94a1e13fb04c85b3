using Everglow.Engine.Core;
using Everglow.Engine.Graphics;
using Everglow.Engine.Resources;

namespace Everglow.Engine.Ui;

/// <summary>Draws any texture in its rectangle.</summary>
[ForArchives]
public sealed class RawImage : Graphic
{
    public Texture? Texture { get; set => Show(ref field, value); }
    /// <summary>The part of the texture that is shown; beyond 0 to 1 a repeating texture repeats.</summary>
    public Rect Uv { get; set => Show(ref field, value); } = new(0, 0, 1, 1);

    internal override bool IsStill => true;

    protected internal override void Draw(Painter painter, Color tint)
    {
        var color = Color * Tint * tint;
        if (color.A > 0 && Texture is not { IsDead: true }) painter.Quad(Rect.World, Rect.Area, Texture ?? Texture.White, Uv, color);
    }
}
