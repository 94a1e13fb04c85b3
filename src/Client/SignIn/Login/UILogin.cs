using Everglow.Audio;
using Everglow.Engine.Input;
using Everglow.Engine.Platform;
using Everglow.Engine.Text;
using Everglow.Engine.Ui;
using Everglow.Entities;
using Everglow.Input;
using Everglow.Options;
using Everglow.Settings;
using Everglow.Ui;
using Everglow.World;

namespace Everglow.SignIn;

/// <summary>The login screen.</summary>
public sealed class UILogin : Component
{
    const string UserKey = "login_user", PasswordKey = "login_pass", ClearKey = "isClearCacheOnLogin";
    const string OutOfDate = "Your game version is out of date. Please Update and try again.";
    const float Patience = 0.4f, LongestCheck = 5;

    /// <summary>Signs in automatically once the screen is shown.</summary>
    public static bool AutoLogin;
    static bool autoCheck;
    // For switching to another server; kept in memory only.
    static (string Name, string Password) last;

    [Required] public UILoginActions actions = null!;
    [Required] public TextLabel ErrorText = null!;
    [Required] public TextInput InputUserName = null!;
    [Required] public TextInput InputPassword = null!;
    [Required] public Toggle nameToggle = null!;
    public TextLabel? rememberText;
    public Button? enterButton;
    public TextLabel? enterText;
    public Toggle? cacheToggle;
    public TextLabel? ReleaseName;
    public TextLabel? SpecialMessage;
    public SceneObject? SpecMsgGO;
    [Required] public Template miniOptions = null!, Options = null!;

    SceneObject? miniOptionsInstance, OptionsInstance;
    WebCom? webCom, versionCheck;
    Routine? checking, asking;
    float loginTime, checkUntil;
    bool enterPressed, failedVersion, hadKeys;

    [CodeOnly] public string ErrorMessage = "";
    string LastErrorMessage = "";

    protected override void OnCreated()
    {
        NativeKeyboardHint.Attach(InputUserName, "Username");
        NativeKeyboardHint.Attach(InputPassword, "Password");
    }

    protected override void OnEnabled()
    {
        Hear(ResponseLogin.loginError, OnError);
        ErrorText.Text = ErrorMessage;
        setText();
        if (Game.PendingDisconnectReason != null && last.Name != "") (InputUserName.Text, InputPassword.Text) = last;
        if (rememberText != null && !Secrets.Current.Lasts) rememberText.Text = "Remember me (name only)";
        ChooseFirst();
        // Where nothing is left to type, a controller goes on with one press. Another name has another password.
        string name = InputUserName.Text;
        Hear(LastUsedInputDevice.Changed, () =>
        {
            if (InputUserName.IsEditing && InputUserName.Text == name && InputPassword.Text != "") ChooseFirst();
        });
        Transform.Position = default;
        Run(SignInWhenAsked());
        ShowMessage("");
        FetchVariables();
        if (autoCheck && HUDManager.autoLog)
        {
            UILoginActions.JumpServer = true;
            HUDManager.autoLog = false;
            (InputUserName.Text, InputPassword.Text) = last;
            Run(Game.ChangeServerLoader());
            Run(SignInAtOnce());
        }
        autoCheck = true;
        Game.TryShowDisconnectPopup();
    }

    /// <summary>Where the player begins. Who can type may do so without looking, so he begins in a field.</summary>
    void ChooseFirst()
    {
        Control? first = InputUserName.Text != "" && InputPassword.Text == "" ? InputPassword
            : InputUserName.Text == "" || LastUsedInputDevice.IsKeyboardMouse ? InputUserName : enterButton;
        if (first != null) Object.Get<UIDefaultButton>()?.Begin(first);
    }

    /// <summary>
    /// Tab leaves the field of the name only once it is filled in, and leads there only with Shift:
    /// wherever somebody begins to type name, Tab and password, the password is never readable.
    /// </summary>
    Control AfterTab()
    {
        if (InputUserName.Text == "") return InputUserName;
        if (!InputPassword.IsEditing) return InputPassword;
        return InputManager.ShiftHeld || enterButton == null ? InputUserName : enterButton;
    }

    /// <summary>Who presses Tab has a keyboard, also on a phone.</summary>
    static void GoTo(Control next)
    {
        if (next is TextInput field) field.Activate();
        else UIDefaultButton.Select(next);
    }

    IEnumerator<Wait> SignInWhenAsked()
    {
        yield return Wait.EndOfFrame;
        if (!AutoLogin) yield break;
        (InputUserName.Text, InputPassword.Text) = last;
        yield return Wait.For(SignInAtOnce());
    }

    IEnumerator<Wait> SignInAtOnce()
    {
        yield return Wait.EndOfFrame;
        OnLoginPressed();
    }

    /// <summary>Stores a new hero's name and password, and signs him in as soon as the screen is shown.</summary>
    public static void SignInAs(string name, string password)
    {
        Remember(name, password);
        AutoLogin = true;
    }

    /// <summary>Stores the name and the password for the next sign-in.</summary>
    public static void Remember(string name, string password)
    {
        last = (name, password);
        KeepLogin(name, password);
    }

    static void KeepLogin(string name, string password)
    {
        ServerStore.SetText(UserKey, name);
        ServerStore.SetSecret(PasswordKey, password);
    }

    /// <summary>What is in the fields. A guest has never chosen a password, so he leaves it out.</summary>
    (string Name, string Password) Entered =>
        (InputUserName.Text, InputPassword.Text != "" ? InputPassword.Text : ServerStore.GuestKey(InputUserName.Text));

    /// <summary>Fills in the remembered name and password.</summary>
    public void setText()
    {
        string name = ServerStore.GetText(UserKey), password = ServerStore.GuestKey(name);
        // A keyring that was not there last time still has the password of who played before.
        if (password == "") password = ServerStore.GetSecret(PasswordKey);
        if (name != "") InputUserName.Text = name;
        if (password != "") InputPassword.Text = password;
        if (name != "" || password != "") nameToggle.IsOn = true;
        if (cacheToggle != null && Store.GetInt(ClearKey) is { } clears) cacheToggle.IsOn = clears == 1;
    }

    void FetchVariables()
    {
        if (versionCheck is { IsRunning: true }) return;
        versionCheck = new WebCom { Answer = typeof(List<GameVar>), LoadCompleted = GetLoginData };
        versionCheck.Send(Main.WebApiURL + "Data/EverglowVars");
        checkUntil = Clock.Unscaled + LongestCheck;
    }

    public void GetLoginData(WebCom request)
    {
        if (!this.IsAlive()) return;
        ShowMessage("");
        if (request.receivedText == "" || request.Read<List<GameVar>>() is not { } variables) return;
        string required = "";
        foreach (var variable in variables)
            switch (variable.sInfo)
            {
                case "everglowRelease" when variable.Value != "":
                    Game.ReleaseName = variable.Value;
                    if (ReleaseName != null) ReleaseName.Text = variable.Value;
                    break;
                case "everglowMessage": ShowMessage(variable.Value); break;
                case "everglowClientVersion": required = variable.Value; break;
            }
        CheckVersion(required);
    }

    /// <summary>Shows the server's news. Who misses his settings reads why before them.</summary>
    void ShowMessage(string text)
    {
        if (Store.Obstacle is { } obstacle)
            text = $"Your settings could not be read, because {obstacle}. Here you play with the usual ones, and what you change "
                + $"is not kept. The next start tries again.\n{text}".TrimEnd();
        if (SpecialMessage != null) SpecialMessage.Text = text;
        if (SpecMsgGO != null) SpecMsgGO.IsActive = text != "";
    }

    // The server compares versions by their digits alone.
    static int VersionNumber(string text) => int.TryParse(text.Replace(".", ""), NumberStyles.Integer, null, out int number) ? number : 0;

    /// <summary>Whether a client's version is new enough to sign in.</summary>
    public static bool IsAllowed(string version, string required) =>
        VersionNumber(required) is not 0 and var least && VersionNumber(version) >= least;

    void CheckVersion(string required)
    {
        bool wasTold = failedVersion;
        failedVersion = !IsAllowed(Main.Version, required);
        if (failedVersion)
            Log.Warning(required == "" ? "the server does not say which version it needs"
                : $"the server needs version {required}, and this is {Main.Version}");
        if (failedVersion && !wasTold) OnError(OutOfDate);
    }

    /// <summary>Tells a player whose game is too old, and asks the server again: its last answer may have been a wrong one.</summary>
    bool IsOutOfDate()
    {
        if (!failedVersion) return false;
        OnError(OutOfDate);
        FetchVariables();
        return true;
    }

    [Bindable]
    public void OnLoginPressed()
    {
        if (IsOutOfDate() || loginTime > 0) return;
        if (IsChecking)
        {
            if (checking is not { IsRunning: true }) checking = Run(SignInOnceChecked());
            ShowAsking();
            return;
        }
        // Who presses again only because the answer takes long would have to wait from the beginning.
        if (webCom is { IsRunning: true } && last == Entered) return;
        ErrorMessage = LastErrorMessage = "";
        if (cacheToggle is { IsOn: true }) clearCache();
        if (cacheToggle != null) Store.SetInt(ClearKey, cacheToggle.IsOn ? 1 : 0);
        var entered = last = Entered;
        webCom = actions.Login(entered.Name, entered.Password);
        webCom.onError += SetError;
        ShowAsking();
        AutoLogin = false;
        var (name, password) = nameToggle.IsOn ? entered : ("", "");
        // A guest who finds another password there after a slip of the finger cannot correct it.
        bool isKnown = name != "" && name.Equals(ServerStore.GetText(UserKey), StringComparison.OrdinalIgnoreCase);
        if (!isKnown) KeepLogin(name, password);
        actions.Accepted = () =>
        {
            // A guest with another password has an account by now, even if the game has not heard of it.
            if (entered.Password != ServerStore.GuestKey(entered.Name)) ServerStore.KeepGuestKey(entered.Name, "");
            if (isKnown) KeepLogin(name, password);
        };
        loginTime = 1;
    }

    /// <summary>Whether the server may still say in time which version it needs.</summary>
    bool IsChecking => versionCheck is { IsRunning: true } && Clock.Unscaled < checkUntil;

    IEnumerator<Wait> SignInOnceChecked()
    {
        yield return Wait.Until(() => !IsChecking);
        if (!failedVersion) OnLoginPressed();
    }

    bool IsAsking => IsChecking || webCom is { IsRunning: true };

    void ShowAsking()
    {
        if (asking is not { IsRunning: true }) asking = Run(TellToWait());
    }

    IEnumerator<Wait> TellToWait()
    {
        yield return Wait.RealSeconds(Patience);
        if (!IsAsking || enterText is not { Text: var usual }) yield break;
        try
        {
            enterText.Text = "One moment ...";
            yield return Wait.Until(() => !IsAsking);
        }
        finally { enterText.Text = usual; }
    }

    protected override void OnUpdate()
    {
        if (ErrorMessage != LastErrorMessage)
        {
            if (ErrorMessage.Contains("cache", StringComparison.OrdinalIgnoreCase)) ErrorText.Text = ErrorMessage;
            else if (ErrorMessage != "") PopUpError(ErrorMessage);
            LastErrorMessage = ErrorMessage;
        }
        if (loginTime > 0) loginTime -= Clock.Delta;
        bool hasKeys = Object.Get<UIScreenKeys>() is { HasKeys: true };
        // Behind a message there may have been a button, which takes no letters.
        if (hasKeys && !hadKeys && LastUsedInputDevice.IsKeyboardMouse && TextInput.Active == null)
            (InputUserName.Text == "" ? InputUserName : InputPassword).Activate();
        hadKeys = hasKeys;
        if (hasKeys && InputManager.KeyPressedThisFrame(Key.Tab)) GoTo(AfterTab());
        bool enter = hasKeys && UiEvents.Selected?.Get<Button>() == null && InputManager.KeyPressedThisFrame(Key.Enter);
        if (enter && !enterPressed)
        {
            AudioManager.Play(UIButtonSound.ButtonSoundName);
            OnLoginPressed();
        }
        enterPressed = enter && !enterPressed;
    }

    /// <summary>Shows an error at once.</summary>
    public void OnError(string message)
    {
        LastErrorMessage = ErrorMessage = message;
        Transform.Position = default;
        UIMessageBox.ShowError(message);
    }

    /// <summary>Stores an error to show it in the next frame.</summary>
    public void SetError(string message) => ErrorMessage = message;

    public void PopUpError(string message)
    {
        _ = message;
        UIMessageBox.ShowError(ErrorMessage);
        loginTime = 1;
    }

    [Bindable]
    public void clearCache()
    {
        ErrorMessage = ClearCache.Clear() ? "Cache Cleared Successfully" : "Error Clearing Cache";
        Log.Info(ErrorMessage);
    }

    [Bindable]
    public void CreatePressed()
    {
        if (!IsOutOfDate()) StateManager.ChangeState("CharCreate");
    }

    [Bindable] public void ForgotPasswordPressed() => Desktop.Open(Main.AccountService + "Login/Forgot");

    [Bindable]
    public void OpenMiniOptions()
    {
        if (!miniOptionsInstance.IsAlive()) miniOptionsInstance = miniOptions.Instantiate(Transform);
    }

    [Bindable]
    public void OpenOptions()
    {
        if (OptionsInstance.IsAlive()) return;
        OptionsInstance = Options.Instantiate(Transform);
        OptionsInstance.Transform.Scale = new(0.9f, 0.9f, 1);
        OptionsInstance.Get<UIOptionsManager>()?.SetFrontEndMode();
    }

    protected override void OnDisabled()
    {
        if (webCom != null) webCom.onError -= SetError;
    }
}
