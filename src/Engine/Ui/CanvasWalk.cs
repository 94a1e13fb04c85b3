using System.Numerics;
using Everglow.Engine.Core;
using Everglow.Engine.Graphics;
using Everglow.Engine.Scene;

namespace Everglow.Engine.Ui;

/// <summary>Draws a canvas in tree order, parents first.</summary>
ref struct CanvasWalk(Painter painter)
{
    const int Rest = 4;         // frames without a change, before a drawing is kept

    readonly int now = Host.Current.Clock.Frame;
    Rect clip = new(-1e9f, -1e9f, 2e9f, 2e9f);
    bool isClipped;

    /// <summary>Draws a rectangle and everything below it; what has rested for some frames is drawn as it was.</summary>
    public void Draw(UiRect at, float alpha)
    {
        if (painter.Recorder != null) KeptDrawing.Forget(ref at.Kept);      // it becomes a part of a larger one
        else if (at.ChildList.Count > 0 && now - at.ChangedAt > Rest && DrawResting(at, alpha)) return;
        Walk(at, alpha);
    }

    /// <summary>Draws it from its recording, or records it; false if neither is possible now.</summary>
    bool DrawResting(UiRect at, float alpha)
    {
        if (at.Kept is not { } kept)
        {
            at.Kept = KeptDrawing.For(painter, at, alpha);
            return false;
        }
        if (!kept.Fits(painter, at, alpha))
        {
            at.LookChanged();
            return false;
        }
        if (kept.IsWhole == false) return false;
        if (kept.IsWhole == true) kept.Draw(painter, at);
        else
        {
            kept.Begin(painter, at);
            Walk(at, alpha);
            kept.End(painter);
        }
        return true;
    }

    void Walk(UiRect at, float alpha)
    {
        if (at.Group is { } group) alpha = group.IgnoreParents ? group.Alpha : alpha * group.Alpha;
        if (alpha <= 0) return;
        var (outer, wasClipped) = (clip, isClipped);
        if (at.Shape is { } shape) Begin(shape, at);
        if (at.Graphics.Count > 0 && (painter.Layers & 1u << at.Object.Layer) != 0 && (!isClipped || clip.Overlaps(Bounds(at))))
            foreach (var graphic in at.Graphics)
            {
                if (at.Shape is { ShowGraphic: false } && graphic == at.Shape.Graphic) continue;
                if (!graphic.IsStill) painter.Recorder = null;
                painter.Use(graphic.Material);
                try { graphic.Draw(painter, new(1, 1, 1, alpha)); }
                catch (Exception error)
                {
                    painter.Recorder = null;
                    Host.Report(graphic, "draw", error);
                }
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
            if (child is not UiRect rect)
            {
                if (child.ChildList.Count > 0) painter.Recorder = null;         // it does not tell when it moves
                DrawChildren(child, alpha);
            }
            else if (rect.Canvas is not { OwnOrder: true }) Draw(rect, alpha);
        }
    }

    readonly void Begin(ShapeMask shape, UiRect at)
    {
        painter.BeginShape();
        if (shape.Graphic is { IsOn: true } graphic && at.Graphics.Contains(graphic))
        {
            painter.Use(graphic.Material);
            graphic.Draw(painter, Color.White);
        }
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
