using System.Numerics;
using System.Runtime.InteropServices;
using Everglow.Engine.Core;
using Everglow.Engine.Resources;

namespace Everglow.Engine.Graphics;

/// <summary>Draws a line through points.</summary>
[ForArchives]
public sealed class LineRenderer : Renderer
{
    public List<Vector2> Points = [];
    /// <summary>Colours from the first point to the last, evenly spaced; an empty list is white.</summary>
    public List<Color> Colors = [];
    public float Width { get; set; } = 0.1f;
    /// <summary>Multiplies the width along the line.</summary>
    public Curve? Widths { get; set; }
    /// <summary>Whether the last point is joined to the first.</summary>
    public bool IsClosed { get; set; }
    /// <summary>Whether the points are world coordinates and not relative to the object.</summary>
    public bool InWorld { get; set; }
    public Texture? Texture { get; set; }
    /// <summary>The length in units after which the texture repeats; 0 stretches it over the whole line.</summary>
    /// <remarks>The texture must be a repeating one.</remarks>
    public float Tile { get; set; }

    public override Rect Bounds
    {
        get
        {
            var local = Ribbon.Cover(CollectionsMarshal.AsSpan(Points), Width);
            return InWorld ? local : Cover(Transform.World, local);
        }
    }

    public override void Draw(Painter painter)
    {
        painter.Use(Material, Overrides);
        Ribbon.Draw(painter, InWorld ? Matrix3x2.Identity : Transform.World, CollectionsMarshal.AsSpan(Points), IsClosed,
            new(Width, Widths, Colors, Color, PictureOr(Texture), Tile));
    }
}
