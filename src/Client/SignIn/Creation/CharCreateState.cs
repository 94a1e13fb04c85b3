using Everglow.Engine.Ui;
using Everglow.Ui;

namespace Everglow.SignIn;

/// <summary>The screen where a new player creates a hero: a figure, a book beside it, and the account form on its last page.</summary>
public sealed partial class CharCreateState : Component
{
    public enum GenderOptions { None = -1, Male, Female }
    public enum CreateMode { CUSTOMIZE, ACCOUNT }

    [Required] public SceneObject charWindow = null!;
    [Required] public SceneObject colorWindow = null!;
    [Required] public SceneObject classContent = null!;
    [Required] public SceneObject accountWindow = null!;
    [Required] public SceneObject windowCreateSuccess = null!;
    [Required] public SceneObject genderTab = null!;
    [Required] public Button backButton = null!;
    [Required] public Button step1PrimaryButton = null!;
    [Required] public Button step2PrimaryButton = null!;
    [Required] public Button successButton = null!;
    [Required] public CanvasGroup interactionGroup = null!;
    [Required] public CanvasGroupPreventClick clickGuard = null!;
    [Required] public UIDefaultButton defaults = null!;
    /// <summary>Shown while a request is running.</summary>
    public SceneObject? waitingSign;

    CreateMode mode;
    bool busy;
    Routine? waiting;
    // Incremented with each visit to the screen, to drop results of an earlier one.
    int visit;

    protected override void OnCreated()
    {
        userNamePlaceholder = playerNameText.Text;
        var account = windowAccountCreate;
        foreach (var (field, hint) in new[] { (userInputField, "Username"), (account.inputPassword, "Password"),
            (account.inputPasswordRetype, "Password"), (account.inputEmail, "E-mail") })
            NativeKeyboardHint.Attach(field, hint);
        var gender = startingGender == GenderOptions.None ? (GenderOptions)Random.Shared.Next(2) : startingGender;
        SetSelectedGender(gender, false);
        TakeFirstColors();
    }

    protected override void OnEnabled()
    {
        UILoader.LoadingProgressMsg = "Opening the wardrobe";
        UIManager.ChangeState("Loader");
        SetBusy(false);
        ColorSelector.OnSelectedColor += selectedColor;
        showChar();
        Prepare();
    }

    protected override void OnDisabled()
    {
        visit++;
        isSeen = false;
        ColorSelector.OnSelectedColor -= selectedColor;
        CharacterParent.ClearChildren();
        CustomChar = null;
    }

    void Open(SceneObject page, Control first)
    {
        foreach (var one in new[] { charWindow, colorWindow, classContent, accountWindow, windowCreateSuccess }) one.IsActive = one == page;
        genderTab.IsActive = page != accountWindow && page != windowCreateSuccess;
        backButton.Object.IsActive = page == charWindow || page == accountWindow;
        defaults.Begin(first);
        clickGuard.RestartPreventClickCoroutine();
    }

    void showChar()
    {
        mode = CreateMode.CUSTOMIZE;
        LinkBack(userInputField, step1PrimaryButton);
        Open(charWindow, userInputField);
    }

    void showAccount()
    {
        mode = CreateMode.ACCOUNT;
        LinkBack(windowAccountCreate.inputEmail, step2PrimaryButton);
        Open(accountWindow, windowAccountCreate.inputEmail);
    }

    void LinkBack(TextInput field, Button primary) =>
        (backButton.Up, backButton.Down, backButton.Left, backButton.Right) = (field, field, primary, primary);

    [Bindable]
    public void BackPressed()
    {
        if (busy) return;
        if (mode == CreateMode.ACCOUNT) showChar();
        else Leave();
    }

    /// <summary>Goes back to the login screen.</summary>
    public void Leave() => StateManager.ChangeState("Login");

    static void showMessage(string message, string title)
    {
        Log.Info($"[CharCreate] showMessage: [{title}] {message}");
        UIMessageBox.ShowError(message, title);
    }

    void SetBusy(bool state)
    {
        busy = state;
        if (state) UiEvents.Selected = null;       // no typing into the form while it is being sent
        clickGuard.KillPreventClickCoroutine();
        interactionGroup.BlocksPointer = !state;
        waiting?.Stop();
        waiting = state ? Run(ShowWaitingSoon()) : null;
        if (!state) ShowWaiting(false);
    }

    /// <summary>Only after a short delay, so that it does not flicker.</summary>
    IEnumerator<Wait> ShowWaitingSoon()
    {
        yield return Wait.RealSeconds(0.2f);
        ShowWaiting(true);
    }

    void ShowWaiting(bool isShown)
    {
        interactionGroup.Interactable = !isShown;
        if (waitingSign != null) waitingSign.IsActive = isShown;
    }
}
