using Everglow.Engine.Input;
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
    /// <summary>The choices for people, in the order of their list.</summary>
    enum Modes { HideUiOnly, HideUiAndOtherPlayers, ShowPartyOnly, HideUiAndEveryone }
    enum PetModes { PetsEnabled, HideOthersPets, PetsDisabled }

    [Required] public PhotoStandIns standIns = null!;
    [Required] public LayerRow characters = null!, pets = null!, skills = null!;

    readonly List<SceneObject> hidden = [];

    protected override void OnEnabled()
    {
        characters.Begin((int)Modes.HideUiOnly);
        pets.Begin((int)(!SettingsManager.ShowPet ? PetModes.PetsDisabled
            : SettingsManager.ShowOtherPets ? PetModes.PetsEnabled : PetModes.HideOthersPets));
        skills.Begin(SettingsManager.ShowOtherSkills ? 0 : 1);
        foreach (var row in (LayerRow[])[characters, pets, skills]) Hear(row.choices.Changed, _ => row.Refresh());
        Hear(characters.choices.Changed, static _ => PlayerSkillFX.Refresh());
        Hear(skills.choices.Changed, _ => PlayerSkillFX.SetOverride(!skills.IsHidden));
        PlayerSkillFX.SetCasterInShotFilter(ShouldShowEntity);
        PlayerSkillFX.SetOverride(!skills.IsHidden);
    }

    protected override void OnDisabled()
    {
        PlayerSkillFX.SetOverride(null);
        PlayerSkillFX.SetCasterInShotFilter(null);
        foreach (var it in hidden)
            if (it.IsAlive()) it.IsHidden = false;
        hidden.Clear();
    }

    protected override void OnUpdate()
    {
        if (!InputManager.IsTextInputFocused && InputManager.KeyPressedThisFrame(Key.Equals)) pets.Toggle();
    }

    /// <summary>Just before the frame is drawn, so that nobody is seen for a moment.</summary>
    protected override void OnLateUpdate()
    {
        if (Area.currentArea is not { } area) return;
        for (int i = 0; i < area.allEntities.Count; i++)
        {
            var it = area.allEntities[i];
            bool isReplaced = it.isMainPlayer && standIns.IsReady;
            Hide(it.eGO, isReplaced || !ShouldShowEntity(it));
            Hide(it.petGO, isReplaced || !ShouldShowPet(it));
        }
        if (Entity.mainPlayer is { } player) standIns.Show(ShouldShowEntity(player), ShouldShowPet(player));
    }

    void Hide(SceneObject? it, bool isOut)
    {
        if (!it.IsAlive() || it.IsHidden == isOut) return;
        it.IsHidden = isOut;
        if (isOut) hidden.Add(it);
        else hidden.Remove(it);
    }

    bool ShouldShowEntity(Entity it) => (Modes)characters.Choice switch
    {
        Modes.HideUiOnly => true,
        Modes.HideUiAndOtherPlayers => it.isMainPlayer,
        Modes.ShowPartyOnly => it.isMainPlayer || it is Player && Party.Has(it.Name),
        _ => false,
    };

    bool ShouldShowPet(Entity owner) => ShouldShowEntity(owner) && (PetModes)pets.Choice switch
    {
        PetModes.PetsEnabled => true,
        PetModes.HideOthersPets => owner.isMainPlayer,
        _ => false,
    };
}
