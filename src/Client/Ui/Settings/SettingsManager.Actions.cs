using Everglow.AudioFx;
using Everglow.Ui.Input;

namespace Everglow.Ui.Settings;

/// <summary>What changes do, and who hears of them.</summary>
public static partial class SettingsManager
{
    public static event Action<SoundChannel>? ChannelVolumeChanged;
    public static event Action<bool>? BloomUpdated, PostProcessAntiAliasUpdated, ParticlesUpdated, SkipModeUpdated, ShowToolTipsUpdated;
    public static event Action<bool>? ShowHelmUpdated, ShowCloakUpdated, ShowPetUpdated, ShowOtherCloakUpdated, ShowOtherPetsUpdated, ShowOtherSkillsUpdated;
    public static event Action<bool>? TimestampEnabledUpdated, ToggleFPSMonitorUpdated, ToggleDebugOutputLogUpdated, NameTagsUpdated, NameTagHealthBarsUpdated;
    /// <summary>Tells the index of the new limit.</summary>
    public static event Action<int>? SkillEffectsLimitUpdated;
    /// <summary>Tells frames a second, -1 for no limit.</summary>
    public static event Action<int>? FPSLimitUpdated;
    public static event Action<int>? VsyncUpdated, AntiAliasingUpdated, PerformanceModeUpdated, ChatWindowUpdated, ChatTextSizeUpdated;
    public static event Action<bool>? PostProcessingUpdated;
    public static event Action<float>? ChatBackgroundOpacityUpdated;
    /// <summary>The list of ignored players or a choice about privacy has changed.</summary>
    public static event Action? IgnoreSettingUpdated;
    public static event Action? CustomEmoteUpdated;
    /// <summary>The lines of the chat gain or lose their times.</summary>
    public static event Action? ChatTimestampsUpdated;

    public static void BloomAction(bool on) => BloomUpdated?.Invoke(on);
    public static void PostProcessAntiAliasAction(bool on) => PostProcessAntiAliasUpdated?.Invoke(on);
    public static void ParticlesAction(bool on) => ParticlesUpdated?.Invoke(on);
    public static void SkipAction(bool on) => SkipModeUpdated?.Invoke(on);
    public static void ShowToolTipsAction(bool on) => ShowToolTipsUpdated?.Invoke(on);
    public static void ShowOtherSkillsAction(bool on) => ShowOtherSkillsUpdated?.Invoke(on);
    public static void SkillEffectsLimitAction(int index) => SkillEffectsLimitUpdated?.Invoke(index);
    public static void TimestampEnabledAction(bool on) => TimestampEnabledUpdated?.Invoke(on);
    public static void ToggleFPSMonitor(bool on) => ToggleFPSMonitorUpdated?.Invoke(on);
    public static void ToggleDebugOutputLog(bool on) => ToggleDebugOutputLogUpdated?.Invoke(on);
    public static void NameTagsAction(bool on) => NameTagsUpdated?.Invoke(on);
    public static void NameTagHealthBarsAction(bool on) => NameTagHealthBarsUpdated?.Invoke(on);
    public static void ChatWindowAction(int size) => ChatWindowUpdated?.Invoke(size);
    public static void ChatTextAction(int size) => ChatTextSizeUpdated?.Invoke(size);
    public static void ChatBackgroundOpacityAction(float opacity) => ChatBackgroundOpacityUpdated?.Invoke(opacity);
    public static void ChatTimestampsAction(bool on) => ChatTimestampsUpdated?.Invoke();

    public static void ControllerTypeAction(int console) => GamepadIconResolver.Override = (GamepadConsole)console;
    public static void ShowJoystickAction(bool show)
    {
        HUDManager.instance.OrNull()?.ApplyJoystickVisibility();
        if (show) Pointer.JoystickScript.instance.OrNull()?.WakeFromIdle();
    }

    public static void WhisperSettingAction(bool allowed) => ChangePrivacy("Whisper", allowed);
    public static void FriendRequestAction(bool allowed) => ChangePrivacy("Friend", allowed);
    public static void PartyInvitesAction(bool allowed) => ChangePrivacy("Party", allowed);
    public static void GuildInvitesActions(bool allowed) => ChangePrivacy("Guild", allowed);
    public static void AllowGotoUpdated(bool allowed) => ChangePrivacy("Goto", allowed);
    public static void PvPDuelsAction(bool allowed) => ChangePrivacy("Duel", allowed);

    static void ChangePrivacy(string preference, bool allowed)
    {
        IgnoreSettingUpdated?.Invoke();
        Tellum.Instance?.queuePrefSave(preference, allowed);
    }

    public static void ShowHelmAction(bool show) => ChangeAppearance("ShowHelm", ShowHelm, show, ShowHelmUpdated);
    public static void ShowCloakAction(bool show) => ChangeAppearance("ShowCloak", ShowCloak, show, ShowCloakUpdated);
    public static void ShowPetAction(bool show) => ChangeAppearance("ShowPet", ShowPet, show, ShowPetUpdated);
    public static void OtherCloaksAction(bool show) => ChangeAppearance("ShowOtherCloaks", ShowOtherCloaks, show, ShowOtherCloakUpdated);
    public static void OtherPetsAction(bool show) => ChangeAppearance("ShowOtherPets", ShowOtherPets, show, ShowOtherPetsUpdated);

    static void ChangeAppearance(string preference, Setting<bool> setting, bool show, Action<bool>? updated)
    {
        if (Combat.Combat.Instance is { } combat && combat.inCombat())
        {
            combat.DisplayCombatMessage("You can not change equipment while in combat!", true);
            setting.Set(!show, true, true, false);
            return;
        }
        updated?.Invoke(show);
        Tellum.Instance?.queuePrefSave(preference, show);
    }

    /// <summary>Takes over what the server knows, for this visit only.</summary>
    public static void ApplyUserPrefs(UserPrefData prefData)
    {
        ShowHelm.Set(prefData.ShowHelm, false, false, false);
        ShowCloak.Set(prefData.ShowCloak, false, false, false);
        ShowPet.Set(prefData.ShowPet, false, false, false);
        ShowOtherCloaks.Set(prefData.ShowOtherCloaks, false, false, false);
        ShowOtherPets.Set(prefData.ShowOtherPets, false, false, false);
        IsGotoOn.Set(prefData.Goto, false, false, false);
        CanGetFriendRequests.Set(prefData.Friend, false, false, false);
        CanGetPartyInvites.Set(prefData.Party, false, false, false);
        CanGetGuildInvites.Set(prefData.Guild, false, false, false);
        CanGetWhispers.Set(prefData.Whisper, false, false, false);
        CanGetPvPDuelRequests.Set(prefData.Duel, false, false, false);
    }
}
