/*
 * Turns the display settings into what the screen and the engine use, and keeps settings that
 * depend on each other in agreement. Performance modes, post-processing and anti-aliasing change
 * one another through their actions, so the order of the steps there matters. Resolution and frame
 * rate are stored as indices into lists that are built anew from the screen's modes at each call,
 * and are therefore checked against the present list before use. A display change goes from the
 * index to currentResolution, then to Show; TryDisplay, SaveDisplay and RestoreDisplay let it be
 * tried, kept or undone.
 */
using Everglow.Engine.Input;
using Everglow.Engine.Platform;

namespace Everglow.Settings;

/// <summary>Settings of the display: quality, frame rate and resolution.</summary>
public static partial class SettingsManager
{
    /// <summary>
    /// Compared with the width alone; a mode exactly this wide is still offered.
    /// </summary>
    const int NarrowestResolution = 600;
    /// <summary>
    /// A width or height of 0 means that none has been determined yet; CurrentResolution then looks
    /// for the one nearest to the window.
    /// </summary>
    static ScreenMode currentResolution;

    /// <summary>The resolutions of the screen, the largest last.</summary>
    static List<ScreenMode> ScreenModes => [.. Screen.Modes.OrderBy(mode => (mode.Width, mode.Height, mode.Rate))];

    /// <summary>Whether lights and screen effects are drawn without a graphics card too, where they halve the frame rate.</summary>
    public static bool ForcesEffects { get; set; }

    /// <summary>
    /// Without any current context this is true as well; only a context known to be software says
    /// no.
    /// </summary>
    public static bool CanDrawEffects => ForcesEffects || GlContext.Current is not { IsSoftware: true };

    /// <summary>
    /// Expects 0 to 2. Quality 2 gives 0 halvings and 4 bones, quality 0 gives 2 halvings, a
    /// quarter of the width and height, and 2 bones.
    /// </summary>
    public static void TextureQualityAction(int quality)
    {
        EngineQuality.GlobalTextureMipmapLimit = 2 - quality;
        EngineQuality.SkinWeights = quality == 2 ? 4 : 2;
    }

    public static void AntiAliasingAction(int quality)
    {
        EngineQuality.AntiAliasing = quality != 0 ? 2 : 0;
        // Smoothing and post-processing go together: this switches the second on with the first,
        // and PostProcessingAction sets the first to 0 when the second goes off.
        if (quality != 0) UsePostProcessing.Set(true, true, true, true);
        AntiAliasingUpdated.Raise(quality);
    }

    public static void HDRAction(bool enabled) => HDRUpdated.Raise(enabled);

    /// <summary>
    /// Remembers the smoothing while post-processing is off. With AntiAliasing at 2, switching off
    /// stores 2 in SmoothingBefore and sets AntiAliasing to 0; switching on again brings back the 2
    /// and clears the memory.
    /// </summary>
    public static void PostProcessingAction(bool enabled)
    {
        // Must be read first, as the next line sets it to 0 when post-processing is switched on.
        int before = SmoothingBefore;
        // If it is switched off while AntiAliasing is already 0, the memory stays untouched.
        // Otherwise a second call with false would replace the remembered choice with 0.
        if (enabled || AntiAliasing > 0) SmoothingBefore.Set(enabled ? 0 : AntiAliasing, true, false, false);
        if (!enabled) AntiAliasing.Set(0, true, true, true);
        else if (AntiAliasing == 0) AntiAliasing.Set(before, true, true, true);
        PostProcessingUpdated.Raise(enabled);
    }

    public static void ScreenSleepAction(bool allowSleep) => Screen.StaysOn = !allowSleep;

    /// <summary>Applies a choice made by the player.</summary>
    /// <remarks>If a performance mode would overwrite it at the next start, the mode changes to Custom.</remarks>
    public static void Choose<T>(Setting<T> setting, T value)
    {
        // As an object it is compared by reference below. That asks whether it is the very same
        // setting, not whether the values are equal, and allows settings of different types in one
        // condition.
        object it = setting;
        if (it == AllowScreenSleep || it == UseHDR || it == UsePostProcessing || it == AntiAliasing || it == FpsLimit)
            PerformanceMode.Set(PerformanceMode_Custom, true, false, true);
        setting.Set(value, true, true, true);
    }

    public static void PerformanceModeAction(int mode)
    {
        ApplyPerformanceMode(mode);
        PerformanceModeUpdated.Raise(mode);
    }

    /// <summary>Battery Saver and Best Performance set other settings; Custom changes nothing.</summary>
    public static void ApplyPerformanceMode(int mode)
    {
        if (mode is not (PerformanceMode_BatterySaver or PerformanceMode_BestPerformance)) return;
        bool isBest = mode == PerformanceMode_BestPerformance;
        AllowScreenSleep.Set(!isBest, true, true, true);
        UseHDR.Set(isBest, true, true, true);
        UsePostProcessing.Set(isBest, true, true, true);
        AntiAliasing.Set(isBest ? AntiAliasingNames.Count - 1 : 0, true, true, true);
        // The setting holds a place in the list, not a rate, and the places differ: 60 is at 2 on
        // a phone and at 1 on a desktop.
        int limit = AvailableFpsLimits.IndexOf(isBest ? 60 : 30);
        if (limit >= 0) FpsLimit.Set(limit, true, true, true);

        ScreenSleepAction(AllowScreenSleep);
        HDRAction(UseHDR);
        PostProcessingAction(UsePostProcessing);
        AntiAliasingAction(AntiAliasing);
        FpsLimitAction(FpsLimit);
    }

    /// <summary>The frame rates to choose from, -1 for no limit.</summary>
    public static List<int> AvailableFpsLimits
    {
        // FpsLimit is an index into this list. The five fixed entries of a desktop come first, so
        // 0 to 4 mean the same on every screen; what follows depends on the current resolution. A
        // mode of 144 Hz lands at 5.
        get
        {
            if (Platform.IsMobile) return [30, 40, 60];
            List<int> limits = [-1, 60, 30, 24, 15];
            var current = CurrentResolution;
            foreach (var mode in ScreenModes)
            {
                int rate = Num.Round(mode.Rate);
                // The rate is compared after rounding, so a mode of 59.94 Hz adds nothing to the
                // 60 already there.
                if (mode.Width == current.Width && mode.Height == current.Height && mode.Rate > 30 && !limits.Contains(rate))
                    limits.Add(rate);
            }
            limits.Add(-1);
            return limits;
        }
    }

    public static void FpsLimitAction(int choice)
    {
        var limits = AvailableFpsLimits;
        // A stored index may come from a longer list: 5 on a phone, with its three entries,
        // becomes 2 and thus 60.
        int limit = limits[Math.Clamp(choice, 0, limits.Count - 1)];
        // With vertical sync a desktop needs no limit; phones always have one.
        Screen.FrameLimit = Platform.IsDesktop && VerticalSync >= 1 ? -1 : limit;
        // Reports the limit from the list even if vertical sync has just set the screen's own
        // limit to -1.
        FPSLimitUpdated.Raise(limit);
    }

    public static void VerticalSyncAction(int choice)
    {
        // FpsLimitAction looks at the setting VerticalSync and not at this choice, so the setting
        // must have its new value before this runs.
        FpsLimitAction(choice >= 1 ? 0 : FpsLimit);
        Screen.VerticalSync = choice >= 1;
        VsyncUpdated.Raise(choice);
    }

    /// <summary>The resolutions that the game can use.</summary>
    public static List<ScreenMode> AvailableResolutions
    {
        get
        {
            var available = new List<ScreenMode>();
            var before = default(ScreenMode);
            foreach (var mode in ScreenModes)
            {
                // The modes are sorted, so those of equal size are neighbours and comparing with
                // the previous one is enough. The first of each size stays, which is the one with
                // the lowest rate: of 1920 x 1080 at 60 and 144 Hz, the one at 60.
                bool isSameSize = mode.Width == before.Width && mode.Height == before.Height;
                if (!isSameSize && mode.Width >= NarrowestResolution) available.Add(mode);
                before = mode;
            }
            return available;
        }
    }

    public static string ResolutionName(ScreenMode resolution) => $"{resolution.Width} x {resolution.Height}";

    public static ScreenMode CurrentResolution
    {
        // Reading this can change ResolutionIndex, because an index that does not fit the present
        // list is corrected here.
        get
        {
            if (currentResolution.Width == 0 || currentResolution.Height == 0) FindClosestResolution();
            var available = AvailableResolutions;
            // An index beyond the end, as after a change to a smaller screen, becomes the last
            // one: 12 of 8 resolutions turns into 7.
            if (available.Count > 0 && ResolutionIndex >= available.Count) ResolutionIndex.Set(available.Count - 1, false, false, false);
            if (ResolutionIndex >= 0 && ResolutionIndex < available.Count) return currentResolution = available[ResolutionIndex];
            // Only a negative index gets this far while there are resolutions to choose from.
            if (available.Count > 0)
            {
                Log.Warning($"Resolution index out of range. index: {ResolutionIndex.value} available resolutions: "
                    + $"{available.Count} total available resolutions: "
                    + $"{available.Count} - choosing last available resoluution {available[^1]}");
                ResolutionIndex.Set(available.Count - 1, false, false, false);
                return available[^1];
            }
            // Reached if no mode is wide enough. The largest of all modes is taken then, so the
            // screen must report at least one.
            var modes = ScreenModes;
            Log.Warning($"Resolution index out of range. index: {ResolutionIndex.value} available resolutions: "
                + $"0 total resolutions: {modes.Count} - choosing default resolution {modes[^1]}");
            ResolutionIndex.Set(0, false, false, false);
            return modes[^1];
        }
    }

    /// <summary>Selects the resolution nearest to the present size of the window.</summary>
    public static void FindClosestResolution()
    {
        var available = AvailableResolutions;
        if (available.Count == 0) return;
        // For a window of 1300 x 700, 1280 x 720 is 400 + 400 = 800 away and 1366 x 768 is 4356 +
        // 4624 = 8980, so the first is taken.
        currentResolution = available.MinBy(mode => Square(mode.Width - Screen.Width) + Square(mode.Height - Screen.Height));
        // This guess is not stored, since ResolutionIsChosen would otherwise take it for a choice
        // of the player.
        ResolutionIndex.Set(available.IndexOf(currentResolution), false, false, false);
    }

    /// <summary>
    /// Calculates in long because the square of an int difference above 46340 no longer fits an
    /// int.
    /// </summary>
    static long Square(long number) => number * number;

    public static void UpdateCurrentResolutionFromIndex()
    {
        var available = AvailableResolutions;
        if (available.Count == 0) return;
        // Has to be set before CurrentResolution is read below. While it is empty, that property
        // would search for the size nearest to the window and overwrite the index just chosen.
        currentResolution = available[Math.Clamp(ResolutionIndex, 0, available.Count - 1)];
        ApplyResolutionSettings();
    }

    public static void ApplyResolutionSettings()
    {
        if (!Platform.IsDesktop) return;
        var resolution = CurrentResolution;
        Show(resolution.Width, resolution.Height, GetFullScreenModeBySetting(DisplayMode));
    }

    /// <summary>Whether the player has ever chosen a resolution; without a choice the window keeps its size.</summary>
    public static bool ResolutionIsChosen => Store.GetInt(ResolutionIndex.playerPref) is { } index && index != ResolutionIndex.Default;

    public static void SaveAndApplyResolutionSettings(int resolutionIndex, int fullscreenChoice)
    {
        if (!Platform.IsDesktop) return;
        TryDisplay(resolutionIndex, fullscreenChoice);
        SaveDisplay();
    }

    /// <summary>Changes resolution and mode without storing them; <see cref="SaveDisplay"/> does that.</summary>
    public static void TryDisplay(int resolutionIndex, int fullscreenChoice)
    {
        if (!Platform.IsDesktop) return;
        ResolutionIndex.Set(resolutionIndex, false, false, true);
        DisplayMode.Set(fullscreenChoice, false, false, true);
        UpdateCurrentResolutionFromIndex();
    }

    public static void SaveDisplay()
    {
        ResolutionIndex.SaveToPrefs(false);
        DisplayMode.SaveToPrefs(true);
    }

    /// <summary>The display settings, and the real size of the window.</summary>
    public readonly record struct Display(int Resolution, int Mode, int Width, int Height, WindowKind Kind);

    public static Display CurrentDisplay => new(ResolutionIndex, DisplayMode, Screen.Width, Screen.Height, Screen.Kind);

    /// <summary>Restores earlier display settings.</summary>
    public static void RestoreDisplay(Display before)
    {
        ResolutionIndex.Set(before.Resolution, false, false, true);
        DisplayMode.Set(before.Mode, false, false, true);
        // Uses the real size and kind, not the index, because the window may have had a size that
        // is in no list.
        Show(before.Width, before.Height, before.Kind);
    }

    static void Show(int width, int height, WindowKind kind)
    {
        Screen.Set(width, height, kind);
        // Borderless covers the screen as well, but leaves the mouse free to go to another one.
        Devices.Mouse.Confined = kind == WindowKind.FullScreen;
    }

    /// <summary>Opens the game with the stored display settings.</summary>
    static void RestoreScreen()
    {
        if (!Platform.IsDesktop || Host.Current.Options.KeepsSize) return;
        if (ResolutionIsChosen || DisplayMode != DisplayMode.Default) UpdateCurrentResolutionFromIndex();
    }

    /// <summary>The default window.</summary>
    static void ResetScreen()
    {
        if (!Platform.IsDesktop) return;
        // Forgets the old resolution, so that the next reading of CurrentResolution starts from
        // the size of the default window.
        currentResolution = default;
        var (_, width, height) = Host.Current.Options;
        Show(width, height, GetFullScreenModeBySetting(DisplayMode));
    }

    /// <summary>
    /// 0 and any unknown number give full screen.
    /// </summary>
    public static WindowKind GetFullScreenModeBySetting(int fullscreenSetting) => fullscreenSetting switch
    {
        1 => WindowKind.Window,
        2 => WindowKind.Borderless,
        _ => WindowKind.FullScreen,
    };

    public static bool IsFullScreen => DisplayMode == 0;

    public static void SaveGraphicsSettings(int graphicsQualityIndex, int textureQualityIndex, int antiAliasingIndex,
        int particleLimitIndex,
        bool useBloom, int vsyncIndex, int fpsLimitIndex, int interfaceModeIndex)
    {
        GraphicsQuality.Set(graphicsQualityIndex, true, false, true);
        TextureQuality.Set(textureQualityIndex, true, false, true);
        AntiAliasing.Set(antiAliasingIndex, true, false, true);
        ParticleLimit.Set(particleLimitIndex, true, false, true);
        // Comes before FpsLimit because FpsLimitAction takes vertical sync into account.
        VerticalSync.Set(vsyncIndex, true, false, true);
        FpsLimit.Set(fpsLimitIndex, true, false, true);
        InterfaceMode.Set(interfaceModeIndex, true, false, true);
        UseBloom.Set(useBloom, true, false, true);
        Store.Save();
    }
}
