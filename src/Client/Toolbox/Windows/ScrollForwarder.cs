using Everglow.Engine.Ui;

namespace Everglow.Toolbox;

/// <summary>Lets a list be scrolled from a row that handles the pointer itself.</summary>
[ForArchives]
public sealed class ScrollForwarder : Component, IScroll, IDragBegin, IDrag, IDragEnd
{
    [Required] public ScrollView targetScrollRect = null!;

    public void OnScroll(PointerEvent e) => UiEvents.Send<IScroll>(targetScrollRect.Object, e);
    public void OnDragBegin(PointerEvent e) => UiEvents.Send<IDragBegin>(targetScrollRect.Object, e);
    public void OnDrag(PointerEvent e) => UiEvents.Send<IDrag>(targetScrollRect.Object, e);
    public void OnDragEnd(PointerEvent e) => UiEvents.Send<IDragEnd>(targetScrollRect.Object, e);
}
