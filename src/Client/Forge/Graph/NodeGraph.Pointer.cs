using System.Numerics;
using Everglow.Engine.Ui;

namespace Everglow.Forge;

// What the pointer does with nodes and with the ground.
public sealed partial class NodeGraph
{
    Node? draggedNode;

    /// <summary>Whether staff are dragging nodes or a link.</summary>
    public bool IsDragging => draggedNode != null || DraggedFrom != null;

    protected override void OnEnabled()
    {
        Hear(Signals.OnNodePointerDragEvent, drag => OnNodePointerDrag(drag.Node, drag.Event));
        Hear(Signals.OnNodePointerReleaseEvent, release => OnNodePointerRelease(release.Event));
        Hear(Signals.OnGraphPointerScrollEvent, OnGraphPointerScrolled);
        Hear(Signals.OnGraphPointerDragEvent, PanBy);
        HearLinks();
    }

    protected override void OnDisabled() => ForgetDrag();

    /// <summary>Ends a drag whose end nobody will tell, because its node vanishes or is hidden.</summary>
    void ForgetDrag()
    {
        EndNodeDrag();
        EndFit();
    }

    void OnNodePointerDrag(Node node, PointerEvent e)
    {
        if (e.Button == PointerButton.Middle) PanBy(e);
        if (e.Button != PointerButton.Left) return;
        // A drag only begins some way from where the button went down.
        var from = draggedNode == node ? e.Position - e.Delta : e.PressPosition;
        draggedNode = node;
        if (PanKeyHeld)
        {
            PanBy(e);
            return;
        }
        var way = PointAt(e.Position) - PointAt(from);
        if (!node.IsSelected) node.Position += way;
        else
            for (int i = 0; i < Selection.Things.Count; i++) Selection.Things[i].Position += way;
    }

    void OnNodePointerRelease(PointerEvent e)
    {
        if (e.Button == PointerButton.Left) EndNodeDrag();
    }

    void EndNodeDrag()
    {
        if (draggedNode == null) return;
        draggedNode = null;
        NotifyEdited();
    }

    void OnGraphPointerScrolled(PointerEvent e) => ZoomAt(Zoom + e.Scroll.Y * scrollZoomSpeed, e.Position);

    /// <summary>Selects all nodes that touch the box between two points of the screen.</summary>
    /// <param name="additive">Whether the others stay selected.</param>
    public void SelectNodesInScreenRect(Vector2 from, Vector2 to, bool additive)
    {
        (from, to) = (PointAt(from), PointAt(to));
        var area = Rect.FromCorners(Vector2.Min(from, to), Vector2.Max(from, to));
        using var batch = Selection.Together();
        if (!additive) Selection.Clear();
        foreach (var node in nodes)
            if (node.Area.Overlaps(area)) Selection.Select(node, true);
    }
}
