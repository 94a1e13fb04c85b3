/*
 * Decides whether this text or the ScrollView around it gets a gesture. OnDragBegin chooses once
 * and keeps the choice in toOuter, so that one view receives the rest of the drag. The wheel is
 * judged by CanScroll alone.
 */
using System.Numerics;
using Everglow.Engine.Ui;

namespace Everglow.Events;

/// <summary>Scrolls a long text in a row of cards. Moving it sideways moves the cards.</summary>
public sealed class UIEventsBodyScroll : ScrollView
{
    ScrollView? outer;
    bool toOuter;

    ScrollView? Outer => outer ??= Transform.Parent?.Object.GetAbove<ScrollView>();
    public bool CanScroll => Content!.Size.Y > Viewport!.Size.Y + 1;

    public override void OnDragPrepare(PointerEvent e)
    {
        // Both views are prepared, as the direction is known only in OnDragBegin.
        Outer?.OnDragPrepare(e);
        base.OnDragPrepare(e);
    }

    public override void OnDragBegin(PointerEvent e)
    {
        var way = Vector2.Abs(e.Position - e.PressPosition);
        // 12 across and 5 down moves the cards; a tie stays with a text that can scroll.
        toOuter = !CanScroll || way.X > way.Y;
        if (toOuter) Outer?.OnDragBegin(e);
        else base.OnDragBegin(e);
    }

    public override void OnDrag(PointerEvent e)
    {
        if (toOuter) Outer?.OnDrag(e);
        else base.OnDrag(e);
    }

    public override void OnDragEnd(PointerEvent e)
    {
        if (toOuter) Outer?.OnDragEnd(e);
        else base.OnDragEnd(e);
    }

    public override void OnScroll(PointerEvent e)
    {
        if (CanScroll) base.OnScroll(e);
        else Outer?.OnScroll(e);
    }
}
