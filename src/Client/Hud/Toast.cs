/*
 * Carries one notice from its filling to its removal. One of the Setup methods has to run before
 * SlideIn, which measures the text and the panel that Setup has left. The time to live starts in
 * Setup, so sliding in counts towards it, and a question that runs out ends without calling
 * onConfirm.
 */
using System.Numerics;
using Everglow.Engine.Animation;
using Everglow.Engine.Text;
using Everglow.Engine.Ui;

namespace Everglow.Hud;

/// <summary>One notice of the <see cref="Toaster"/>.</summary>
public sealed class Toast : Component
{
    const float SlideInDuration = 0.65f;

    public TextLabel? messageText;
    public SceneObject? confirmationPanel;
    public Button? confirmButton, cancelButton;
    Action? onConfirm;

    public void Setup(string message, float duration)
    {
        if (messageText != null) messageText.Text = message;
        confirmationPanel?.DestroyNow();               // its height must not count
        confirmationPanel = null;
        Object.Destroy(duration);
    }

    public void Setup(string message, string? confirmLabel, string? cancelLabel, Action? onConfirm, float duration)
    {
        if (messageText != null) messageText.Text = message;
        this.onConfirm = onConfirm;
        if (confirmationPanel.IsAlive()) confirmationPanel.IsActive = true;
        Label(confirmButton, confirmLabel, "Yes", OnConfirmClicked);
        Label(cancelButton, cancelLabel, "No", OnCancelClicked);
        Object.Destroy(duration);
    }

    static void Label(Button? button, string? text, string usual, Action clicked)
    {
        if (button == null) return;
        // A null or empty label gives the usual word.
        button.Text = string.IsNullOrEmpty(text) ? usual : text;
        button.Clicked.Add(clicked);
    }

    public void OnConfirmClicked()
    {
        // Taken out and cleared first, so a second click cannot run it again. The notice is told
        // to go before the action runs, and so goes even if that throws.
        var confirmed = onConfirm;
        onConfirm = null;
        Object.Destroy();
        confirmed?.Invoke();
    }

    public void OnCancelClicked() => Object.Destroy();

    /// <summary>Comes from the left into the first place of the stack.</summary>
    internal void SlideIn(UiRect stack)
    {
        var rect = (UiRect)Transform;
        rect.SetParent(stack, false);
        rect.Index = 0;
        // The first layout gives the width at which the text wraps, FitHeight derives the height
        // from it, and the second layout yields the final place that the slide ends at.
        Layout.Now(stack);
        FitHeight(rect);
        Layout.Now(stack);
        var group = Object.Get<CanvasGroup>() ?? Object.Add<CanvasGroup>();
        group.Interactable = false;
        // Only sideways: later ones push it down meanwhile.
        float end = rect.Place.X, start = end - (rect.Parent is UiRect { Parent: UiRect screen } ? screen.Size.X : stack.Size.X) / 2 - rect.Size.X / 2;
        // Starts half a screen and half its own width to the left: 1920 and 600 make 1260 units.
        // The stack's width stands in when it has no parent rectangle.
        rect.Place = rect.Place with { X = start };
        Tween.To(() => start, x => rect.Place = rect.Place with { X = start = x }, end, SlideInDuration).Ease(Ease.OutElastic).Unscaled().Bind(rect)
            .Completed.Add(() => group.Interactable = true);
    }

    void FitHeight(UiRect rect)
    {
        var own = Object.Get<VerticalGroup>();
        float height = 0;
        if (messageText != null) messageText.Rect.SetSize(1, height = messageText.Measure(messageText.Rect.Size.X).Y);
        if (confirmationPanel.IsAlive() && confirmationPanel.Transform is UiRect panel)
        {
            float wanted = confirmationPanel.Get<LayoutElement>() is { PreferredHeight: > 0 } element ? element.PreferredHeight : panel.Size.Y;
            panel.SetSize(1, wanted);
            height += wanted + (messageText != null ? own?.Spacing ?? 0 : 0);
        }
        // Text of 40, a panel of 50, spacing of 10 and paddings of 8 and 8 make 116. Spacing
        // counts only when there are both text and panel.
        rect.SetSize(1, height + (own?.Padding.Z ?? 0) + (own?.Padding.W ?? 0));
    }
}
