using System.Numerics;
using Everglow.Engine.Core;
using Everglow.Engine.Resources;

namespace Everglow.Engine.Graphics;

/// <summary>Draws a strip along the path of its object.</summary>
[ForArchives]
public sealed class TrailRenderer : Renderer, IMoving
{
    /// <summary>Points of one trail, and of all together: those of a map need not end.</summary>
    const int Limit = 2000, MostOfAll = 50_000;
    static int all;

    Vector2[] points = new Vector2[32];
    float[] ages = new float[32];

    int Count
    {
        get;
        set
        {
            all += value - field;
            field = value;
        }
    }

    /// <summary>Colours from the head to the tail, evenly spaced; an empty list is white.</summary>
    public List<Color> Colors = [];
    /// <summary>Seconds until a point of the trail disappears.</summary>
    public float Lifetime { get; set; } = 1;
    public float Width { get; set; } = 0.5f;
    /// <summary>Multiplies the width from the head to the tail.</summary>
    public Curve? Widths { get; set; }
    /// <summary>Distance that the object must move until a new point is added.</summary>
    public float Step { get; set; } = 0.1f;
    /// <summary>Whether new points are added.</summary>
    public bool IsEmitting { get; set; } = true;
    public Texture? Texture { get; set; }

    public override Rect Bounds => Ribbon.Cover(points.AsSpan(0, Count), Width);

    public void Clear() => Count = 0;

    /// <summary>Another host begins.</summary>
    internal static void Reset() => all = 0;

    private protected override void Switched()
    {
        base.Switched();
        Movement.Set(this, IsOn);
        if (!IsOn) Clear();
    }

    // The first point is the head, which always stays on the object.
    void IMoving.Move(float delta)
    {
        for (int i = 0; i < Count; i++) ages[i] += delta;
        while (Count > 0 && ages[Count - 1] > Lifetime) Count--;
        if (!IsEmitting) return;
        var at = Transform.World.Translation;
        if (Count < 2 || Vector2.DistanceSquared(at, points[1]) >= Step * Step)
        {
            if (Count > 0 && (Count == Limit || all >= MostOfAll)) Count--;
            if (Count == points.Length)
            {
                Array.Resize(ref points, Count * 2);
                Array.Resize(ref ages, Count * 2);
            }
            Array.Copy(points, 0, points, 1, Count);
            Array.Copy(ages, 0, ages, 1, Count);
            Count++;
        }
        (points[0], ages[0]) = (at, 0);
    }

    public override void Draw(Painter painter)
    {
        if (Count < 2) return;
        painter.Use(Material, Overrides);
        Ribbon.Draw(painter, Matrix3x2.Identity, points.AsSpan(0, Count), false, new(Width, Widths, Colors, Color, PictureOr(Texture), 0));
    }
}
