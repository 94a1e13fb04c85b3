using System.Numerics;
using Everglow.Engine.Graphics;
using Everglow.Engine.Scene;

namespace Everglow.Engine.Ui;

/// <summary>Finds the graphics under a point of the screen, top first.</summary>
static class HitTest
{
    /// <summary>A canvas under the pointer, with what decides whether it lies above others.</summary>
    readonly record struct Ground(Canvas Canvas, Camera? View, int Pile, float Z, int TreeOrder);

    static readonly List<Ground> Grounds = [];
    static readonly List<UiHit> Found = [];

    public static void Run(Vector2 screen, List<UiHit> into)
    {
        into.Clear();
        if (screen.X < 0 || screen.Y < 0 || screen.X >= Platform.Screen.Width || screen.Y >= Platform.Screen.Height) return;
        Grounds.Clear();
        foreach (var canvas in Canvas.Running) Add(canvas);
        Grounds.Sort(static (a, b) => Compare(b, a));
        foreach (var (canvas, view, _, _, _) in Grounds)
        {
            Found.Clear();
            Walk(canvas.Rect, canvas.ScreenToWorld(screen), canvas, view, view?.Mask ?? uint.MaxValue, BlockedAbove(canvas.Rect));
            for (int i = Found.Count - 1; i >= 0; i--) into.Add(Found[i]);
        }
    }

    static void Add(Canvas canvas)
    {
        if (!canvas.TakesPointer || !canvas.IsItem || !canvas.Object.IsDrawn) return;
        var root = canvas.Root;
        if (root.Mode == CanvasMode.Camera && root.Distance < 0) return;
        var view = canvas.Seen;
        if (view is { IsRunning: false } || view?.Target.IsAlive() == true) return;
        // Cameras on top of others draw over everything of theirs, overlays over all cameras.
        int pile = root.Mode == CanvasMode.Overlay ? 2 : view is { IsStacked: true } ? 1 : 0;
        Grounds.Add(new(canvas, view, pile, canvas.Transform.WorldZ, canvas.Transform.TreeOrder));
    }

    static int Compare(in Ground a, in Ground b)
    {
        if (a.Pile != b.Pile) return a.Pile.CompareTo(b.Pile);
        if (a.Canvas.LayerPlace != b.Canvas.LayerPlace) return a.Canvas.LayerPlace.CompareTo(b.Canvas.LayerPlace);
        if (a.Canvas.Order != b.Canvas.Order) return a.Canvas.Order.CompareTo(b.Canvas.Order);
        return a.Z != b.Z ? b.Z.CompareTo(a.Z) : a.TreeOrder.CompareTo(b.TreeOrder);
    }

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
