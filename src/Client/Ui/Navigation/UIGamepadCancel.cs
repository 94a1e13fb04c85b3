using Everglow.Engine.Ui;
using Everglow.Input;

namespace Everglow.Ui;

/// <summary>Presses a panel's close button on Escape and the controller's right button. The panel opened last gets them.</summary>
public sealed class UIGamepadCancel : Component
{
    static readonly List<UIGamepadCancel> stack = [];

    public Button? cancelButton;
    public Control? selectAfterCancel;

    int openedFrame;

    public static UIGamepadCancel? Active
    {
        get
        {
            stack.RemoveAll(static panel => !panel.IsAlive());
            return stack.Count > 0 ? stack[^1] : null;
        }
    }

    protected override void OnEnabled()
    {
        stack.Add(this);
        openedFrame = Clock.Frame;
    }

    protected override void OnDisabled() => stack.Remove(this);

    protected override void OnUpdate()
    {
        if (Clock.Frame == openedFrame || Active != this || !cancelButton.IsAlive() || UIManager.IsDialogOpen
            || UIManager.IsShown("Loader"))
            return;
        if (!cancelButton.Object.IsActiveInScene || !cancelButton.Interactable) return;
        if (!InputManager.CancelPressedThisFrame()) return;
        if (PagedWindow.Active is { } options && options.Object == Object && options.TryStepBackToCategories()) return;
        UIGamepadNav.Press(cancelButton);
        if (selectAfterCancel.IsAlive() && selectAfterCancel is { Interactable: true, Object.IsActiveInScene: true }
            && !UiEvents.IsSelecting)
            UiEvents.Selected = selectAfterCancel.Object;
    }
}
