/*
 * Decides which characters, pets and skill effects appear in photo mode. The lists, buttons and
 * keys all end in SetMode, SetPetMode or SetSkillsShown, which store the choice and update the
 * rows. Characters and pets are then hidden or shown in OnLateUpdate, which checks the area's
 * entities again in each frame, while skill effects are governed through PlayerSkillFX. Disabling
 * the component removes its hold on the effects and shows again what it had hidden.
 */
using Everglow.Engine.Graphics;
using Everglow.Engine.Input;
using Everglow.Engine.Ui;
using Everglow.Entities;
using Everglow.Fight;
using Everglow.Input;
using Everglow.Settings;
using Everglow.Social;
using Everglow.World;

namespace Everglow.Photos;

/// <summary>Keeps from the picture whom the player does not want there, also those who come later.</summary>
[RunOrder(100)]
public sealed class PhotoLayers : Component
{
    /// <summary>
    /// The values are indexes into ModeIcons, so their order matters. The list has its own order:
    /// ShowPartyOnly is 3 here but stands at index 2 there.
    /// </summary>
    public enum Modes { HideUiOnly, HideUiAndOtherPlayers, HideUiAndEveryone, ShowPartyOnly }
    /// <summary>
    /// ShowPartyPetsOnly is not in the list, so its index comes out as -1 and the row keeps its
    /// previous choice.
    /// </summary>
    public enum PetModes { PetsEnabled, PetsDisabled, HideOthersPets, ShowPartyPetsOnly }

    // In the order of the lists.
    static readonly Modes[] CharacterLayerModes =
        [Modes.HideUiOnly, Modes.HideUiAndOtherPlayers, Modes.ShowPartyOnly, Modes.HideUiAndEveryone];
    static readonly PetModes[] PetLayerModes = [PetModes.PetsEnabled, PetModes.HideOthersPets, PetModes.PetsDisabled];
    static readonly bool[] SkillLayerModes = [true, false];

    [Required] public PhotoStandIns standIns = null!;
    [Required] public LayerRow characters = null!, pets = null!, skills = null!;
    /// <summary>Show the mode outside of the lists, too.</summary>
    [Required] public Image ModeImage = null!, PetModeImage = null!;
    /// <summary>In the order of the modes.</summary>
    public Sprite?[] ModeIcons = [], PetModeIcons = [];

    /// <summary>
    /// Only what this component has hidden itself; an object that was hidden already is not added,
    /// and so not shown by OnDisabled.
    /// </summary>
    readonly List<SceneObject> hiddenObjects = [];
    /// <summary>
    /// The second is what ShowCharactersLayer returns to, and is never HideUiAndEveryone.
    /// </summary>
    Modes mode, lastVisibleCharacterMode;
    /// <summary>
    /// If the settings start with pets off, the second still has its first value, PetsEnabled, and
    /// ShowPetsLayer turns them all on.
    /// </summary>
    PetModes petMode, lastVisiblePetMode;

    protected override void OnEnabled()
    {
        // Given before SetMode, which makes the effects refresh. The filter reads the current mode
        // whenever it is asked, so it need not be given again.
        PlayerSkillFX.SetCasterInShotFilter(ShouldShowEntity);
        SetMode(Modes.HideUiOnly);
        SetPetMode(PetModeFromSettings());
        SetSkillsShown(SettingsManager.ShowOtherSkills);
        // The list's index is used directly, so its entries must match the array in number and
        // order. Setting the mode does not come back here, because the row changes its list
        // silently.
        Hear(characters.choices.Changed, index => SetMode(CharacterLayerModes[index]));
        Hear(pets.choices.Changed, index => SetPetMode(PetLayerModes[index]));
        Hear(skills.choices.Changed, index => SetSkillsShown(SkillLayerModes[index]));
    }

    protected override void OnDisabled()
    {
        // Null hands the effects back to their usual rules, after which the hidden objects are
        // restored.
        PlayerSkillFX.SetOverride(null);
        PlayerSkillFX.SetCasterInShotFilter(null);
        foreach (var it in hiddenObjects)
            if (it.IsAlive()) it.IsHidden = false;
        hiddenObjects.Clear();
    }

    /// <summary>
    /// ShowPet comes first: when it is off there are no pets, whatever ShowOtherPets says.
    /// </summary>
    static PetModes PetModeFromSettings() =>
        !SettingsManager.ShowPet ? PetModes.PetsDisabled : SettingsManager.ShowOtherPets ? PetModes.PetsEnabled : PetModes.HideOthersPets;

    public void SetMode(Modes value)
    {
        mode = value;
        if (mode != Modes.HideUiAndEveryone) lastVisibleCharacterMode = mode;
        // With too few icons, or an empty place among them, the previous picture stays.
        if (ModeIcons.ElementAtOrDefault((int)mode) is { } icon) ModeImage.Sprite = icon;
        characters.Show(Array.IndexOf(CharacterLayerModes, mode), mode != Modes.HideUiAndEveryone);
        // The filter's answers depend on the mode, so the effects have to ask again.
        PlayerSkillFX.Refresh();
    }

    public void SetPetMode(PetModes value)
    {
        petMode = value;
        if (petMode != PetModes.PetsDisabled) lastVisiblePetMode = petMode;
        if (PetModeIcons.ElementAtOrDefault((int)petMode) is { } icon) PetModeImage.Sprite = icon;
        pets.Show(Array.IndexOf(PetLayerModes, petMode), petMode != PetModes.PetsDisabled);
    }

    public void SetSkillsShown(bool shown)
    {
        PlayerSkillFX.SetOverride(shown);
        skills.Show(Array.IndexOf(SkillLayerModes, shown), shown);
    }

    /// <summary>Goes on to the next mode in the list.</summary>
    [Bindable]
    public void ToggleMode() => SetMode(CharacterLayerModes[(Array.IndexOf(CharacterLayerModes, mode) + 1) % CharacterLayerModes.Length]);

    /// <summary>
    /// Each mode other than PetsEnabled leads to PetsEnabled, so HideOthersPets first turns into
    /// all pets and only then into none.
    /// </summary>
    [Bindable] public void TogglePetMode() => SetPetMode(petMode == PetModes.PetsEnabled ? PetModes.PetsDisabled : PetModes.PetsEnabled);

    [Bindable] public void HideCharactersLayer() => SetMode(Modes.HideUiAndEveryone);
    [Bindable] public void ShowCharactersLayer() => SetMode(lastVisibleCharacterMode);
    [Bindable] public void HidePetsLayer() => SetPetMode(PetModes.PetsDisabled);
    [Bindable] public void ShowPetsLayer() => SetPetMode(lastVisiblePetMode);
    [Bindable] public void HideSkillsLayer() => SetSkillsShown(false);
    [Bindable] public void ShowSkillsLayer() => SetSkillsShown(true);

    protected override void OnUpdate()
    {
        if (!InputManager.IsTextInputFocused && InputManager.KeyPressedThisFrame(Key.Equals)) TogglePetMode();
    }

    /// <summary>Just before the frame is drawn, so that nobody is seen for a moment.</summary>
    protected override void OnLateUpdate() => ApplyModeVisibility();

    void ApplyModeVisibility()
    {
        if (Area.currentArea is not { } area) return;
        for (int i = 0; i < area.allEntities.Count; i++)
        {
            var it = area.allEntities[i];
            bool isReplaced = it.isMainPlayer && standIns.hideRealPlayer;
            SetObjectHidden(it.eGO, isReplaced || !ShouldShowEntity(it));
            SetObjectHidden(it.petGO, isReplaced || !ShouldShowPet(it));
        }
        if (Entity.mainPlayer is { } player) standIns.Show(ShouldShowEntity(player), ShouldShowPet(player));
    }

    void SetObjectHidden(SceneObject? it, bool hidden)
    {
        // Only real changes pass, so an object is not listed twice although this runs in each
        // frame.
        if (!it.IsAlive() || it.IsHidden == hidden) return;
        it.IsHidden = hidden;
        if (hidden) hiddenObjects.Add(it);
        else hiddenObjects.Remove(it);
    }

    bool ShouldShowEntity(Entity it) => mode switch
    {
        Modes.HideUiOnly => true,
        Modes.HideUiAndOtherPlayers => it.isMainPlayer,
        Modes.ShowPartyOnly => it.isMainPlayer || IsPartyMember(it),
        _ => false,
    };

    /// <summary>
    /// A pet is never seen without its owner: with HideUiAndOtherPlayers and PetsEnabled only the
    /// player's own pet is left.
    /// </summary>
    bool ShouldShowPet(Entity owner) => ShouldShowEntity(owner) && petMode switch
    {
        PetModes.PetsEnabled => true,
        PetModes.HideOthersPets => owner.isMainPlayer,
        PetModes.ShowPartyPetsOnly => owner.isMainPlayer || IsPartyMember(owner),
        _ => false,
    };

    /// <summary>
    /// Membership goes by name, so the type is checked first to keep out other entities that share
    /// a member's name.
    /// </summary>
    static bool IsPartyMember(Entity it) => it is Player && Party.IsPartyMember(it.Name);
}
