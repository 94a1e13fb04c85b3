using Everglow.Engine.Text;
using Everglow.Engine.Ui;
using Everglow.Entities;
using Everglow.Social;
using Everglow.Ui;

namespace Everglow.SignIn;

/// <summary>The hero's name, and the sign-up for an account.</summary>
public sealed partial class CharCreateState
{
    static readonly string[] forbiddenWords = ["admin", "moderator", "staff"];

    /// <summary>The account service's answer to a sign-up.</summary>
    public sealed class APICreateResponse
    {
        public string? status;
        public string? msg;
        public string? email;
        public int userid;
    }

    [Required] public TextInput userInputField = null!;
    [Required] public TextLabel playerNameText = null!;
    [Required] public SceneObject invalidNameMark = null!;
    /// <summary>Shows what is wrong with the name.</summary>
    [Required] public TextLabel invalidNameText = null!;
    [Required] public WindowAccountCreation windowAccountCreate = null!;
    public Color validUserNameColor = Color.Black, invalidUserNameColor = Color.Black;

    string EnteredUserName = "", userNamePlaceholder = "";
    string? nameProblem = ProblemOf("");

    [Bindable]
    public void UpdatedUserName(string input)
    {
        EnteredUserName = input.Trim();
        playerNameText.Text = EnteredUserName == "" ? userNamePlaceholder : EnteredUserName;
        ShowProblem(ProblemOf(EnteredUserName));
    }

    void ShowProblem(string? problem)
    {
        nameProblem = problem;
        invalidNameMark.IsActive = problem != null;
        invalidNameText.Text = problem ?? "";
        if (userInputField.Label != null) userInputField.Label.Color = problem == null ? validUserNameColor : invalidUserNameColor;
    }

    /// <summary>Why a name is not allowed, as far as the client can tell; or null.</summary>
    public static string? ProblemOf(string name)
    {
        if (name == "") return "Your hero needs a name.";
        string seen = SeenText.Of(name), shapes = SeenText.Shapes(seen);
        if (seen.Length < 4) return "It needs at least 4 letters.";
        if (int.TryParse(name, NumberStyles.Integer, null, out _)) return "A number is no name.";
        if (Array.Find(forbiddenWords, word => shapes.Contains(word, StringComparison.OrdinalIgnoreCase)) is { } kept)
            return $"Nobody may have \"{kept}\" in a name.";
        if (ChatFilter.BlockedReason(name) != null) return "The chat would not let it pass.";
        if (ChatFilter.IsRude(name)) return "Somebody could take it badly.";
        return SeenText.TurnedOver(name).Select(ProblemOf).FirstOrDefault(static problem => problem != null);
    }

    /// <summary>Opens the account page, if the name is free.</summary>
    [Bindable] public void TryShowAccount() => CheckName(false);
    /// <summary>Starts the game as a guest, if the name is free.</summary>
    [Bindable] public void TryShowAccountGuest() => CheckName(true);

    void CheckName(bool asGuest)
    {
        if (busy) return;
        if (nameProblem != null) RefuseName("Invalid username\n" + nameProblem);
        else Run(ValidateNameOnServer(EnteredUserName, asGuest));
    }

    IEnumerator<Wait> ValidateNameOnServer(string name, bool asGuest)
    {
        SetBusy(true);
        // On a slow connection this takes a while; the request itself gives up when there is none.
        var answer = new WebCom().SendData(new WebComData { URI = Main.WebApiURL + "Login/NewUserValidateName",
            Payload = [new("name", name)] });
        yield return Wait.For(answer);
        string text = answer.Result.receivedText.Trim().ToLowerInvariant();
        // He comes back, or an earlier sign-up has worked without an answer.
        if (asGuest && text is not ("" or "success") && ServerStore.GuestKey(name) is { Length: > 0 } key)
        {
            var isHis = CanSignIn(name, key);
            yield return Wait.For(isHis);
            if (isHis.Result)
            {
                SetBusy(false);
                showSuccess(name, key, true);
                yield break;
            }
        }
        SetBusy(false);
        if (text == "success")
        {
            playerNameText.Text = name;
            if (asGuest) sendGuest(name);
            else showAccount();
        }
        else if (text == "") showMessage(answer.Result.Error ?? "Invalid Response", "Error");
        else
        {
            if (text.StartsWith("error", StringComparison.Ordinal) && text.IndexOf(':') is >= 0 and var colon)
                text = text[(colon + 1)..].TrimStart();
            ShowProblem(Util.UppercaseFirst(text));
            RefuseName(nameProblem!);
        }
    }

    /// <summary>After the message the player can type another name at once.</summary>
    void RefuseName(string message)
    {
        defaults.Begin(userInputField);
        showMessage(message, "Error");
    }

    /// <summary>Signs up with the data of the account page.</summary>
    [Bindable]
    public void sendCreate()
    {
        if (busy) return;
        var account = windowAccountCreate;
        if (account.DOB.Date is not { } birth) showMessage("That day does not exist. Please look at your date of birth again.", "Error");
        else SignUp(account.GetUsername(), account.GetPassword(), account.GetEmail(), Util.GetAge(birth), birth, false);
    }

    void sendGuest(string name)
    {
        var today = DateTime.Now;
        var birth = Util.ParseDate($"{today.Month}-{today.Day}-{today.Year - 10}");
        string key = Util.RandomString(8);
        void Play() => SignUp(name, key, "guest", 10, birth, true);
        if (ServerStore.KeepGuestKey(name, key)) Play();
        else UIConfirmation.Ask("Keep your hero", "Nothing can be saved here, so a guest's hero is lost when you close the game. "
            + "Would you like to create an account?", "Yes", showAccount, "No", Play);
    }

    async void SignUp(string name, string password, string email, int age, DateTime birth, bool asGuest)
    {
        if (HairNumber is not { } hair)
        {
            showMessage("There is no hair to be had right now. Please go back and try again.", "Error");
            return;
        }
        int classID = selectedClassName switch { "Mage" => 3, "Rogue" => 4, "Healer" => 5, _ => 2 };
        Log.Info($"class id: {classID}");
        Log.Info("class name: " + selectedClassName);
        static string Number(int value) => value.ToString();
        static string Paint(Color color) => Number(Util.ColorToInt(color));
        // Blocks the screen until the answer arrives: if the player left now, the hero's password would be lost.
        SetBusy(true);
        int mine = visit;
        var reply = await new WebCom().SendData(new WebComData
        {
            URI = Main.AccountService + "GameSignup/Morv",
            Payload =
            [
                new("UU", name), new("PP", password), new("EE", email), new("email", email), new("intAge", Number(age)),
                new("ClassID", Number(classID)), new("Gender", CurrentGender), new("HairID", Number(hair)),
                new("ColorHair", Paint(selectedHairColor)), new("ColorSkin", Paint(selectedSkinColor)),
                new("ColorEye", Paint(selectedEyeColor)), new("DOB", birth.ToString("MM/dd/yyyy HH:mm:ss")), new("OptIn", "1"),
                new("BitConfirm", "0"), new("RefID", ""), new("Source", "ORGANIC"), new("XSource", ""), new("XToken", ""),
                new("Captcha", Util.RandomString(32)), new("End", "true"),
            ],
        });
        var answer = reply.Error == null ? reply.Read<APICreateResponse>() : null;
        bool isUnknown = string.IsNullOrEmpty(answer?.status);
        bool exists = isUnknown ? asGuest && await CanSignIn(name, password)
            : string.Equals(answer!.status, "success", StringComparison.OrdinalIgnoreCase);
        // The hero does not exist, or has a password that the player has chosen.
        if (!isUnknown && exists != asGuest) ServerStore.KeepGuestKey(name, "");
        if (mine != visit) return;
        SetBusy(false);
        // The whole answer is not logged: a service may send the form back, with the password.
        Log.Info($"[CharCreate] onWebDataReceived: {answer?.status} {answer?.msg}");
        if (exists) showSuccess(name, password, asGuest);
        else if (isUnknown)
            showMessage($"{reply.Error ?? "Invalid Response"}\nYour hero may exist already. "
                + $"Please try {(asGuest ? "the same name again" : "to sign in first")}.", "Error");
        else
        {
            if (!asGuest && password == "") defaults.Begin(windowAccountCreate.inputPassword);
            showMessage(string.IsNullOrEmpty(answer!.msg) ? "Invalid Response" : answer.msg, "Error");
        }
    }

    /// <summary>Whether a sign-up without an answer has made the hero.</summary>
    static async Task<bool> CanSignIn(string name, string password) =>
        (await new WebCom { Answer = typeof(LoginData) }.SendData(UILoginActions.SignIn(name, password)))
            .Read<LoginData>() is { bSuccess: true };

    /// <summary>The chosen hair, even if none could be loaded.</summary>
    int? HairNumber => hairOptions.Selected(CurrentGender)?.ID;

    void showSuccess(string name, string password, bool asGuest)
    {
        UILogin.SignInAs(name, password);
        if (asGuest) UIManager.ChangeState("Login");
        else Open(windowCreateSuccess, successButton);
    }

    [Bindable] public void SuccessGoPlay() => StateManager.ChangeState("Login");
}
