using Everglow.Assets;
using Everglow.Engine.Text;
using Everglow.Engine.Ui;
using Everglow.Entities;
using Everglow.Figures;
using Everglow.Looks;
using Everglow.Ui;

namespace Everglow.SignIn;

/// <summary>The appearance of the new hero, and the figure that shows it.</summary>
public sealed partial class CharCreateState
{
    static readonly TimeSpan HairPatience = TimeSpan.FromSeconds(3);
    static readonly string[] classNames = ["Warrior", "Rogue", "Mage", "Healer"];

    [Required] public Transform CharacterParent = null!;
    [Required] public UICharColorList ColorSelector = null!;
    [Required] public Image HairColorIcon = null!;
    [Required] public Image SkinColorIcon = null!;
    [Required] public Image EyeColorIcon = null!;
    [Required] public TextLabel pickColorText = null!;
    [Required] public TextLabel classNameText = null!;
    [Required] public TextLabel classTitleDisplay = null!;
    [Required] public TextLabel classDescriptionDisplay = null!;
    [Required] public TextLabel hairNameText = null!;
    [Required] public SelectableOptionButton maleOption = null!;
    [Required] public SelectableOptionButton femaleOption = null!;
    public List<SelectableOptionButton> classesBadges = [];
    public string warriorDescription = "", rogueDescription = "", mageDescription = "", healerDescription = "";
    public string startingMaleHair = "Default", startingFemaleHair = "Bangs3Long";
    /// <summary>The colours of new clothes.</summary>
    public Color baseColor, trimColor, accessoryColor;
    /// <summary>None for a random choice.</summary>
    public GenderOptions startingGender = GenderOptions.None;

    readonly HairOptions hairOptions = new();
    readonly Dictionary<(string Class, string Gender), Template> outfits = [];
    readonly Dictionary<string, (iType Type, Template It)> weapons = [];
    CharCreateHairAndItems charCreateData = new();
    CustomizableCharacter? CustomChar;
    string CurrentGender = "M", selectedClassName = "Warrior", colorMode = "hair";
    Color selectedHairColor, selectedSkinColor, selectedEyeColor;
    Control? lastColorWrapperClicked;
    bool initializedFirstHair, isSeen;

    /// <summary>Loads the outfits to choose from and shows the figure.</summary>
    async void Prepare()
    {
        int mine = visit;
        var looks = await CharCreateHairAndItems.Load();
        if (mine != visit) return;
        charCreateData = looks;
        hairOptions.Offer(looks.hairs);
        if (!initializedFirstHair)
        {
            hairOptions.Select(startingMaleHair, "M");
            hairOptions.Select(startingFemaleHair, "F");
        }
        initializedFirstHair = looks.hairs.Count > 0;

        int arrived = 0;
        var figure = Count(MakeFigure(looks.character_bundle, mine));
        var clothes = looks.items.ToLookup(item => item.Name, item => Count(FetchArmor(item)));
        var hairs = looks.hairs.ToLookup(hair => hair.Gender, hair => (It: hair, Load: Count(FetchHair(hair))));
        FetchWeapons(looks, mine);
        await Task.WhenAll([figure, .. clothes[selectedClassName]]);
        if (mine != visit) return;
        if (CustomChar == null || !IsThere(selectedClassName))
        {
            Leave();
            UIMessageBox.ShowError("Your hero's clothes cannot be fetched right now. Please try again later.");
            return;
        }
        // The hair may load later; without any the hero is bald.
        var patience = Task.Delay(HairPatience);
        var selected = hairOptions.Selected(CurrentGender);
        foreach (var (_, load) in hairs[CurrentGender].OrderBy(hair => hair.It != selected))
        {
            await Task.WhenAny(load, patience);
            if (hairOptions.SelectLoaded(CurrentGender) || patience.IsCompleted) break;
        }
        if (mine != visit) return;
        isSeen = true;
        DrawChar();
        CustomChar.setActive(true);
        if (UIManager.IsShown("Loader")) UIManager.Exit();
        Run(FocusOnInputFieldRoutine());

        async Task Count(Task load)
        {
            try { await load; }
            catch (Exception error) { Log.Error("the wardrobe lacks something: " + error.Message); }
            if (mine == visit) UILoader.ProgressUpdate.Raise(++arrived / (1f + looks.items.Count + looks.hairs.Count));
        }
    }

    IEnumerator<Wait> FocusOnInputFieldRoutine()
    {
        yield return Wait.Until(() => !UIManager.IsAnyShown);
        if (!charWindow.IsActive) yield break;
        defaults.Begin(userInputField);
        if (!Platform.IsMobile) userInputField.Activate();
    }

    async Task MakeFigure(AssetBundleData? archive, int mine)
    {
        using var ticket = new AssetBundleLoader(archive);
        if (!await ticket.LoadAsync() || mine != visit || ticket.getGameObject("CustomizableCharacter") is not { } template) return;
        CharacterParent.ClearChildren();
        CustomChar = template.Instantiate(CharacterParent).Get<CustomizableCharacter>();
        CustomChar?.Init();
        CustomChar?.setActive(false);
    }

    async Task FetchArmor(Item item)
    {
        using var ticket = new AssetBundleLoader(item.Bundle);
        if (!await ticket.LoadAsync()) return;
        foreach (string gender in (string[])["M", "F"])
            if (ticket.getGameObject("ArmorBones_" + gender) is { } armor) outfits.TryAdd((item.Name!, gender), armor);
        RefreshClassBadgesUI();
    }

    /// <summary>Loaded in the background.</summary>
    async void FetchWeapons(CharCreateHairAndItems looks, int mine)
    {
        foreach (var (name, item) in looks.weapons ?? [])
        {
            using var ticket = new AssetBundleLoader(item?.Bundle);
            if (item == null || !await ticket.LoadAsync() || ticket.getGameObject(item.PrefabName) is not { } template) continue;
            weapons[name] = (item.ItemType, template);
        }
        if (mine == visit && isSeen) DrawChar();
    }

    async Task FetchHair(HairInfo hair)
    {
        var look = await hairOptions.Fetch(hair);
        string gender = hair.Gender ?? "";
        if (hairOptions.Selected(gender) != hair) return;
        if (look == null) hairOptions.Step(gender, 1);
        if (isSeen) DrawChar();
    }

    bool IsThere(string className) => outfits.ContainsKey((className, CurrentGender));

    void DrawChar()
    {
        var hair = hairOptions.Selected(CurrentGender);
        hairNameText.Text = hair?.Name ?? "";
        if (CustomChar is not { } figure) return;
        figure.SkipComposite = true;
        figure.ArmorColor = new(selectedSkinColor, selectedHairColor, selectedEyeColor, baseColor, trimColor, accessoryColor);
        try
        {
            figure.LoadArmorSlots(outfits.GetValueOrDefault((selectedClassName, CurrentGender)));
            figure.setupHelm(hairOptions.LookOf(hair));
            figure.ClearWeapon();
            if (weapons.TryGetValue(selectedClassName, out var held)) figure.LoadWeapon(held.Type, held.It, null);
        }
        catch (Exception error) { Log.Error("the figure cannot wear this: " + error.Message); }
        figure.SetEyeColors();
        Util.SetLayerRecursively(figure.Object, CharacterParent.Object.Layer);
    }

    [Bindable]
    public void SetSelectedGender(int index)
    {
        if (!Enum.IsDefined((GenderOptions)index))
        {
            Log.Warning($"Gender index {index} is invalid. Defaulting to Male.");
            index = (int)GenderOptions.Male;
        }
        SetSelectedGender((GenderOptions)index, true);
    }

    void SetSelectedGender(GenderOptions gender, bool draw)
    {
        Log.Info("Setting gender to " + gender);
        CurrentGender = gender == GenderOptions.Female ? "F" : "M";
        maleOption.SetSelected(gender == GenderOptions.Male);
        femaleOption.SetSelected(gender == GenderOptions.Female);
        if (draw) SelectClass(IsThere(selectedClassName) ? selectedClassName : "Warrior");
    }

    [Bindable] public void IncClass() => StepClass(1);
    [Bindable] public void DecClass() => StepClass(-1);

    /// <summary>Steps to the next class whose outfit has been loaded.</summary>
    void StepClass(int by)
    {
        int at = Array.IndexOf(classNames, selectedClassName);
        do at = (at + by + classNames.Length) % classNames.Length;
        while (!IsThere(classNames[at]) && classNames[at] != selectedClassName);
        SelectClass(classNames[at]);
    }

    [Bindable] public void SetClassFromBadge(string name) => SelectClass(name);

    void SelectClass(string name)
    {
        selectedClassName = name;
        classDescriptionDisplay.Text = GetClassDescription(name);
        RefreshClassBadgesUI();
        DrawChar();
    }

    string GetClassDescription(string className) => className switch
    {
        "Rogue" => rogueDescription,
        "Mage" => mageDescription,
        "Healer" => healerDescription,
        _ => warriorDescription,
    };

    string GetClassDisplayName(string className) => charCreateData.titles?.GetValueOrDefault(className) ?? className;

    void RefreshClassBadgesUI()
    {
        classNameText.Text = classTitleDisplay.Text = GetClassDisplayName(selectedClassName);
        foreach (var badge in classesBadges)
        {
            if (badge.Object.Find("Text")?.Get<TextLabel>() is { } title) title.Text = GetClassDisplayName(badge.label);
            badge.SetSelected(badge.label.Equals(selectedClassName, StringComparison.OrdinalIgnoreCase));
            badge.Object.IsActive = charCreateData.items.Exists(item => item.Name == badge.label);
            if (badge.Object.Get<Button>() is { } button) button.Interactable = IsThere(badge.label);
        }
    }

    [Bindable]
    public void ShowClassesOptions()
    {
        SelectClass(selectedClassName);
        Open(classContent, classesBadges.Find(badge => badge.Selected)?.Object.Get<Button>() ?? backButton);
    }

    [Bindable] public void CloseClassOptions() => Open(charWindow, step1PrimaryButton);

    [Bindable]
    public void IncHair()
    {
        hairOptions.Step(CurrentGender, 1);
        DrawChar();
    }

    [Bindable]
    public void DecHair()
    {
        hairOptions.Step(CurrentGender, -1);
        DrawChar();
    }

    void TakeFirstColors()
    {
        Color First(CharColorCategory category)
        {
            ColorSelector.currentCategory = category;
            return ColorSelector.GetActiveList()[0];
        }
        selectedHairColor = First(CharColorCategory.Hair);
        selectedEyeColor = First(CharColorCategory.Eyes);
        selectedSkinColor = First(CharColorCategory.Skin);
        SetIconColors();
    }

    void SetIconColors() =>
        (HairColorIcon.Color, SkinColorIcon.Color, EyeColorIcon.Color) = (selectedHairColor, selectedSkinColor, selectedEyeColor);

    /// <summary>Opens the colour picker for hair, skin or eyes.</summary>
    [Bindable]
    public void ShowColorPicker(string mode)
    {
        colorMode = mode;
        lastColorWrapperClicked = UiEvents.Selected?.Get<Control>();
        (ColorSelector.currentCategory, pickColorText.Text) = mode switch
        {
            "skin" => (CharColorCategory.Skin, "Pick skin color"),
            "eyes" => (CharColorCategory.Eyes, "Pick eyes color"),
            _ => (CharColorCategory.Hair, "Pick hair color"),
        };
        ColorSelector.InstantiateColors();
        Open(colorWindow, ColorSelector.Object.GetBelow<Button>(true) ?? backButton);
    }

    void selectedColor(Color color)
    {
        switch (colorMode)
        {
            case "hair": selectedHairColor = color; break;
            case "skin": selectedSkinColor = color; break;
            case "eyes": selectedEyeColor = color; break;
        }
        CloseColorPicker();
        SetIconColors();
        DrawChar();
    }

    [Bindable] public void CloseColorPicker() => Open(charWindow, lastColorWrapperClicked.OrNull() ?? step1PrimaryButton);
}
