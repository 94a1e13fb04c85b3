using Everglow.Engine.Ui;
using Everglow.Ui;

namespace Everglow.World;

/// <summary>The touch button that answers a question, or uses the nearest NPC.</summary>
public sealed class MobileInteractButton : Component
{
    public Button? button;

    protected override void OnCreated() => (button ??= Object.Get<Button>())?.Clicked.Add(OnInteractPressed);
    protected override void OnDestroyed() => button?.Clicked.Remove(OnInteractPressed);

    public void OnInteractPressed()
    {
        if (UIConfirmation.instance.OrNull() is { } question) question.ConfirmDefaultSelection();
        else if (UIMessageBox.instance.OrNull() is { } message) message.ConfirmDefaultSelection();
        else GamepadNPCInteractor.Instance?.TriggerInteract();
    }
}
