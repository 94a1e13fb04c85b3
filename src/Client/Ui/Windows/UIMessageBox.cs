using Everglow.Engine.Text;
using Everglow.Engine.Ui;
using Everglow.Input;

namespace Everglow.Ui;

/// <summary>A message with one button. Callers set the static inputs, then show the overlay "Message" or "MessageOverlay".</summary>
public sealed class UIMessageBox : Component
{
    /// <summary>Called each time a box closes; a listener for one box has to remove itself.</summary>
    public static Action? OnClosed;
    public static string Title = "Great Title";
    public static string Message = "You ate your own underpants";
    public static string ButtonTitle = "Okay";
    public static bool AllowDismiss = true;
    public static string? Sound;

    public static UIMessageBox? instance { get; private set; }

    [Required] public Button ButtonOkay = null!;
    public Button? XBtn;
    [Required] public TextLabel TextMessage = null!;
    public TextLabel? TitleText;
    public TextLabel? ButtonText;

    bool closed, dismissable = true;
    int openedFrame;
    SceneObject? selectedBefore;

    /// <summary>Shows a message over the game. While the player is being asked something it is only a notice, for a box would decline.</summary>
    public static void Show(string title, string message, string? sound = null)
    {
        if (UIConfirmation.IsAsking)
        {
            UINotify.Show(message, 3);
            UIConfirmation.PlaySound(sound);
            return;
        }
        (Title, Message, Sound) = (title, message, sound);
        UIManager.ChangeState("Message");
    }

    /// <summary>Shows an error to the player.</summary>
    public static void ShowError(string message, string state = "MessageOverlay")
    {
        (Title, Sound, Message) = ("Whoops!", "SFX_Error", message);
        UIManager.ChangeState(state);
    }

    protected override void OnCreated()
    {
        instance = this;
        openedFrame = Clock.Frame;
    }

    public bool IsOpen => IsRunning && !closed;

    protected override void OnEnabled()
    {
        ButtonOkay.Clicked.Add(ClickOkay);
        XBtn?.Clicked.Add(ClickOkay);
        selectedBefore = UiEvents.Selected;
        ShowNext();
        GameInput.Instance?.EnableUIMap();
    }

    /// <summary>Shows the static inputs; a later message replaces an open one.</summary>
    public void ShowNext()
    {
        (dismissable, AllowDismiss) = (AllowDismiss, true);
        UIConfirmation.PlaySound(Sound);
        Sound = null;
        Write(Title, Message);
        if (ButtonText != null) ButtonText.Text = ButtonTitle;
        ShowButtons(dismissable);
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
        if (input.UISubmitPressedThisFrame() || input.UICancelPressedThisFrame()) UIGamepadNav.Press(ButtonOkay);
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
        OnClosed?.Invoke();
    }

    /// <summary>Keys and controllers go on where they were on the screen below.</summary>
    void SelectAgain()
    {
        if (selectedBefore?.IsActiveInScene == true && selectedBefore.Get<Control>() is (Button or TextInput) and var control && !UiEvents.IsSelecting
            && UIDefaultButton.Active is { } screen && UIGamepadNav.IsWithin(selectedBefore.Transform, screen.Object)) UIDefaultButton.Select(control);
    }

    protected override void OnDestroyed()
    {
        if (instance == this) instance = null;
    }
}
