using Everglow.Engine.Ui;

namespace Everglow.Toolbox;

/// <summary>Hides drags from the parents of its object, such as a list that would scroll.</summary>
[ForArchives]
public sealed class DragEventBlocker : Component, IDragPrepare, IDragBegin, IDrag, IDragEnd
{
    public void OnDragPrepare(PointerEvent e) { }
    public void OnDragBegin(PointerEvent e) { }
    public void OnDrag(PointerEvent e) { }
    public void OnDragEnd(PointerEvent e) { }
}
