using Everglow.Engine.Ui;
using Everglow.Ui;

namespace Everglow.World;

/// <summary>A finger's way to answer a question, or to talk to whoever stands near.</summary>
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
