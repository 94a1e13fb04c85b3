using System.Numerics;
using Everglow.Engine.Core;
using Everglow.Engine.Graphics;
using Everglow.Engine.Scene;

namespace Everglow.Engine.Ui;

/// <summary>Draws a canvas in tree order, parents first.</summary>
ref struct CanvasWalk(Painter painter)
{
    Rect clip = new(-1e9f, -1e9f, 2e9f, 2e9f);
    bool isClipped;

    public void Draw(UiRect at, float alpha)
    {
        if (at.Group is { } group) alpha = group.IgnoreParents ? group.Alpha : alpha * group.Alpha;
        if (alpha <= 0) return;
        var (outer, wasClipped) = (clip, isClipped);
        if (at.Shape is { } shape) Begin(shape, at);
        if (at.Graphics.Count > 0 && (painter.Layers & 1u << at.Object.Layer) != 0 && (!isClipped || clip.Overlaps(Bounds(at))))
            foreach (var graphic in at.Graphics)
            {
                if (at.Shape is { ShowGraphic: false } && graphic == at.Shape.Graphic) continue;
                painter.Use(graphic.Material);
                try { graphic.Draw(painter, new(1, 1, 1, alpha)); }
                catch (Exception error) { Host.Report(graphic, "draw", error); }
            }
        if (at.Mask is { } mask)
        {
            painter.PushClip(at.World, at.Area, mask.Softness);
            (clip, isClipped) = (isClipped ? clip.Within(Bounds(at)) : Bounds(at), true);
        }
        DrawChildren(at, alpha);
        if (at.Mask != null) painter.PopClip();
        if (at.Shape != null) painter.EndShape();
        (clip, isClipped) = (outer, wasClipped);
    }

    void DrawChildren(Transform at, float alpha)
    {
        var children = at.ChildList;
        bool skips = isClipped && at is UiRect { IsScrolled: true };
        for (int i = 0; i < children.Count; i++)
        {
            var child = children[i];
            if (!child.Object.IsActiveInScene || child.Object.WaitsForStart) continue;
            if (skips && IsFar(child, clip)) continue;
            if (child is not UiRect rect) DrawChildren(child, alpha);
            else if (rect.Canvas is not { OwnOrder: true }) Draw(rect, alpha);
        }
    }

    readonly void Begin(ShapeMask shape, UiRect at)
    {
        painter.BeginShape();
        if (shape.Graphic is { IsOn: true } graphic && at.Graphics.Contains(graphic)) graphic.Draw(painter, Color.White);
        painter.UseShape();
    }

    /// <summary>Whether a row of a list is so far outside the area that not even content that overhangs it is visible.</summary>
    internal static bool IsFar(Transform row, Rect area)
    {
        if (row is not UiRect { Size: { X: > 0, Y: > 0 } } rect) return false;
        var around = Bounds(rect);
        float reach = MathF.Max(around.Width, around.Height) / 2;
        return around.X - reach > area.X + area.Width || around.X + around.Width + reach < area.X
            || around.Y - reach > area.Y + area.Height || around.Y + around.Height + reach < area.Y;
    }

    /// <summary>Its axis-aligned bounds in the world.</summary>
    internal static Rect Bounds(UiRect at)
    {
        ref readonly var world = ref at.World;
        var area = at.Area;
        var middle = Vector2.Transform(area.Center, world);
        var half = area.Size / 2;
        var reach = new Vector2(MathF.Abs(world.M11) * half.X + MathF.Abs(world.M21) * half.Y,
            MathF.Abs(world.M12) * half.X + MathF.Abs(world.M22) * half.Y);
        return Rect.FromCorners(middle - reach, middle + reach);
    }
}
