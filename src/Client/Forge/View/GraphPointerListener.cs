using System.Numerics;
using Everglow.Engine.Ui;
using Everglow.Input;

namespace Everglow.Forge;

/// <summary>Takes the pointer where no node is: draws a box around nodes to select them, and tells the graph the rest.</summary>
public sealed class GraphPointerListener : Component, IPointerClick, IDragBegin, IDrag, IDragEnd, IScroll
{
    [Required] public NodeGraph graph = null!;
    [Required] public BezierCurveDrawer drawer = null!;
    [Required] public UiRect selectionBox = null!;

    bool isPanning;

    protected override void OnDisabled() => selectionBox.Object.IsActive = false;

    public void OnPointerClick(PointerEvent e)
    {
        if (e.ClickedAs == PointerButton.Right && drawer.TryHit(e.Position) is { } link)
            graph.Signals.OnConnectionPointerClickEvent.Raise((link, e));
        else graph.Signals.OnGraphPointerClickEvent.Raise(e);
    }

    public void OnDragBegin(PointerEvent e)
    {
        if (e.Button != PointerButton.Left) return;
        isPanning = NodeGraph.PanKeyHeld || e.HasOneButton;      // which has no other way to move the view
        selectionBox.Object.IsActive = !isPanning;
    }

    public void OnDrag(PointerEvent e)
    {
        if (e.Button == PointerButton.Middle || e.Button == PointerButton.Left && isPanning) graph.Signals.OnGraphPointerDragEvent.Raise(e);
        if (!selectionBox.Object.IsActive || e.Button != PointerButton.Left) return;
        var parent = (UiRect)selectionBox.Parent!;
        parent.ScreenToLocal(e.PressPosition, out var from);
        parent.ScreenToLocal(e.Position, out var to);
        selectionBox.Place = (from + to) / 2 - parent.Area.Center;
        selectionBox.SizeDelta = Vector2.Abs(to - from);
    }

    public void OnDragEnd(PointerEvent e)
    {
        if (!selectionBox.Object.IsActive || e.Button != PointerButton.Left) return;
        selectionBox.Object.IsActive = false;
        graph.SelectNodesInScreenRect(e.PressPosition, e.Position, InputManager.ShiftHeld);
    }

    public void OnScroll(PointerEvent e) => graph.Signals.OnGraphPointerScrollEvent.Raise(e);
}
