using Everglow.Audio;
using Everglow.Engine.Platform;

namespace Everglow.Settings;

/// <summary>Loads the stored settings, and converts those of older versions.</summary>
public static partial class SettingsManager
{
    const string VersionKey = "SettingsVersion", Version = "0.0.214";

    static readonly Dictionary<SoundChannel, Setting<float>> channelVolumes = [], channelUnmuteVolumes = [];

    public static bool isInitialized { get; private set; }

    /// <summary>Loads the settings; only the first call does anything.</summary>
    public static void Init()
    {
        if (isInitialized) return;
        Migrate();
        foreach (var channel in Enum.GetValues<SoundChannel>())
        {
            ChannelVolume(channel);
            ChannelUnmuteVolume(channel);
        }
        Setting<float>.LoadAllValuesFromPlayerPrefs();
        Setting<int>.LoadAllValuesFromPlayerPrefs();
        Setting<string>.LoadAllValuesFromPlayerPrefs();
        Setting<bool>.LoadAllValuesFromPlayerPrefs();
        ResetPrefsIfOutdated();
        RestoreScreen();
        ApplyPicture();
        isInitialized = true;
    }

    static void ApplyPicture()
    {
        TextureQualityAction(TextureQuality);
        Screen.VerticalSync = VerticalSync >= 1;
        FpsLimitAction(FpsLimit);
        ApplyPerformanceMode(PerformanceMode);
        ScreenSleepAction(AllowScreenSleep);
    }

    /// <summary>Loads the settings again, as another start of the game would.</summary>
    internal static void Restart()
    {
        isInitialized = false;
        Setting<float>.ResetAllSettingsToDefault(false, false, false);
        Setting<int>.ResetAllSettingsToDefault(false, false, false);
        Setting<string>.ResetAllSettingsToDefault(false, false, false);
        Setting<bool>.ResetAllSettingsToDefault(false, false, false);
        (ignoreList, currentResolution) = ([], default);
        untold.Clear();
        Init();
        LoadLists();
    }

    /// <summary>Each conversion of an older version's values happens once and is then marked as done.</summary>
    static void Migrate()
    {
        Once("MobileFpsDefault30Migrated", () => Store.Delete(FpsLimit.playerPref));
        Once("MobileFpsDefault60Migrated", () => Store.Delete(FpsLimit.playerPref));
        Once("MobileFps40OptionMigrated", () =>
        {
            if (Store.GetInt(FpsLimit.playerPref) == 1) Store.SetInt(FpsLimit.playerPref, 2);
        });
        Once("AntiAliasingQualityMigrated", () =>
        {
            if (Store.GetInt(AntiAliasing.playerPref) is { } quality and not 0)
                Store.SetInt(AntiAliasing.playerPref, Default_Anti_Aliasing);
        });
    }

    static void Once(string mark, Action change)
    {
        if (Store.Has(mark)) return;
        change();
        Store.SetInt(mark, 1);
    }

    /// <summary>Settings of an incompatible version are reset to the defaults.</summary>
    public static void ResetPrefsIfOutdated()
    {
        string? stored = Store.GetText(VersionKey);
        if (stored == Version) return;
        // A first start has no stored version, nor has a damaged file: what was recovered from it is kept.
        if (stored != null) ResetAllSettingsToDefault();
        Store.SetText(VersionKey, Version);
        Store.Save();
    }

    /// <summary>Resets every setting, key binding and volume, and the window; the ignored players and the known maps are kept.</summary>
    /// <param name="alsoSocial">Whether what the hero lets others do is reset too.</param>
    public static void ResetAllSettingsToDefault(bool alsoSocial = true)
    {
        bool wasChosen = ResolutionIsChosen || DisplayMode != DisplayMode.Default;
        Setting<float>.ResetAllSettingsToDefault(true, false, true);
        Setting<int>.ResetAllSettingsToDefault(true, false, true);
        Setting<string>.ResetAllSettingsToDefault(true, false, true);
        Setting<bool>.ResetAllSettingsToDefault(true, false, true, alsoSocial ? null : Social);
        if (isInitialized)
        {
            if (wasChosen) ResetScreen();
            ApplyPicture();
            AllReset.Raise();
        }
        Store.Save();
    }

    public static Setting<float> ChannelVolume(SoundChannel channel)
    {
        if (channelVolumes.TryGetValue(channel, out var known)) return known;
        float atFirst = AudioChannelSettings.Get(channel).defaultVolume;
        return channelVolumes[channel] =
            new(AudioChannelSettings.VolumeKey(channel), atFirst, _ => ChannelVolumeChanged.Raise(channel)) { Range = (0, 1) };
    }

    /// <summary>The volume that is restored when the channel is unmuted.</summary>
    public static Setting<float> ChannelUnmuteVolume(SoundChannel channel)
    {
        if (channelUnmuteVolumes.TryGetValue(channel, out var known)) return known;
        float atFirst = AudioChannelSettings.Get(channel).defaultVolume;
        return channelUnmuteVolumes[channel] = new(AudioChannelSettings.VolumeKey(channel) + "_unmute", atFirst) { Range = (0, 1) };
    }
}
