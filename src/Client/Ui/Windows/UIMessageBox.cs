using Everglow.Engine.Text;
using Everglow.Engine.Ui;
using Everglow.Input;

namespace Everglow.Ui;

/// <summary>A message with one button.</summary>
public sealed class UIMessageBox : Component
{
    public static UIMessageBox? instance { get; private set; }

    [Required] public Button ButtonOkay = null!;
    public Button? XBtn;
    [Required] public TextLabel TextMessage = null!;
    public TextLabel? TitleText;

    bool closed, dismissable = true;
    int openedFrame;
    Action? onOkay, onCovered;
    SceneObject? selectedBefore;

    /// <summary>
    /// Shows a message over the game, after the one that is open; it comes back if something else takes its place.
    /// While the player is being asked something, one that leads nowhere is only a notice, for a box would decline.
    /// </summary>
    /// <param name="title">The line over it.</param>
    /// <param name="message">What it says.</param>
    /// <param name="sound">Played when it opens.</param>
    /// <param name="onOkay">Runs when the player has closed it.</param>
    /// <param name="allowDismiss">Whether he can close it before <see cref="Resolve"/>.</param>
    public static void Show(string title, string message, string? sound = null, Action? onOkay = null, bool allowDismiss = true)
    {
        if (UIConfirmation.IsAsking && onOkay == null)
        {
            UINotify.Show(message, 3);
            UIConfirmation.PlaySound(sound);
            return;
        }
        Open("Message", title, message, sound, onOkay, allowDismiss);
    }

    /// <summary>Shows an error in place of a question or of the loading screen.</summary>
    public static void ShowError(string message, string title = "Whoops!", Action? onOkay = null) =>
        Open("MessageOverlay", title, message, "SFX_Error", onOkay, true);

    static void Open(string state, string title, string message, string? sound, Action? onOkay, bool allowDismiss)
    {
        void Later() => UIManager.ShowLater(message, true, () => Open(state, title, message, sound, onOkay, allowDismiss));
        if (allowDismiss && (UIManager.IsShown("Message") || UIManager.IsShown("MessageOverlay")))
        {
            if (instance is not { closed: false } open || (open.TitleText?.Text, open.TextMessage.Text) != (title, message)) Later();
            return;
        }
        UIManager.ChangeState(state);
        if (instance is not { } box) return;
        (box.onOkay, box.dismissable) = (onOkay, allowDismiss);
        // An error is about what has just failed, and a result comes by itself.
        if (state == "Message" && allowDismiss) box.onCovered = Later;
        UIConfirmation.PlaySound(sound);
        box.Write(title, message);
        box.ShowButtons(allowDismiss);
    }

    protected override void OnCreated()
    {
        instance = this;
        openedFrame = Clock.Frame;
    }

    public bool IsOpen => IsRunning && !closed;
    /// <summary>Whether the player cannot close it until it is resolved.</summary>
    public bool IsWaiting => IsOpen && !dismissable;

    protected override void OnEnabled()
    {
        ButtonOkay.Clicked.Add(ClickOkay);
        XBtn?.Clicked.Add(ClickOkay);
        selectedBefore = UiEvents.Selected;
        this.OnCancel(() => UIGamepadNav.Press(ButtonOkay), inFront: true);
        GameInput.Instance?.EnableUIMap();
    }

    void Write(string title, string message)
    {
        TextMessage.Text = message;
        if (TitleText != null) TitleText.Text = title;
    }

    void ShowButtons(bool on)
    {
        ButtonOkay.Object.IsActive = on;
        if (XBtn != null) XBtn.Object.IsActive = on;
        if (on) UiEvents.Selected = ButtonOkay.Object;
    }

    protected override void OnUpdate()
    {
        if (closed || !dismissable || Clock.Frame == openedFrame || GameInput.Instance is not { } input) return;
        if (input.UISubmitPressedThisFrame()) UIGamepadNav.Press(ButtonOkay);
    }

    [Bindable]
    public void ClickOkay()
    {
        if (closed || !dismissable) return;
        closed = true;
        Object.Destroy();
    }

    public void ConfirmDefaultSelection() => ClickOkay();

    /// <summary>Turns a box that waits for a result into one that shows it.</summary>
    public void Resolve(string title, string message)
    {
        Write(title, message);
        dismissable = true;
        ShowButtons(true);
    }

    protected override void OnDisabled()
    {
        ButtonOkay.Clicked.Remove(ClickOkay);
        XBtn?.Clicked.Remove(ClickOkay);
        SelectAgain();
        (closed ? onOkay : onCovered)?.Invoke();
    }

    /// <summary>Keys and controllers go on where they were on the screen below.</summary>
    void SelectAgain()
    {
        if (selectedBefore?.IsActiveInScene == true && selectedBefore.Get<Control>() is (Button or TextInput) and var control
            && !UiEvents.IsSelecting && UIDefaultButton.Active is { } screen && selectedBefore.Transform.IsBelow(screen.Transform))
            UIDefaultButton.Select(control);
    }

    protected override void OnDestroyed()
    {
        if (instance == this) instance = null;
    }
}
