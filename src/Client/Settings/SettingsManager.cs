/*
 * Declares the player's settings as static Setting objects, each with its storage key and default
 * and often a change action and a range. The static constructor runs once the fields exist and
 * calls Init, which converts older values, loads the stored ones and applies those that affect the
 * picture. Callers then read a field as its plain value and change it through Set. The order of
 * the fields matters, because initializers run from top to bottom: name lists come before the
 * settings that take their range from them, and single macros and emotes before the lists that
 * collect them.
 */
using Everglow.Engine.Platform;

namespace Everglow.Settings;

/// <summary>All settings of the player. They are loaded by the first access.</summary>
public static partial class SettingsManager
{
    /// <summary>
    /// Default_Fps_Limit is a position in AvailableFpsLimits, not a number of frames.
    /// </summary>
    public const int Default_Graphics_Quality = 1, Default_Texture_Quality = 1, Default_Particle_Quality = 0, Default_Particle_Limit = 1,
        Default_Fps_Limit = 2;
    /// <summary>
    /// These are positions in the lists below: 1 is "Best Performance", 3 is "High" and 5 is the
    /// last effects limit, 30. After a change to a list they must still point at the intended
    /// entry.
    /// </summary>
    public const int Default_Performance_Mode = 1, Default_Anti_Aliasing = 3, Default_Skill_Effects_Limit = 5;
    /// <summary>
    /// The numbers are stored and double as indexes into PerformanceModeNames, so both must keep
    /// the same order.
    /// </summary>
    public const int PerformanceMode_BatterySaver = 0, PerformanceMode_BestPerformance = 1, PerformanceMode_Custom = 2;
    /// <summary>
    /// TabletAspectThreshold is the long side of the screen divided by the short one. MostBloom
    /// ends the range of Bloom and equals its default, so bloom starts at full strength.
    /// </summary>
    public const float TabletAspectThreshold = 1.5f, DesktopWindowScale = 0.5f, MostBloom = 0.5f;

    /// <summary>
    /// PerformanceMode stores the position of a name, so inserting one in the middle would give
    /// saved choices another meaning. The count sets the upper end of the range, here 2.
    /// </summary>
    public static readonly IReadOnlyList<string> PerformanceModeNames = ["Battery Saver", "Best Performance", "Custom"];
    /// <summary>
    /// Indexed by AntiAliasing and SmoothingBefore, with 0 as off. Migrate relies on that: it
    /// leaves a stored 0 alone and sets other values to Default_Anti_Aliasing, once.
    /// </summary>
    public static readonly IReadOnlyList<string> AntiAliasingNames = ["Off", "Low", "Medium", "High"];
    /// <summary>
    /// Runs parallel to SkillEffectsLimitNames: an entry added here needs its label at the same
    /// index there.
    /// </summary>
    public static readonly IReadOnlyList<int> SkillEffectsLimitValues = [5, 10, 15, 20, 25, 30];
    public static readonly IReadOnlyList<string> SkillEffectsLimitNames = ["5", "10", "15", "20", "25", "30"];

    // Settings are loaded and reset in this order.
    public static readonly Setting<string> ServerName = new("ServerName", "");

    public static readonly Setting<int> GraphicsQuality = new("QualityLevel", Default_Graphics_Quality) { Range = (0, 5) };
    /// <summary>
    /// The action answers later changes; Init also calls it after loading, through ApplyPicture, so
    /// that the stored quality takes effect at the start.
    /// </summary>
    public static readonly Setting<int> TextureQuality = new("TextureQuality", Default_Texture_Quality, TextureQualityAction)
        { Range = (0, 2) };
    public static readonly Setting<int> ParticleQuality = new("HDParticles", Default_Particle_Quality) { Range = (0, 5) };
    public static readonly Setting<int> ParticleLimit = new("ParticleLimit", Default_Particle_Limit) { Range = (0, 5) };
    /// <summary>An index into <see cref="AvailableFpsLimits"/>.</summary>
    public static readonly Setting<int> FpsLimit = new("FpsLimit", Default_Fps_Limit, choice => FpsLimitAction(choice))
        { Range = (0, 100) };
    /// <summary>An index into <see cref="AvailableResolutions"/>.</summary>
    public static readonly Setting<int> ResolutionIndex = new("ResolutionIndex", int.MaxValue) { Range = (0, int.MaxValue) };
    /// <summary>0 exclusive full screen, 1 a window, 2 a window as large as the screen.</summary>
    public static readonly Setting<int> DisplayMode = new("FullscreenType", 1) { Range = (0, 2) };
    /// <summary>
    /// ApplyPicture switches synchronisation on for values from 1 up, so at the start 1 to 4 act
    /// alike and 0 is off.
    /// </summary>
    public static readonly Setting<int> VerticalSync = new("VsyncChoice", 1, VerticalSyncAction) { Range = (0, 4) };
    public static readonly Setting<int> AntiAliasing = new("AntiAliasing", Default_Anti_Aliasing, AntiAliasingAction)
        { Range = (0, AntiAliasingNames.Count - 1) };
    /// <summary>What <see cref="AntiAliasing"/> goes back to when <see cref="UsePostProcessing"/> is switched on again.</summary>
    static readonly Setting<int> SmoothingBefore = new("AntiAliasing_before", 0) { Range = (0, AntiAliasingNames.Count - 1) };
    public static readonly Setting<bool> UseHDR = new("gfx_hdr", true, HDRAction);
    public static readonly Setting<bool> UsePostProcessing = new("gfx_postProcessing", true, PostProcessingAction);
    public static readonly Setting<bool> AllowScreenSleep = new("gfx_screenSleep", false, ScreenSleepAction);
    public static readonly Setting<int> PerformanceMode = new("gfx_perfMode", Default_Performance_Mode, PerformanceModeAction)
        { Range = (0, PerformanceModeNames.Count - 1) };
    public static readonly Setting<bool> PerformanceBasedFps = new("gfx_perfBasedFps", true);
    public static readonly Setting<bool> UseBloom = new("UseBloom", true, BloomAction);
    public static readonly Setting<int> InterfaceMode = new("InterfaceMode", 0) { Range = (0, 5) };

    public static readonly Setting<bool> Particles = new("gam_par0", true, ParticlesAction);
    public static readonly Setting<bool> SkipMode = new("gam_skipCut", false, SkipAction);
    public static readonly Setting<bool> ScreenShake = new("gam_screenShake", true);

    /// <summary>
    /// This switch and the request and invitation switches below are listed in Social, which
    /// ResetAllSettingsToDefault(false) hands over so that they keep their values. A new switch of
    /// this kind has to be added there too.
    /// </summary>
    public static readonly Setting<bool> CanGetWhispers = new("cha_whispers", true, WhisperSettingAction);
    public static readonly Setting<bool> CanGetFriendRequests = new("cha_friendInvites", true, FriendRequestAction);
    public static readonly Setting<bool> CanGetPartyInvites = new("cha_partyInvites", true, PartyInvitesAction);
    public static readonly Setting<bool> CanGetGuildInvites = new("cha_guildInvites", true, GuildInvitesActions);
    public static readonly Setting<bool> CanGetPvPDuelRequests = new("cha_duelInvites", true, PvPDuelsAction);
    public static readonly Setting<bool> IsChatFiltered = new("ChatFilter", true);
    public static readonly Setting<bool> IsChatBubbleOn = new("ChatBubble", true);
    public static readonly Setting<bool> ShowChatTimestamps = new("cha_timestamps", false, ChatTimestampsAction);
    public static readonly Setting<bool> ChatCommandAutocomplete = new("cha_cmdAutocomplete", true);
    public static readonly Setting<bool> IsGotoOn = new("gam_goto", true, AllowGotoUpdated);
    /// <summary>The options of the page "Social", which only somebody who plays can see.</summary>
    static readonly IReadOnlyList<Setting<bool>> Social =
    [
        CanGetWhispers, CanGetFriendRequests, CanGetPartyInvites, CanGetGuildInvites, CanGetPvPDuelRequests, IsGotoOn,
        ShowChatTimestamps, ChatCommandAutocomplete
    ];
    public static readonly Setting<int> ChatWindowSize = new("chatWindowSize", 1, ChatWindowAction) { Range = (0, 5) };

    /// <summary>
    /// The default is worked out once, when the class is first used, from the screen size at that
    /// moment; a later rotation does not change it.
    /// </summary>
    public static readonly Setting<float> WindowScale = new("gen_winscale", DefaultWindowScale(),
        static size => WindowScaleUpdated.Raise(size))
        { Range = (0, 1) };
    public static readonly Setting<float> HudScale = new("gen_hudscale", DefaultHudScale(), static size => HudScaleUpdated.Raise(size))
        { Range = (0, 1) };
    public static readonly Setting<int> ChatTextSize = new("ChatTextSize", 15, ChatTextAction) { Range = (0, 60) };
    public static readonly Setting<float> ChatBackgroundOpacity = new("ChatBackgroundOpacity", 0.5f, ChatBackgroundOpacityAction)
        { Range = (0, 1) };
    public static readonly Setting<bool> IsTimestampEnabled = new("TimestampEnabled", false, TimestampEnabledAction);
    public static readonly Setting<float> Bloom = new("gen_bloom", 0.5f, static strength => BloomStrengthUpdated.Raise(strength))
        { Range = (0, MostBloom) };

    public static readonly Setting<bool> IsAutoRunOn = new("jsAutorun", true);
    public static readonly Setting<int> JoystickMode = new("JoystickMode", 2) { Range = (0, 5) };
    public static readonly Setting<bool> ShowJoystick = new("ctl_showJoystick", true, ShowJoystickAction);
    public static readonly Setting<bool> CanAttackWithoutTarget = new("AtkNoTgt", true);
    public static readonly Setting<float> GamepadMouseSpeed = new("ctl_gamepadMouseSpeed", 1) { Range = (0.2f, 2) };
    /// <summary>A <see cref="GamepadConsole"/>.</summary>
    public static readonly Setting<int> ControllerType = new("ctl_controllerType", 0, ControllerTypeAction)
        { Range = (0, (int)GamepadConsole.SteamDeck) };
    public static readonly Setting<bool> SoundOnlyWhenFocused = new("SoundOnlyFocus", true);

    public static readonly Setting<bool> PostProcessAntiAlias = new("gen_aa", true, PostProcessAntiAliasAction);
    public static readonly Setting<bool> ShowToolTips = new("gam_tooltips", true, ShowToolTipsAction);
    public static readonly Setting<bool> ShowHelm = new("gam_showHelm", true, ShowHelmAction);
    public static readonly Setting<bool> ShowCloak = new("gam_showCloak", true, ShowCloakAction);
    public static readonly Setting<bool> ShowPet = new("gam_showPet", true, ShowPetAction);
    public static readonly Setting<bool> ShowOtherCloaks = new("gam_showOtherCloaks", true, OtherCloaksAction);
    public static readonly Setting<bool> ShowOtherPets = new("gam_showOtherPets", true, OtherPetsAction);
    public static readonly Setting<bool> ShowOtherSkills = new("gam_showOtherSkills", true, ShowOtherSkillsAction);
    /// <summary>An index into <see cref="SkillEffectsLimitValues"/>.</summary>
    public static readonly Setting<int> SkillEffectsLimit = new("gam_skillFxLimit", Default_Skill_Effects_Limit, SkillEffectsLimitAction)
        { Range = (0, SkillEffectsLimitValues.Count - 1) };
    public static readonly Setting<bool> FPSMonitor = new("gam_stats", false, ToggleFPSMonitor);
    public static readonly Setting<bool> DebugOutputLog = new("gam_deb", false, ToggleDebugOutputLog);
    public static readonly Setting<bool> ShowNameTags = new("gam_nameTags", true, NameTagsAction);
    public static readonly Setting<bool> ShowNameTagHealthBars = new("gam_nameTagHealthBars", false, NameTagHealthBarsAction);

    public static readonly Setting<string> Macro1 = new("Macro1", ""), Macro2 = new("Macro2", ""), Macro3 = new("Macro3", ""),
        Macro4 = new("Macro4", ""), Macro5 = new("Macro5", "");
    /// <summary>
    /// Macro0 is declared last but has slot 0, so AllMacros lists it first.
    /// </summary>
    public static readonly Setting<string> Macro6 = new("Macro6", ""), Macro7 = new("Macro7", ""), Macro8 = new("Macro8", ""),
        Macro9 = new("Macro9", ""), Macro0 = new("Macro0", "");

    public static readonly Setting<string> CustomEmote1 = new("ctl_emote1", "/cheer"), CustomEmote2 = new("ctl_emote2", "/dance"),
        CustomEmote3 = new("ctl_emote3", "/laugh");
    public static readonly Setting<string> CustomEmote4 = new("ctl_emote4", "/point"), CustomEmote5 = new("ctl_emote5", "/bow");

    /// <summary>The macros by their slot, 0 to 9.</summary>
    public static readonly IReadOnlyList<Setting<string>> AllMacros =
    [
        Macro0, Macro1, Macro2, Macro3, Macro4, Macro5, Macro6, Macro7, Macro8, Macro9
    ];
    /// <summary>
    /// Emote slots count from 1, unlike macro slots: slot 1 is index 0 and slot 5 is index 4.
    /// </summary>
    public static readonly IReadOnlyList<Setting<string>> AllCustomEmotes =
    [
        CustomEmote1, CustomEmote2, CustomEmote3, CustomEmote4, CustomEmote5
    ];

    public static readonly IReadOnlyList<string> DefaultKnownMaps =
        [
            "kessford", "kessfordtown", "sanctuary", "mossgate", "graveyard", "forestquest", "riverquest", "fernwatchwest",
            "fernwatcheast", "tower"
        ];

    /// <summary>
    /// Runs after the field initializers, so the settings exist when Init loads them. If Init
    /// throws, isInitialized stays false and a later call of Init tries again, skipping the
    /// conversions already marked as done.
    /// </summary>
    static SettingsManager()
    {
        // An exception here would make the class unusable for the rest of the run.
        try { Init(); }
        catch (Exception error) { Log.Error($"the settings are not complete: {error}"); }
    }

    /// <summary>
    /// Turns the stored index into the number itself: index 0 gives 5 and the default 5 gives 30.
    /// An index outside the list would throw, so the setting's range ends at the last entry.
    /// </summary>
    public static int SkillEffectsLimitValue => SkillEffectsLimitValues[SkillEffectsLimit];
    public static int MacroCount => AllMacros.Count;
    public static int CustomEmoteSlots => AllCustomEmotes.Count;

    /// <summary>Phones read from further away than tablets and desktops.</summary>
    public static float DefaultWindowScale()
    {
        if (!Platform.IsMobile) return DesktopWindowScale;
        float width = Screen.Width, height = Screen.Height;
        // Without a usable screen size the phone value is taken; a zero would also spoil the
        // division below.
        if (width < 1 || height < 1) return 1;
        // Dividing the longer side by the shorter makes portrait and landscape equal. 2048 by 1536
        // gives 1.33 and so the tablet scale 0.5; 2400 by 1080 gives 2.22 and so 1. Exactly 1.5
        // counts as a phone.
        return MathF.Max(width, height) / MathF.Min(width, height) < TabletAspectThreshold ? 0.5f : 1;
    }

    /// <summary>
    /// Mobile starts at the lower end of HudScale's range, other platforms in the middle.
    /// </summary>
    public static float DefaultHudScale() => Platform.IsMobile ? 0 : 0.5f;

    /// <summary>
    /// Hands out the setting itself, not its text. A slot outside 0 to 9 is logged and gives null,
    /// which GetMacroText turns into an empty text and SaveMacro into no action.
    /// </summary>
    public static Setting<string>? GetMacroSettingBySlot(int macroSlot)
    {
        if (macroSlot >= 0 && macroSlot < MacroCount) return AllMacros[macroSlot];
        Log.Warning($"Trying to access invalid macro: {macroSlot}");
        return null;
    }

    public static string GetMacroText(int macroSlot) => GetMacroSettingBySlot(macroSlot)?.value ?? "";
    public static void SaveMacro(int macroSlot, string macroText) => GetMacroSettingBySlot(macroSlot)?.Set(macroText, true, true, true);

    public static void ResetAllMacros()
    {
        foreach (var macro in AllMacros) macro.ResetToDefault(true, false, true);
        // One save after the loop covers the resets of all macros, as in
        // ResetAllSettingsToDefault.
        Store.Save();
    }

    /// <summary>The slash command of an emote slot from 1 to 5.</summary>
    public static string GetCustomEmote(int slot)
    {
        // The list starts at 0, hence slot - 1. Slot 0 is invalid here, although it is a valid
        // macro slot.
        if (slot >= 1 && slot <= CustomEmoteSlots) return AllCustomEmotes[slot - 1];
        Log.Warning($"Trying to access invalid custom emote slot: {slot}");
        return "";
    }

    public static void SaveCustomEmote(int slot, string slashCommand)
    {
        // Checked before anything changes, so a wrong slot neither stores a text nor raises
        // CustomEmoteUpdated.
        if (slot < 1 || slot > CustomEmoteSlots)
        {
            Log.Warning($"Trying to save invalid custom emote slot: {slot}");
            return;
        }
        AllCustomEmotes[slot - 1].Set(slashCommand, true, true, true);
        // Raised after the new text is set, so that listeners which read the slot get the new one.
        CustomEmoteUpdated.Raise();
    }
}
