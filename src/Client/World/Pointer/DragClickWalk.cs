using Everglow.Engine.Ui;

namespace Everglow.World;

/// <summary>Passes clicks on a UI element on to the ground behind it, unless the element has used them; dragging still scrolls.</summary>
public sealed class DragClickWalk : Component, IPointerClick, IDragBegin, IDragEnd
{
    /// <summary>Whether a drag that began on such an element is going on.</summary>
    public static bool IsDraggingScroll { get; private set; }

    public void OnDragBegin(PointerEvent e) => IsDraggingScroll = true;
    public void OnDragEnd(PointerEvent e) => IsDraggingScroll = false;
    protected override void OnDisabled() => IsDraggingScroll = false;

    public void OnPointerClick(PointerEvent e)
    {
        // The controller's pointer leads nowhere on open ground either.
        if (e is { Button: PointerButton.Left, Id: not UiPointer.Led }) TouchWalkController.BeginWalkTo(e.Position);
    }
}
