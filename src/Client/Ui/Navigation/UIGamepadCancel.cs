using Everglow.Engine.Ui;
using Everglow.Input;

namespace Everglow.Ui;

/// <summary>Lets Cancel press a panel's close button.</summary>
public sealed class UIGamepadCancel : Component
{
    public Button? cancelButton;
    public Control? selectAfterCancel;

    /// <summary>The one that would hear Cancel now, if it is one of these.</summary>
    public static UIGamepadCancel? Active => Cancel.Hearer as UIGamepadCancel;

    protected override void OnEnabled() => this.OnCancel(Press);

    void Press()
    {
        if (cancelButton.OrNull() is not { IsUsable: true }) return;
        if (PagedWindow.StepBack(Object)) return;
        UIGamepadNav.Press(cancelButton);
        if (selectAfterCancel.OrNull() is { IsUsable: true } next && !UiEvents.IsSelecting) UiEvents.Selected = next.Object;
    }
}
