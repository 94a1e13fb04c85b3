using System.Numerics;
using Everglow.Engine.Text;
using Everglow.Engine.Ui;
using Everglow.Input;
using Everglow.Ui;

namespace Everglow.World;

/// <summary>Passes taps on a UI element on to the ground behind it; dragging still scrolls.</summary>
public sealed class DragClickWalk : Component, IPointerDown, IDragBegin, IPointerUp
{
    bool dragged;

    /// <summary>Whether a drag that began on such an element is going on.</summary>
    public static bool IsDraggingScroll { get; private set; }

    public void OnPointerDown(PointerEvent e) => dragged = false;
    public void OnDragBegin(PointerEvent e) => dragged = IsDraggingScroll = true;
    protected override void OnDisabled() => dragged = IsDraggingScroll = false;

    bool HasLinkAt(Vector2 screen) =>
        Object.Get<TextLabel>()?.LinkAt(screen) != null || Object.Get<ILinkArea>()?.HasLinkAt(screen) == true;

    public void OnPointerUp(PointerEvent e)
    {
        bool wasDragged = dragged || e.IsDragging;
        dragged = IsDraggingScroll = false;
        if (wasDragged || HasLinkAt(e.Position) || !InputManager.InputEnabled) return;
        if (TouchWalkController.TryScreenToWalkableWorld(e.Position, out var world)) TouchWalkController.WalkToward(world);
    }
}
