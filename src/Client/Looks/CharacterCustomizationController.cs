using Everglow.Engine.Animation;
using Everglow.Engine.Text;
using Everglow.Engine.Ui;
using Everglow.Entities;
using Everglow.Figures;
using Everglow.Input;
using Everglow.Ui;

namespace Everglow.Looks;

/// <summary>The mirror: hair and colours change on a copy of the hero, and on himself when the server has agreed.</summary>
[Window("UI/CharacterCustomizationCanvas")]
public sealed class CharacterCustomizationController : UIWindow
{
    public enum Tab { Character, Armor }

    [Required] public MirrorFigure figure = null!;
    /// <summary>What the list of colours takes the place of.</summary>
    [Required] public SceneObject[] colorPickerHideTargets = [];
    [Required] public SceneObject characterTabContent = null!, armorTabContent = null!;
    [Required] public Animator characterTabAnimator = null!, armorTabAnimator = null!;
    [Required] public SelectableOptionButton genderMaleButton = null!, genderFemaleButton = null!;
    [Required] public TextLabel hairNameText = null!;
    [Required] public SceneObject colorWindow = null!;
    [Required] public UICharColorList colorList = null!;
    /// <summary>The colours and their names, in the order of <see cref="CharColorCategory"/>.</summary>
    public Image[] colorImages = [];
    public TextLabel[] colorNames = [];
    [Required] public CanvasGroup canvasGroup = null!;
    /// <summary>Leads a controller, or the arrow keys, over everything but the list of colours.</summary>
    [Required] public UIGamepadNav nav = null!;
    public string cancelConfirmMessage = "Cancel changes?", saveConfirmMessage = "Apply changes?";
    public string originalColorLabel = "Original color", confirmYesText = "Yes", confirmNoText = "No";

    internal readonly HairOptions hairs = new();
    readonly List<HairInfo> shopHairs = [], baseHairs = [];
    HairInfo? originalHair;
    Color[] originalColors = [], pendingColors = [];
    string currentGender = "M";

    /// <summary>Opens the mirror, unless the player does something else by now.</summary>
    /// <param name="shop">Hair that is offered here before that of new heroes.</param>
    /// <remarks>In the next frame: a quick server answers while the talk that led here is still closing.</remarks>
    internal static void OpenAsOverlay(List<HairInfo> shop) => Host.Current.Post(() =>
    {
        if (GameWindows.Find<CharacterCustomizationController>() == null && !InputManager.PlayerMayAct()) return;
        GameWindows.Open<CharacterCustomizationController>()?.InjectShopHairs(shop);
    });

    protected override void OnEnabled()
    {
        base.OnEnabled();
        this.Hold(Held.Screen | Held.Windows | Held.People | Held.Things);
        Hear(GameInput.Steering, static input => input.LeadThroughOneWindow());
        Hear(figure.Dressed, Refresh);
        Hear(figure.Failed, () =>
        {
            closeClick();
            UIMessageBox.ShowError("The mirror is blind right now. Please try again later.");
        });
        colorList.OnSelectedColor += SelectedColor;
        if (Entity.mainPlayer is { } player) Begin(player);
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        colorList.OnSelectedColor -= SelectedColor;
    }

    void Begin(Player player)
    {
        var look = player.customization ?? new();
        var (skin, hair, eyes, armor, trim, accessory) = look.GetArmorColor();
        originalColors = [hair, skin, eyes, armor, trim, accessory];
        pendingColors = [.. originalColors];
        currentGender = player.GetGenderString();
        if (look.HairBundle is { } hairBundle)
            originalHair = new() { ID = look.HairID, Name = look.HairName, Gender = currentGender, Bundle = hairBundle };
        hairNameText.Text = "Loading Hair Shop...";
        figure.Show(player);
        UpdateGenderButtons();
        ApplyTabUIState(Tab.Character);
        FetchHairs();
    }

    /// <summary>Without an answer there is only the hair of the shop, if any, and the player's own.</summary>
    async void FetchHairs()
    {
        var known = await CharCreateHairAndItems.Load();
        if (!this.IsAlive()) return;
        baseHairs.AddRange(known.hairs);
        Offer();
    }

    public void InjectShopHairs(List<HairInfo> list)
    {
        if (list.Count == 0) return;
        shopHairs.InsertRange(0, list);
        Offer();
    }

    /// <summary>The player's own hair is the first one.</summary>
    void Offer()
    {
        List<HairInfo> all = [.. shopHairs, .. baseHairs];
        if (originalHair != null) all.Insert(0, originalHair);
        hairs.Offer(all);
        foreach (var hair in hairs.All) Fetch(hair);
        ShowHairName();
    }

    /// <summary>Puts hair on as soon as it comes, if it is still selected then, and takes the next one if it cannot be had.</summary>
    async void Fetch(HairInfo hair)
    {
        var look = await hairs.Fetch(hair);
        string gender = hair.Gender ?? "";
        if (!this.IsAlive() || hairs.Selected(gender)?.ID != hair.ID) return;
        if (look == null && hair != originalHair) hairs.Step(gender, 1);
        ApplyCurrentHairToClone();
    }

    void ShowHairName()
    {
        var hair = hairs.Selected(currentGender);
        hairNameText.Text = hair == null ? "none" : hair.ID == originalHair?.ID ? "Original Hair" : hair.Name ?? "";
    }

    [Bindable] public void IncHair() => StepHair(1);
    [Bindable] public void DecHair() => StepHair(-1);

    void StepHair(int by)
    {
        hairs.Step(currentGender, by);
        ApplyCurrentHairToClone();
    }

    void ApplyCurrentHairToClone()
    {
        if (!hairs.All.Any()) return;              // the list is still loading
        ShowHairName();
        if (hairs.Selected(currentGender) is { } hair) figure.Wear(hair, hairs.LookOf(hair));
    }

    /// <summary>Shows the colours and the hair that were chosen while the figure was being dressed.</summary>
    void Refresh()
    {
        ShowColors();
        if (hairs.LookOf(hairs.Selected(currentGender)) != null) ApplyCurrentHairToClone();
    }

    /// <summary>Shows the hero as a man or a woman.</summary>
    [Bindable]
    public void SetGender(int index)
    {
        string gender = index == 0 ? "M" : "F";
        if (gender == currentGender) return;
        currentGender = gender;
        UpdateGenderButtons();
        ApplyCurrentHairToClone();
        figure.ChangeGender(gender);
    }

    void UpdateGenderButtons()
    {
        genderMaleButton.SetSelected(currentGender == "M");
        genderFemaleButton.SetSelected(currentGender == "F");
    }

    [Bindable] public void ShowCharacterTab() => ApplyTabUIState(Tab.Character);
    [Bindable] public void ShowArmorTab() => ApplyTabUIState(Tab.Armor);

    /// <summary>The armour is shown with its helmet, the character without.</summary>
    void ApplyTabUIState(Tab tab)
    {
        characterTabContent.IsActive = tab == Tab.Character;
        armorTabContent.IsActive = tab == Tab.Armor;
        characterTabAnimator.SetBool("forceSelected", tab == Tab.Character);
        armorTabAnimator.SetBool("forceSelected", tab == Tab.Armor);
        nav.OpenTab = (int)tab;
        figure.ReloadCloneHead(tab == Tab.Armor);
    }

    void ShowColors()
    {
        for (int i = 0; i < pendingColors.Length; i++)
        {
            var color = colorImages[i].Color = pendingColors[i];
            bool isOriginal = color == originalColors[i];
            colorNames[i].Text = isOriginal ? originalColorLabel : UICharColorList.GetColorName(color, (CharColorCategory)i);
        }
        figure.Recolor(new(pendingColors[1], pendingColors[0], pendingColors[2], pendingColors[3], pendingColors[4], pendingColors[5]));
    }

    /// <summary>Opens the colours for "hair", "skin", "eyes", "base", "trim" or "accessory".</summary>
    [Bindable]
    public void ShowColorPicker(string mode)
    {
        colorList.currentCategory = Enum.Parse<CharColorCategory>(mode, true);
        colorList.InstantiateColors();
        // Keys and controllers return to the row that they came from.
        var row = colorImages[(int)colorList.currentCategory].Object.GetAbove<Button>();
        nav.defaultSelection = GameInput.LeadsWindows ? row?.Object : null;
        ShowColorWindow(true);
    }

    [Bindable] public void CloseColorPicker() => ShowColorWindow(false);

    void ShowColorWindow(bool on)
    {
        foreach (var part in colorPickerHideTargets) part.IsActive = !on;
        colorWindow.IsActive = on;
    }

    void SelectedColor(Color color)
    {
        pendingColors[(int)colorList.currentCategory] = color;
        ShowColors();
        CloseColorPicker();
    }

    [Bindable] public void ResetCurrentColorToOriginal() => SelectedColor(originalColors[(int)colorList.currentCategory]);

    [Bindable] public void Back() => UIConfirmation.Ask("Confirm", cancelConfirmMessage, confirmYesText, closeClick, confirmNoText);
    [Bindable] public void SaveCustomization() => UIConfirmation.Ask("Confirm", saveConfirmMessage, confirmYesText, DoSave, confirmNoText);

    void DoSave()
    {
        if (!this.IsAlive()) return;
        int[] colors = [.. pendingColors.Select(Util.ColorToInt)];
        var change = new RequestChangeColor(colors[1], colors[2], colors[0], colors[3], colors[4], colors[5], figure.HairID);
        canvasGroup.Interactable = !PendingRequests.Send(change, OnSaveComplete);
    }

    void OnSaveComplete(ResponseChangeColor? answer)
    {
        if (answer == null) UINotify.ShowError(PendingRequests.TryAgain, 6);
        if (this.IsAlive()) closeClick();
    }
}
