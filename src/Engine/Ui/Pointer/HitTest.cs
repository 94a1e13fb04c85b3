/*
 * Lists the interface objects under a screen point, topmost first. Run gathers the canvases that
 * can be hit there, sorts them from front to back, and walks each one's tree, testing masks,
 * pointer groups and the camera's layers on the way down. The working lists are static and shared
 * between calls, so a call must finish before the next one starts.
 */
using System.Numerics;
using Everglow.Engine.Graphics;
using Everglow.Engine.Scene;

namespace Everglow.Engine.Ui;

/// <summary>Finds the graphics at a point of the screen, topmost first.</summary>
static class HitTest
{
    /// <summary>A canvas under the pointer, with the values that decide which one is on top.</summary>
    readonly record struct Ground(Canvas Canvas, Camera? View, int Pile, SortingGroup? Group);

    /// <summary>
    /// Leaves room to add any DrawStage up to Last without overflowing int.
    /// </summary>
    const int Overlays = int.MaxValue - (int)DrawStage.Last;

    static readonly List<Ground> Grounds = [];
    static readonly List<UiHit> Found = [];

    public static void Run(Vector2 screen, List<UiHit> into)
    {
        into.Clear();
        // The list is already empty here, so a point off the screen gives no hits; on a screen
        // 1920 wide, x may be 0 but not 1920.
        if (screen.X < 0 || screen.Y < 0 || screen.X >= Platform.Screen.Width || screen.Y >= Platform.Screen.Height) return;
        Grounds.Clear();
        foreach (var canvas in Canvas.Running) Add(canvas, screen);
        Grounds.Sort(static (a, b) => Compare(b, a));
        foreach (var (canvas, view, _, _) in Grounds)
        {
            Found.Clear();
            // Walk reads the group on the canvas's own rectangle itself, so BlockedAbove starts at
            // the parent.
            Walk(canvas.Rect, canvas.ScreenToWorld(screen), canvas, view, view?.Mask ?? uint.MaxValue, BlockedAbove(canvas.Rect));
            // Walk adds parents before children and earlier siblings before later ones, so reading
            // backwards puts the last added, the topmost, first.
            for (int i = Found.Count - 1; i >= 0; i--) into.Add(Found[i]);
        }
    }

    static void Add(Canvas canvas, Vector2 screen)
    {
        if (!canvas.TakesPointer || !canvas.IsItem || !canvas.Object.IsDrawn) return;
        var root = canvas.Root;
        if (root.Mode == CanvasMode.Camera && root.Distance < 0) return;
        var view = canvas.Seen;
        // Overlays are on top of all cameras. A canvas whose camera draws into a texture is not under the pointer.
        int pile = view == null ? root.Mode == CanvasMode.Overlay ? Overlays + (int)root.Stage : 0
            : view.Covers(screen) ? Views.PlaceOf(view) : -1;
        if (pile >= 0) Grounds.Add(new(canvas, view, pile, GroupAt(canvas.Transform)));
    }

    static int Compare(in Ground a, in Ground b)
    {
        if (a.Pile != b.Pile) return a.Pile.CompareTo(b.Pile);
        if (a.Group == b.Group) return a.Canvas.CompareDepth(b.Canvas);
        // A group is one item to everything outside, so the two items to compare are those in the innermost group that both share.
        for (Drawable? left = a.Canvas; left != null; left = GroupAround(left))
            for (Drawable? right = b.Canvas; right != null; right = GroupAround(right))
                if (GroupAround(left) == GroupAround(right)) return left.CompareDepth(right);
        return 0;
    }

    /// <summary>
    /// Starts at the parent for a group, which could otherwise find itself and keep the loops in
    /// Compare from moving outwards.
    /// </summary>
    static SortingGroup? GroupAround(Drawable item) => GroupAt(item is SortingGroup ? item.Transform.Parent : item.Transform);

    static SortingGroup? GroupAt(Transform? at)
    {
        for (; at != null; at = at.Parent)
            if (at.Object.DrawGroup is SortingGroup group) return group;
        return null;
    }

    /// <summary>
    /// Settles what the groups above the canvas allow: going upwards, the first that does not block
    /// gives false, and the first that blocks and ignores its parents gives true; without either
    /// the answer is true.
    /// </summary>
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

    static bool HasTarget(UiRect rect)
    {
        foreach (var graphic in rect.Graphics)
            if (graphic.HitTarget) return true;
        return false;
    }

    static void Walk(Transform at, Vector2 world, Canvas canvas, Camera? view, uint layers, bool blocks)
    {
        if (at is UiRect rect)
        {
            if (rect.Group is { } group) blocks = group.BlocksPointer && (group.IgnoreParents || blocks);
            bool isInside = false, isClipped = rect.Mask != null || rect.Shape != null;
            // Converting the point to local space is skipped for a rectangle that neither clips
            // nor can be hit.
            if (isClipped || (blocks && HasTarget(rect)))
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
            // Outside a mask or shape the children are not visited either, even those that reach
            // beyond it.
            if (isClipped && !isInside) return;
        }
        var children = at.ChildList;
        bool skips = at is UiRect { IsScrolled: true };
        for (int i = 0; i < children.Count; i++)
        {
            var child = children[i];
            // A nested canvas with its own order, or one that takes no pointer, is left out here
            // with everything below it.
            if (!child.Object.IsActiveInScene || child.Object.WaitsForStart
                || child is UiRect { Canvas: { } inner } && (inner.OwnOrder || !inner.TakesPointer))
                continue;
            if (skips && CanvasWalk.IsFar(child, new(world.X, world.Y, 0, 0))) continue;
            Walk(child, world, canvas, view, layers, blocks);
        }
    }
}
