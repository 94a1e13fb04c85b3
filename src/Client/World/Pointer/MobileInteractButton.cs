using Everglow.Engine.Ui;
using Everglow.Ui;

namespace Everglow.World;

/// <summary>The touch button that answers a question, or uses the nearest NPC.</summary>
public sealed class MobileInteractButton : Component
{
    const float Resting = 0.5f;

    public Button? button;
    CanvasGroup group = null!;

    protected override void OnCreated()
    {
        (button ??= Object.Get<Button>())?.Clicked.Add(OnInteractPressed);
        group = Object.Get<CanvasGroup>() ?? Object.Add<CanvasGroup>();
    }

    /// <summary>Pale while nobody is near.</summary>
    protected override void OnUpdate() => group.Alpha = GamepadNPCInteractor.Instance is { HasTarget: true } ? 1 : Resting;

    protected override void OnDestroyed() => button?.Clicked.Remove(OnInteractPressed);

    public void OnInteractPressed()
    {
        if (UIConfirmation.instance.OrNull() is { } question) question.ConfirmDefaultSelection();
        else if (UIMessageBox.instance.OrNull() is { } message) message.ConfirmDefaultSelection();
        else GamepadNPCInteractor.Instance?.TriggerInteract();
    }
}
