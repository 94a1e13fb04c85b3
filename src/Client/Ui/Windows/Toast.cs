using Everglow.Engine.Text;
using Everglow.Engine.Ui;

namespace Everglow.Ui;

/// <summary>One short notice, with two buttons if it asks a question.</summary>
public sealed class Toast : Component
{
    [Required] public TextLabel messageText = null!;
    public UiRect? confirmationPanel;
    public Button? confirmButton, cancelButton;

    Action? onConfirm;
    float[] rest = [];

    public void Setup(string message, float duration)
    {
        Write(message, duration);
        confirmationPanel?.Object.DestroyNow();
        confirmationPanel = null;
    }

    public void Setup(string message, string confirmLabel, string cancelLabel, Action? onConfirm, float duration)
    {
        Write(message, duration);
        this.onConfirm = onConfirm;
        if (confirmationPanel == null || confirmButton == null || cancelButton == null) return;
        confirmationPanel.Object.IsActive = true;
        // A plain notice is never in the way of what it covers; here nobody should press that beside the buttons.
        if (Object.GetBelow<Image>() is { } frame) frame.HitTarget = true;
        confirmButton.Text = string.IsNullOrEmpty(confirmLabel) ? "Yes" : confirmLabel;
        cancelButton.Text = string.IsNullOrEmpty(cancelLabel) ? "No" : cancelLabel;
        confirmButton.Clicked.Add(OnConfirmClicked);
        cancelButton.Clicked.Add(OnCancelClicked);
    }

    void Write(string message, float duration)
    {
        messageText.Text = message;
        Object.Destroy(duration);
    }

    /// <summary>Fits its height to its text.</summary>
    internal void FitToContent()
    {
        var edges = Object.Get<VerticalGroup>();
        float height = messageText.Measure(messageText.Rect.Size.X).Y;
        messageText.Rect.SetSize(1, height);
        if (confirmationPanel != null) height += (edges?.Spacing ?? 0) + confirmationPanel.Size.Y;
        ((UiRect)Transform).SetSize(1, height + (edges == null ? 0 : edges.Padding.Z + edges.Padding.W));
    }

    protected override void OnUpdate() => Toaster.MakeRoom();

    /// <summary>Moves its visible part to the side.</summary>
    internal void Shift(float x)
    {
        var parts = Transform.Children;
        if (rest.Length == 0) rest = [.. parts.Select(static part => part.Position.X)];
        for (int i = 0; i < parts.Count && i < rest.Length; i++) parts[i].Position = parts[i].Position with { X = rest[i] + x };
    }

    public void OnConfirmClicked()
    {
        Object.Destroy();
        var confirmed = onConfirm;
        onConfirm = null;
        confirmed?.Invoke();
    }

    public void OnCancelClicked() => Object.Destroy();
}
