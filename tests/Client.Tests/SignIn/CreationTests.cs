using Everglow.Assets;
using Everglow.Core;
using Everglow.Engine.Core;
using Everglow.Engine.Platform;
using Everglow.Engine.Scene;
using Everglow.Engine.Ui;
using Everglow.Entities;
using Everglow.Figures;
using Everglow.Input;
using Everglow.SignIn;
using Everglow.Ui;

namespace Everglow.Client.Tests.SignIn;

/// <summary>Creating a hero, with everything that may go wrong.</summary>
public sealed class CreationTests : IDisposable
{
    readonly GameRun game = new();

    public void Dispose()
    {
        UILogin.AutoLogin = false;
        Store.IsKept = false;
        game.Dispose();
    }

    static CharCreateState Book => Scenes.First<CharCreateState>()!;
    static string? Shown => UIMessageBox.instance is { IsOpen: true } box ? box.TextMessage.Text : null;
    static bool IsThere =>
        Scenes.First<CharCreateState>() is { } book && !UIManager.IsAnyShown
            && book.CharacterParent.Object.GetBelow<CustomizableCharacter>() != null;

    void Open()
    {
        game.Until(() => Scenes.First<UILogin>() != null, "the login");
        game.Do(() => Scenes.First<UILogin>()!.CreatePressed());
    }

    void OpenPage(string name = "Maren")
    {
        Open();
        game.Until(() => IsThere, "the figure");
        game.Do(() => Book.userInputField.Text = name);
    }

    void ExpectMessage(string text)
    {
        game.Until(() => Shown?.Contains(text) == true, $"'{text}' in place of '{Shown}'");
        game.Do(() => UIMessageBox.instance!.ClickOkay());
        game.Frames(3);
    }

    void Change(string what, string members) => game.Trouble("change=" + Uri.EscapeDataString($$"""{"{{what}}":{{members}}}"""));

    static void Choose(DateOfBirth birth, int day, string month, int year)
    {
        birth.DayDropdown.Value = day - 1;
        birth.YearDropdown.Value = birth.YearDropdown.Options.FindIndex(it => it.Text == year.ToString());
        birth.MonthDropdown.Value = birth.MonthDropdown.Options.FindIndex(it => it.Text == month);
    }

    void FillAccount(string password = "soup1234", string again = "soup1234", int day = 5) => game.Do(() =>
    {
        var account = Book.windowAccountCreate;
        (account.inputEmail.Text, account.inputPassword.Text, account.inputPasswordRetype.Text) = ("maren@lamps.example", password, again);
        Choose(account.DOB, day, "Feb", 2001);
    });

    [Theory]
    [InlineData("archives=missing&archivename=characters")]
    [InlineData("archives=broken&archivename=guardcoat")]
    [InlineData("change={\"classes\":{\"items\":[{\"Name\":\"Bard\"}]}}")]
    [InlineData("change={\"classes\":{\"items\":null,\"character_bundle\":null}}")]
    public void Without_outfits_or_a_figure_the_player_gets_a_message_on_the_login_screen(string trouble)
    {
        game.Expect("404", "could not be loaded", "cannot be used", "names no file");
        game.Trouble(trouble);
        Open();
        ExpectMessage("cannot be fetched");
        Assert.Equal("Login", GameRun.State);
    }

    [Fact]
    public void Other_missing_parts_only_reduce_the_choice()
    {
        game.Expect("404");
        game.Trouble("archives=missing&archivename=scholargown");
        OpenPage();
        Assert.Equal("Hearthguard", Book.classNameText.Text);
        bool CanBeChosen(int badge) => Book.classesBadges[badge].Object.Get<Button>()!.Interactable;
        game.Until(() => CanBeChosen(1) && CanBeChosen(3) && !CanBeChosen(2), "all classes but the one without clothes");
        for (int classes = 3; classes > 0; classes--) game.Do(Book.IncClass);
        Assert.Equal("Hearthguard", Book.classNameText.Text);
        Assert.Equal([true, true, false, true], Enumerable.Range(0, 4).Select(CanBeChosen));
        // The hair styles that the screen selects first do not exist here.
        foreach (var (gender, first) in new[] { (1, "Ponytail"), (0, "Tousled") })
        {
            game.Do(() => Book.SetSelectedGender(gender));
            game.Until(() => Book.hairNameText.Text == first, first);
            game.Do(Book.DecHair);
            Assert.NotEqual(first, Book.hairNameText.Text);
            game.Do(Book.IncHair);
        }
    }

    [Fact]
    public void Hair_that_does_not_load_gives_way_to_the_next()
    {
        game.Expect("404");
        game.Trouble("archives=missing&archivename=hair/ponytail");
        game.Until(() => Scenes.First<UILogin>() != null, "the login");
        List<HairInfo>? hairs = null;
        game.Do(async () => hairs = (await CharCreateHairAndItems.Load()).hairs);
        game.Until(() => hairs != null, "the hair to choose from");
        // Whoever begins as a woman gets the first hair that is there, so the next one is there already.
        using var braid = new AssetBundleLoader(hairs!.Find(static hair => hair.Name == "Braid")!.Bundle);
        var load = braid.LoadAsync();
        game.Until(() => load.IsCompleted, "the braid");
        Assert.NotNull(braid.getGameObject("HelmGO"));
        OpenPage();
        game.Do(() => Book.SetSelectedGender(1));
        game.Until(() => Book.hairNameText.Text == "Braid", "the next hair");
    }

    [Fact]
    public void The_classes_and_their_names_are_those_that_the_server_gives()
    {
        Change("classes", """{"items":[{},{},{"Name":"Bard"}],"titles":{"Rogue":"Cutpurse","Healer":"Healer"}}""");
        OpenPage();
        game.Until(() => new[] { 1, 3 }.All(badge => Book.classesBadges[badge].Object.Get<Button>()!.Interactable), "the clothes");
        Assert.Equal(["Warrior", "Rogue", "Healer"], Book.classesBadges.Where(badge => badge.Object.IsActive).Select(badge => badge.label));
        var names = new List<string>();
        for (int classes = 3; classes > 0; classes--)
        {
            game.Do(Book.DecClass);
            names.Add(Book.classNameText.Text);
        }
        Assert.Equal(["Healer", "Cutpurse", "Hearthguard"], names);
    }

    [Fact]
    public void Answers_after_the_player_went_back_change_nothing()
    {
        game.Trouble("delay=400");
        Open();
        var book = Book;
        game.Do(() => UILoader.Instance!.ResetButtonPressed());
        game.Until(() => GameRun.State == "Login", "the sign-in");
        game.Do(() => UIMessageBox.ShowError("Still here"));
        // Who asks later gets the answer later.
        Task? later = null;
        game.Do(() => later = CharCreateHairAndItems.Load());
        game.Until(() => later!.IsCompleted, "the late answers");
        game.Frames(20);
        Assert.Equal(("Login", "Still here"), (GameRun.State, Shown));
        Assert.Empty(book.CharacterParent.Children);
    }

    [Theory]
    [InlineData("abc", false)]
    [InlineData("12345", false)]
    [InlineData("-123", false)]
    [InlineData("Badminton", false)]
    [InlineData("Staffy", false)]
    [InlineData("Аdmin Rowan", false)]
    [InlineData("lamps.gg/abc", false)]
    [InlineData("Ro\u200D\u200Dw", false)]
    [InlineData("Maren", true)]
    [InlineData("Zoé Łucja", true)]
    [InlineData("Cassandra Grass", true)]
    public void Names_are_checked_while_they_are_typed(string name, bool isFine) =>
        Assert.Equal(isFine, CharCreateState.ProblemOf(name) == null);

    [Fact]
    public void After_a_refused_name_the_player_can_type_another_one_at_once()
    {
        OpenPage("Rosa");
        game.Do(() => Book.userInputField.Text = "Ro");
        game.Do(() => UiEvents.Selected = Book.step1PrimaryButton.Object);
        game.Do(Book.TryShowAccount);
        ExpectMessage("at least 4 letters");
        Assert.True(Book.userInputField.IsEditing);
    }

    [Fact]
    public void On_a_slow_connection_a_name_is_checked_and_not_refused()
    {
        OpenPage("Rowan");
        var taken = new WebCom().SendData(new WebComData { URI = Main.WebApiURL + "login/noweverglow", Payload = [new("user", "Rowan")] });
        game.Until(() => taken.IsCompleted, "an account of that name");
        game.Trouble("delay=2500");
        game.Do(Book.TryShowAccount);
        ExpectMessage("That name is taken");
        game.Do(() => Book.userInputField.Text = "Maren");
        game.Do(Book.TryShowAccount);
        game.Until(() => Book.accountWindow.IsActive || Shown != null, "the account page");
        Assert.Null(Shown);
    }

    [Fact]
    public void Every_refusal_shows_its_reason_and_keeps_the_typed_text()
    {
        game.Expect("Webrequest error", "left out");
        OpenPage("Maren ");
        game.Do(Book.TryShowAccount);
        game.Until(() => Book.accountWindow.IsActive, "the account page");
        FillAccount(day: 31);
        game.Do(Book.sendCreate);
        ExpectMessage("That day does not exist");
        FillAccount(again: "soup1235");
        game.Do(Book.sendCreate);
        ExpectMessage("same password twice");
        FillAccount();
        string service = Main.AccountService;
        Main.AccountService = "http://127.0.0.1:9/";
        game.Do(Book.sendCreate);
        ExpectMessage("The server cannot be reached. Please check whether you are online");
        Main.AccountService = service;
        Change("signup", """{"status":[7]}""");
        game.Do(Book.sendCreate);
        ExpectMessage("Invalid Response");
        Change("signup", """{"status":"error","msg":"Come back after tea."}""");
        game.Do(Book.BackPressed);
        game.Do(() => Book.userInputField.Text = "Corvin");
        game.Do(Book.TryShowAccount);
        game.Until(() => Book.accountWindow.IsActive, "the account page again");
        game.Do(Book.sendCreate);
        ExpectMessage("Come back after tea.");
        var account = Book.windowAccountCreate;
        Assert.Equal(("maren@lamps.example", "soup1234", "Feb 5 2001"), (account.GetEmail(), account.GetPassword(), account.DOB.GetDOB()));
    }

    [Fact]
    public void A_new_hero_is_signed_in_automatically_and_the_next_one_starts_with_an_empty_form()
    {
        OpenPage(" Maren ");
        game.Do(() => Book.SetClassFromBadge("Rogue"));
        game.Do(Book.TryShowAccount);
        game.Until(() => Book.accountWindow.IsActive, "the account page");
        FillAccount();
        game.Do(Book.sendCreate);
        game.Do(Book.sendCreate);
        game.Until(() => Book.windowCreateSuccess.IsActive, "the welcome");
        Assert.Null(Shown);
        game.Do(Book.SuccessGoPlay);
        game.Until(() => GameRun.State == "CharSelect", "the hero");
        var hero = SessionState.LoginData!.account!.chars![0];
        Assert.Equal(("Maren", "Farlight"), (hero.Name, hero.sClass));

        game.Do(() => Scenes.First<CharacterSelect>()!.GoBack());
        game.Do(() => Scenes.First<UILogin>()!.CreatePressed());
        game.Until(() => IsThere, "the figure");
        Assert.Equal(("", ""), (Book.userInputField.Text, Book.windowAccountCreate.GetPassword()));
        game.Do(Book.BackPressed);
        Assert.Equal("Login", GameRun.State);
    }

    void EnterAsGuest()
    {
        OpenPage("Pippa");
        game.Do(Book.TryShowAccountGuest);
        game.Do(Book.TryShowAccountGuest);
        game.Until(() => GameRun.State == "CharSelect", "the hero");
        game.Do(() => Scenes.First<CharacterSelect>()!.GoPlay());
        game.Until(() => Scenes.Find("FootprintRing") != null, "the town");
    }

    [Fact]
    public void Who_comes_back_finds_the_colours_that_he_has_chosen()
    {
        OpenPage();
        game.Do(() =>
        {
            Book.ShowColorPicker("hair");
            Book.ColorSelector.ClickedColor(Color.Black);
        });
        game.Do(() => Book.Leave());
        game.Until(() => GameRun.State == "Login", "the login");
        OpenPage();
        Assert.Equal(Color.Black, Book.HairColorIcon.Color);
    }

    [Fact]
    public void A_guest_whose_sign_up_worked_without_an_answer_plays_all_the_same()
    {
        Change("signup", """{"status":""}""");
        EnterAsGuest();
    }

    [Fact]
    public void A_guest_comes_back_without_a_password_after_somebody_else_has_played()
    {
        Store.IsKept = true;
        EnterAsGuest();
        if (!OperatingSystem.IsWindows())
            Assert.Equal("700", Convert.ToString((int)File.GetUnixFileMode(Path.Combine(Folders.Data, "secrets")), 8));
        UILogin.Remember("Rowan", "lantern");
        game.Do(() => StateManager.ChangeState("Login"));
        var screen = Scenes.First<UILogin>()!;
        ServerStore.SetText("login_user", "Pippa");
        game.Do(screen.setText);
        Assert.Equal(ServerStore.GuestKey("Pippa"), screen.InputPassword.Text);
        game.Do(() => (screen.InputUserName.Text, screen.InputPassword.Text) = ("pippa", ""));
        game.Do(screen.OnLoginPressed);
        game.Until(() => GameRun.State == "CharSelect", "the hero");
        Assert.Equal("Pippa", SessionState.LoginData!.account!.chars![0].Name);
    }

    [Fact]
    public void Where_nothing_can_be_kept_a_guest_is_warned_before_he_begins()
    {
        Store.IsKept = true;
        File.WriteAllText(Path.Combine(Folders.Data, "secrets"), "");
        OpenPage("Pippa");
        game.Do(Book.TryShowAccountGuest);
        game.Until(() => UIConfirmation.instance != null, "the question");
        Assert.Contains("a guest's hero is lost", UIConfirmation.instance!.textMessage.Text);
        game.Do(UIConfirmation.instance.ClickYes);
        game.Until(() => Book.accountWindow.IsActive, "the account page");
    }

    [Fact]
    public void A_guest_whose_sign_up_worked_unheard_gets_in_later_and_until_then_the_last_account_stays_remembered()
    {
        game.Expect("Webrequest error");
        UILogin.Remember("Rowan", "lantern");
        Change("signup", """{"status":""}""");
        game.Trouble("status=500");
        OpenPage("Pippa");
        game.Do(Book.TryShowAccountGuest);
        ExpectMessage("try the same name again");
        Assert.Equal("lantern", ServerStore.GetSecret("login_pass"));
        game.Trouble("off=1");
        game.Do(Book.TryShowAccountGuest);
        game.Until(() => GameRun.State == "CharSelect", "the hero");
        Assert.Equal("Pippa", SessionState.LoginData!.account!.chars![0].Name);
    }

    [Fact]
    public void A_guest_can_create_an_account_once()
    {
        EnterAsGuest();
        game.Do(() => UIManager.ChangeState("GuestUpgrade"));
        game.Until(() => Scenes.First<UIGuestUpgrade>() != null, "the form");
        var form = Scenes.First<UIGuestUpgrade>()!;
        var marks = new[] { form.RequiredFieldEmail, form.RequiredFieldPass, form.RequiredFieldPassMatch, form.RequiredFieldDOB,
            form.RequiredFieldAgree };
        void ExpectMark(SceneObject? mark)
        {
            game.Do(form.SubmitClick);
            Assert.Equal(marks.Select(it => it == mark), marks.Select(it => it.IsActive));
        }
        ExpectMark(form.RequiredFieldEmail);
        form.userEmailField.Text = "pippa@lamps.example";
        ExpectMark(form.RequiredFieldPass);
        (form.userPassField.Text, form.userPassMatchField.Text) = ("Lantern", "lantern");
        ExpectMark(form.RequiredFieldPassMatch);
        form.userPassMatchField.Text = "Lantern";
        ExpectMark(form.RequiredFieldDOB);
        Choose(form.windowAccountCreate.DOB, 31, "Feb", 2001);
        ExpectMark(form.RequiredFieldDOB);
        Choose(form.windowAccountCreate.DOB, 5, "Jan", 2001);
        ExpectMark(form.RequiredFieldAgree);

        // Without an answer the form is kept and shows an error.
        form.agreeToggle.IsOn = true;
        string service = Main.AccountService;
        Main.AccountService = "http://127.0.0.1:9/";
        ExpectMark(null);
        game.Until(() => form.problemText.Text != "", "the reason");
        Main.AccountService = service;

        game.Do(() =>
        {
            form.SubmitClick();
            form.SubmitClick();
        });
        game.Until(() => form.windowCreateSuccess.IsActive, "the account");
        game.Frames(30);
        Assert.Null(Shown);
        Assert.Equal((false, "pippa@lamps.example"), (Entity.myPlayerData.Info!.IsGuest, Entity.myPlayerData.Info.Email));
        Assert.Equal(("Lantern", ""), (ServerStore.GetSecret("login_pass"), ServerStore.GuestKey("Pippa")));
        game.Do(form.CloseClick);
        game.Until(() => InputManager.InputEnabled, "the way to be free");
    }

    [Fact]
    public void A_refused_upgrade_shows_its_reason()
    {
        EnterAsGuest();
        Change("register", """{"success":false,"message":"No ink left."}""");
        game.Until(() => InputManager.InputEnabled, "the way to be free");
        game.Do(() => UIManager.ChangeState("GuestUpgrade"));
        game.Until(() => Scenes.First<UIGuestUpgrade>() != null, "the form");
        var form = Scenes.First<UIGuestUpgrade>()!;
        form.userEmailField.Text = "a@b.example";
        form.userPassField.Text = "lantern";
        form.userPassMatchField.Text = "lantern";
        form.agreeToggle.IsOn = true;
        Choose(form.windowAccountCreate.DOB, 5, "Jan", 2001);
        game.Do(form.SubmitClick);
        ExpectMessage("No ink left.");
        Assert.True(Entity.myPlayerData.Info!.IsGuest);
    }
}
