using System.Numerics;
using Everglow.Engine.Graphics;
using Everglow.Engine.Scene;

namespace Everglow.Engine.Ui;

/// <summary>Finds the graphics under a point of the screen, top first.</summary>
static class HitTest
{
    static readonly List<Canvas> Order = [];
    static readonly List<UiHit> Found = [];

    public static void Run(Vector2 screen, List<UiHit> into)
    {
        into.Clear();
        if (screen.X < 0 || screen.Y < 0 || screen.X >= Platform.Screen.Width || screen.Y >= Platform.Screen.Height) return;
        Order.Clear();
        foreach (var canvas in Canvas.Running)
            if (canvas.IsItem && canvas.TakesPointer && canvas.Object.IsDrawn && !(canvas.Root.Mode == CanvasMode.Camera && canvas.Root.Distance < 0)) Order.Add(canvas);
        Order.Sort(static (a, b) => Compare(b, a));
        foreach (var canvas in Order)
        {
            Found.Clear();
            var view = canvas.Seen;
            if (view is { IsRunning: false } || view?.Target.IsAlive() == true) continue;
            var world = canvas.ScreenToWorld(screen);
            Walk(canvas.Rect, world, canvas, view, view?.Mask ?? uint.MaxValue, BlockedAbove(canvas.Rect));
            for (int i = Found.Count - 1; i >= 0; i--) into.Add(Found[i]);
        }
    }

    static int Compare(Canvas a, Canvas b)
    {
        int overlay = (a.Root.Mode == CanvasMode.Overlay).CompareTo(b.Root.Mode == CanvasMode.Overlay);
        if (overlay != 0) return overlay;
        int stacked = IsStacked(a).CompareTo(IsStacked(b));
        if (stacked != 0) return stacked;
        int layer = a.LayerPlace.CompareTo(b.LayerPlace);
        if (layer != 0) return layer;
        int order = a.Order.CompareTo(b.Order);
        if (order != 0) return order;
        int far = b.Transform.WorldPosition.Z.CompareTo(a.Transform.WorldPosition.Z);
        return far != 0 ? far : a.Transform.TreeOrder.CompareTo(b.Transform.TreeOrder);
    }

    // Cameras on top of others draw over everything of theirs.
    static bool IsStacked(Canvas canvas) => canvas.Seen is { IsStacked: true };

    static bool BlockedAbove(UiRect rect)
    {
        for (var at = rect.Parent; at != null; at = at.Parent)
            if (at is UiRect { Group: { } group })
            {
                if (!group.BlocksPointer) return false;
                if (group.IgnoreParents) return true;
            }
        return true;
    }

    static void Walk(Transform at, Vector2 world, Canvas canvas, Camera? view, uint layers, bool blocks)
    {
        if (at is UiRect rect)
        {
            if (rect.Group is { } group) blocks = group.BlocksPointer && (group.IgnoreParents || blocks);
            bool isInside = false;
            if (rect.Graphics.Count > 0 || rect.Mask != null || rect.Shape != null)
            {
                var local = rect.ToLocal(world);
                isInside = rect.Area.Contains(local);
                if (isInside && blocks && (layers & 1u << rect.Object.Layer) != 0)
                    foreach (var graphic in rect.Graphics)
                        if (graphic.HitTarget && graphic.Covers(local))
                        {
                            Found.Add(new(rect.Object, canvas, view));
                            break;
                        }
            }
            if ((rect.Mask != null || rect.Shape != null) && !isInside) return;
        }
        var children = at.ChildList;
        bool skips = at is UiRect { IsScrolled: true };
        for (int i = 0; i < children.Count; i++)
        {
            var child = children[i];
            if (!child.Object.IsActiveInScene || child.Object.WaitsForStart || child is UiRect { Canvas: { } inner } && (inner.OwnOrder || !inner.TakesPointer)) continue;
            if (skips && CanvasWalk.IsFar(child, new(world.X, world.Y, 0, 0))) continue;
            Walk(child, world, canvas, view, layers, blocks);
        }
    }
}
