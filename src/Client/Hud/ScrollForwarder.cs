/*
 * Passes wheel and drag events on to targetScrollRect under the handler type they came with, so
 * the view gets the beginning, the moves and the end of a drag. Without a living target they are
 * dropped.
 */
using Everglow.Engine.Ui;

namespace Everglow.Hud;

/// <summary>Lets a list scroll although its rows take the pointer.</summary>
public sealed class ScrollForwarder : Component, IScroll, IDragBegin, IDrag, IDragEnd
{
    public ScrollView? targetScrollRect;

    void Forward<T>(PointerEvent e) where T : IPointerHandler
    {
        if (targetScrollRect.IsAlive()) UiEvents.Send<T>(targetScrollRect.Object, e);
    }

    public void OnScroll(PointerEvent e) => Forward<IScroll>(e);
    public void OnDragBegin(PointerEvent e) => Forward<IDragBegin>(e);
    public void OnDrag(PointerEvent e) => Forward<IDrag>(e);
    public void OnDragEnd(PointerEvent e) => Forward<IDragEnd>(e);
}
