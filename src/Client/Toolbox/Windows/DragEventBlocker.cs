using Everglow.Engine.Ui;

namespace Everglow.Toolbox;

/// <summary>Keeps drags from whatever lies above it in the tree, such as a list that would scroll.</summary>
public sealed class DragEventBlocker : Component, IDragPrepare, IDragBegin, IDrag, IDragEnd
{
    public void OnDragPrepare(PointerEvent e) { }
    public void OnDragBegin(PointerEvent e) { }
    public void OnDrag(PointerEvent e) { }
    public void OnDragEnd(PointerEvent e) { }
}
