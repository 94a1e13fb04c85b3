/*
 * Passes each changed setting on as a signal, so that the code that reacts need not know who
 * changed it. The actions take the new value and raise the matching signal. Those for privacy and
 * appearance also go through TellServer, which queues the preference or, while there is no
 * connection, remembers its name in untold. When the server's stored preferences arrive,
 * ApplyUserPrefs looks each name up there to decide which side wins. The names of the preferences
 * are therefore the link between the actions and ApplyUserPrefs, and have to be the same in both.
 */
using Everglow.Audio;

namespace Everglow.Settings;

/// <summary>The effects of changed settings, and the signals that report them.</summary>
public static partial class SettingsManager
{
    /// <summary>
    /// Carries the channel and not its volume. LoadAudioSettings answers by reading ChannelVolume
    /// again, so the new volume must be in place before this is raised.
    /// </summary>
    public static Signal<SoundChannel> ChannelVolumeChanged { get; } = new();
    /// <summary>Raised when everything has been reset to its default, so that controls refresh their values.</summary>
    public static Signal AllReset { get; } = new();
    public static Signal<bool> BloomUpdated { get; } = new();
    public static Signal<float> BloomStrengthUpdated { get; } = new();
    public static Signal<float> WindowScaleUpdated { get; } = new();
    public static Signal<float> HudScaleUpdated { get; } = new();
    public static Signal<bool> HDRUpdated { get; } = new();
    public static Signal<bool> ShowJoystickUpdated { get; } = new();
    public static Signal ControllerTypeUpdated { get; } = new();
    /// <summary>Whether the player may change equipment now; if not, the callee also tells the player why.</summary>
    public static Func<bool> MayChangeClothes { get; set; } = static () => true;
    public static Signal<bool> PostProcessAntiAliasUpdated { get; } = new();
    public static Signal<bool> ParticlesUpdated { get; } = new();
    public static Signal<bool> SkipModeUpdated { get; } = new();
    public static Signal<bool> ShowToolTipsUpdated { get; } = new();
    public static Signal<bool> ShowHelmUpdated { get; } = new();
    public static Signal<bool> ShowCloakUpdated { get; } = new();
    public static Signal<bool> ShowPetUpdated { get; } = new();
    public static Signal<bool> ShowOtherCloakUpdated { get; } = new();
    public static Signal<bool> ShowOtherPetsUpdated { get; } = new();
    public static Signal<bool> ShowOtherSkillsUpdated { get; } = new();
    public static Signal<bool> TimestampEnabledUpdated { get; } = new();
    public static Signal<bool> ToggleFPSMonitorUpdated { get; } = new();
    public static Signal<bool> ToggleDebugOutputLogUpdated { get; } = new();
    public static Signal<bool> NameTagsUpdated { get; } = new();
    public static Signal<bool> NameTagHealthBarsUpdated { get; } = new();
    /// <summary>Raised with the index of the new limit.</summary>
    public static Signal<int> SkillEffectsLimitUpdated { get; } = new();
    /// <summary>Raised with the frames per second, -1 for no limit.</summary>
    public static Signal<int> FPSLimitUpdated { get; } = new();
    /// <summary>
    /// Raised with the choice after the frame limit and the screen's vertical sync have been
    /// adapted to it.
    /// </summary>
    public static Signal<int> VsyncUpdated { get; } = new();
    /// <summary>
    /// Raised with the chosen index, not with the number of samples in EngineQuality.AntiAliasing.
    /// </summary>
    public static Signal<int> AntiAliasingUpdated { get; } = new();
    /// <summary>
    /// Raised after ApplyPerformanceMode, so a listener already finds the settings that depend on
    /// the mode changed.
    /// </summary>
    public static Signal<int> PerformanceModeUpdated { get; } = new();
    public static Signal<int> ChatWindowUpdated { get; } = new();
    public static Signal<int> ChatTextSizeUpdated { get; } = new();
    public static Signal<bool> PostProcessingUpdated { get; } = new();
    public static Signal<float> ChatBackgroundOpacityUpdated { get; } = new();
    /// <summary>Raised when the list of ignored players or a privacy setting has changed.</summary>
    public static Signal IgnoreSettingUpdated { get; } = new();
    public static Signal CustomEmoteUpdated { get; } = new();
    /// <summary>Raised when the chat's timestamps are switched on or off.</summary>
    public static Signal ChatTimestampsUpdated { get; } = new();

    public static void BloomAction(bool on) => BloomUpdated.Raise(on);
    public static void PostProcessAntiAliasAction(bool on) => PostProcessAntiAliasUpdated.Raise(on);
    public static void ParticlesAction(bool on) => ParticlesUpdated.Raise(on);
    public static void SkipAction(bool on) => SkipModeUpdated.Raise(on);
    public static void ShowToolTipsAction(bool on) => ShowToolTipsUpdated.Raise(on);
    public static void ShowOtherSkillsAction(bool on) => ShowOtherSkillsUpdated.Raise(on);
    public static void SkillEffectsLimitAction(int index) => SkillEffectsLimitUpdated.Raise(index);
    public static void TimestampEnabledAction(bool on) => TimestampEnabledUpdated.Raise(on);
    public static void ToggleFPSMonitor(bool on) => ToggleFPSMonitorUpdated.Raise(on);
    public static void ToggleDebugOutputLog(bool on) => ToggleDebugOutputLogUpdated.Raise(on);
    public static void NameTagsAction(bool on) => NameTagsUpdated.Raise(on);
    public static void NameTagHealthBarsAction(bool on) => NameTagHealthBarsUpdated.Raise(on);
    public static void ChatWindowAction(int size) => ChatWindowUpdated.Raise(size);
    public static void ChatTextAction(int size) => ChatTextSizeUpdated.Raise(size);
    public static void ChatBackgroundOpacityAction(float opacity) => ChatBackgroundOpacityUpdated.Raise(opacity);
    /// <summary>
    /// The signal has no value, so a listener must read the setting itself.
    /// </summary>
    public static void ChatTimestampsAction(bool on) => ChatTimestampsUpdated.Raise();

    public static void ControllerTypeAction(int console) => ControllerTypeUpdated.Raise();
    public static void ShowJoystickAction(bool show) => ShowJoystickUpdated.Raise(show);

    public static void WhisperSettingAction(bool allowed) => ChangePrivacy("Whisper", allowed);
    public static void FriendRequestAction(bool allowed) => ChangePrivacy("Friend", allowed);
    public static void PartyInvitesAction(bool allowed) => ChangePrivacy("Party", allowed);
    public static void GuildInvitesActions(bool allowed) => ChangePrivacy("Guild", allowed);
    public static void AllowGotoUpdated(bool allowed) => ChangePrivacy("Goto", allowed);
    public static void PvPDuelsAction(bool allowed) => ChangePrivacy("Duel", allowed);

    /// <summary>
    /// The signal is the one that the ignore list raises too, and it does not tell which of them
    /// changed. A listener has to check again whatever it derives from either.
    /// </summary>
    static void ChangePrivacy(string preference, bool allowed)
    {
        IgnoreSettingUpdated.Raise();
        TellServer(preference, allowed);
    }

    public static void ShowHelmAction(bool show) => ChangeAppearance("ShowHelm", ShowHelm, show, ShowHelmUpdated);
    public static void ShowCloakAction(bool show) => ChangeAppearance("ShowCloak", ShowCloak, show, ShowCloakUpdated);
    public static void ShowPetAction(bool show) => ChangeAppearance("ShowPet", ShowPet, show, ShowPetUpdated);
    public static void OtherCloaksAction(bool show) => ChangeAppearance("ShowOtherCloaks", ShowOtherCloaks, show, ShowOtherCloakUpdated);
    public static void OtherPetsAction(bool show) => ChangeAppearance("ShowOtherPets", ShowOtherPets, show, ShowOtherPetsUpdated);

    /// <summary>
    /// Asks MayChangeClothes first, even for the cloaks and pets of others. Only a permitted change
    /// reaches the listeners and the server.
    /// </summary>
    static void ChangeAppearance(string preference, Setting<bool> setting, bool show, Signal<bool> updated)
    {
        if (!MayChangeClothes())
        {
            // The setting already holds the refused value, and a bool has just one other, so !show
            // is what it was before. If showing the helm is refused, show is true and false is put
            // back. Returning here keeps the refused value from the signal and from the server.
            setting.Set(!show, true, true, false);
            return;
        }
        updated.Raise(show);
        TellServer(preference, show);
    }

    /// <summary>Preferences that the player has chosen while there was no server to tell.</summary>
    static readonly HashSet<string> untold = [];

    /// <summary>
    /// Queues the value if there is a connection; otherwise it keeps only the name. The value is
    /// not needed, because ApplyUserPrefs reads the setting as it is by then, so several changes
    /// while offline end in one message with the last of them.
    /// </summary>
    static void TellServer(string preference, bool value)
    {
        if (Tellum.Instance is { HasSocket: true } server) server.queuePrefSave(preference, value);
        // Before that, settings of an older version are reset, which nobody has chosen.
        else if (isInitialized) untold.Add(preference);
    }

    /// <summary>Applies the preferences that the server stores, for this visit only. What was chosen since the last one is newer.</summary>
    public static void ApplyUserPrefs(UserPrefData prefData)
    {
        // Settles one preference between the game and the server. Say the player hid his pet while
        // offline and the server has stored true: "ShowPet" is in untold, so the setting stays
        // false and false is sent. Without that entry the setting becomes true.
        void Take(string preference, Setting<bool> setting, bool stored)
        {
            // Remove both asks and clears, so a choice wins over the server once. If the
            // connection is gone again by now, TellServer puts the name back for the next visit.
            if (untold.Remove(preference)) TellServer(preference, setting);
            else setting.Set(stored, false, false, false);
        }
        // Each name must be spelled as in the action of the same setting. With another spelling
        // the entry in untold would not be found, and the server's older value would replace the
        // player's choice.
        Take("ShowHelm", ShowHelm, prefData.ShowHelm);
        Take("ShowCloak", ShowCloak, prefData.ShowCloak);
        Take("ShowPet", ShowPet, prefData.ShowPet);
        Take("ShowOtherCloaks", ShowOtherCloaks, prefData.ShowOtherCloaks);
        Take("ShowOtherPets", ShowOtherPets, prefData.ShowOtherPets);
        Take("Goto", IsGotoOn, prefData.Goto);
        Take("Friend", CanGetFriendRequests, prefData.Friend);
        Take("Party", CanGetPartyInvites, prefData.Party);
        Take("Guild", CanGetGuildInvites, prefData.Guild);
        Take("Whisper", CanGetWhispers, prefData.Whisper);
        Take("Duel", CanGetPvPDuelRequests, prefData.Duel);
    }
}
