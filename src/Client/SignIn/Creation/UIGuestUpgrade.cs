using Everglow.Engine.Platform;
using Everglow.Engine.Text;
using Everglow.Engine.Ui;
using Everglow.Entities;
using Everglow.Input;
using Everglow.Ui;
using Newtonsoft.Json;

namespace Everglow.SignIn;

/// <summary>Turns a guest's hero into one with an account, while he is in the world.</summary>
public sealed class UIGuestUpgrade : Component
{
    sealed record RegisterNowRequest(string email, string pass, string dob, int news);

    sealed class RegisterNowResponse
    {
        public bool success = false;
        public string? message = null;
    }

    [Required] public TextInput userEmailField = null!;
    [Required] public TextInput userPassField = null!;
    [Required] public TextInput userPassMatchField = null!;
    [Required] public WindowAccountCreation windowAccountCreate = null!;
    [Required] public SceneObject windowCreateSuccess = null!;
    [Required] public Button buttonSubmit = null!;
    [Required] public Button buttonDone = null!;
    [Required] public Toggle agreeToggle = null!;
    [Required] public Toggle newsToggle = null!;
    [Required] public SceneObject RequiredFieldEmail = null!;
    [Required] public SceneObject RequiredFieldPass = null!;
    [Required] public SceneObject RequiredFieldPassMatch = null!;
    [Required] public SceneObject RequiredFieldDOB = null!;
    [Required] public SceneObject RequiredFieldAgree = null!;
    /// <summary>Shows the reason of a failure while the form stays open.</summary>
    [Required] public TextLabel problemText = null!;
    [Required] public UIDefaultButton defaults = null!;

    /// <summary>Whether the account service has yet to answer. The player may have closed the form since, and opened it again.</summary>
    [PerVisit] static bool isAsking;

    protected override void OnCreated()
    {
        NativeKeyboardHint.Attach(userEmailField, "E-mail");
        NativeKeyboardHint.Attach(userPassField, "Password");
        NativeKeyboardHint.Attach(userPassMatchField, "Password");
    }

    protected override void OnEnabled()
    {
        GameInput.Instance?.EnableUIMap();
        this.OnCancel(CloseClick, inFront: true);
    }

    protected override void OnDisabled() => GameInput.Instance?.ReturnFromDialog();

    protected override void OnUpdate()
    {
        if (buttonSubmit.Interactable == isAsking) buttonSubmit.Interactable = !isAsking;
    }

    /// <summary>Marks the first missing field.</summary>
    bool CheckFields()
    {
        int age = windowAccountCreate.DOB.Date is { } birth ? Util.GetAge(birth) : 0;
        foreach (var (isMissing, mark) in new[]
        {
            (userEmailField.Text == "", RequiredFieldEmail), (userPassField.Text == "", RequiredFieldPass),
            (userPassMatchField.Text != userPassField.Text, RequiredFieldPassMatch), (age <= 0, RequiredFieldDOB),
            (!agreeToggle.IsOn, RequiredFieldAgree),
        })
        {
            mark.IsActive = isMissing;
            if (isMissing) return false;
        }
        return true;
    }

    [Bindable]
    public async void SubmitClick()
    {
        if (isAsking || !windowAccountCreate.Object.IsActive || !CheckFields()) return;
        if (Entity.mainPlayer is not { } player || Entity.myPlayerData.Info is not { } info
            || SessionState.LoginData?.account is not { } account)
            return;
        var (email, password, birth) = (windowAccountCreate.GetEmail(), windowAccountCreate.GetPassword(),
            windowAccountCreate.DOB.Date!.Value);
        var request = new RegisterNowRequest(email, password, birth.ToString("M-d-yyyy"), newsToggle.IsOn ? 1 : 0);
        string proof = $"Bearer {account.chars?.FirstOrDefault()?.charid ?? 0}:{account.sToken}";
        isAsking = true;
        problemText.Text = "";
        var reply = await Http.PostJson(Main.AccountService + "webapi/Register/Now", JsonConvert.SerializeObject(request), proof);
        isAsking = false;
        if (reply.Error != null) Log.Warning($"the account service cannot be asked: {reply.Error}");
        var answer = Read(reply);
        // The account has been created even if the player has closed the form meanwhile.
        if (answer is { success: true })
        {
            (info.IsGuest, info.Email, info.Age) = (false, email, Util.GetAge(birth));
            ServerStore.KeepGuestKey(player.Name, "");
            // Unless another account is signed in by now.
            if (SessionState.LoginData?.account is not { } present || present == account) UILogin.Remember(player.Name, password);
        }
        if (Scenes.First<UIGuestUpgrade>() is { } form) form.Show(answer, reply.Advice);
    }

    void Show(RegisterNowResponse? answer, string? error)
    {
        if (answer == null) problemText.Text = error ?? "The account service answers nothing that makes sense.";
        else if (answer.success)
        {
            windowAccountCreate.Object.IsActive = false;
            windowCreateSuccess.IsActive = true;
            defaults.Begin(buttonDone);
        }
        else
        {
            CloseClick();
            UIMessageBox.Show("Error",
                string.IsNullOrEmpty(answer.message) ? "The account service gives no reason." : answer.message, "SFX_Error");
        }
    }

    static RegisterNowResponse? Read(HttpReply reply)
    {
        try { return Wire.Read<RegisterNowResponse>(reply.Text); }
        catch (JsonException) { return null; }
    }

    [Bindable]
    public void CloseClick()
    {
        if (UIManager.IsShown("GuestUpgrade")) UIManager.Exit();
    }
}
