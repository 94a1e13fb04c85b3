/*
 * Fills the dropdown lists, ties them to their settings and shows only the rows that apply.
 * FillDropdowns sets the values before it adds the handlers. After that, a choice in the
 * resolution or screen mode list goes to ChangeDisplay, and one in the other lists goes through
 * Bind to SettingsManager.Choose. Both paths end in RefreshDropdownValues, which writes silently
 * and so starts no new choice.
 */
using Everglow.Engine.Platform;
using Everglow.Engine.Ui;
using Everglow.Settings;

namespace Everglow.Options;

/// <summary>The dropdown lists for the display and its quality.</summary>
public sealed partial class UIOptionsManager
{
    [Required] public ComboBox ResolutionDropdown = null!, FullScreenDropdown = null!, vsyncDropdown = null!, fpsDropdown = null!;
    public ComboBox? aaDropdown, performanceModeDropdown, skillEffectsLimitDropdown;

    void FillDropdowns()
    {
        // The lines keep the order of AvailableResolutions, because the chosen index is passed on
        // as the resolution and ShowDisplay searches the same list.
        ResolutionDropdown.SetOptions(SettingsManager.AvailableResolutions.Select(SettingsManager.ResolutionName).Append(""));
        // A limit of -1 is shown as Unlimited.
        fpsDropdown.SetOptions(SettingsManager.AvailableFpsLimits.Select(static limit => limit == -1 ? "Unlimited" : limit.ToString())
            .Append(""));
        vsyncDropdown.Options.Add(new(""));
        _ = SettingsManager.CurrentResolution;       // clamps the stored choice to the resolutions of this screen

        // Set the values first, so that filling the lists triggers no choice.
        ShowDisplay();
        vsyncDropdown.SetSilently(SettingsManager.VerticalSync);
        fpsDropdown.SetSilently(SettingsManager.FpsLimit);
        // These two lists need the player's confirmation, so they do not use Bind, which stores at
        // once.
        ResolutionDropdown.Changed.Add(resolution =>
            ChangeDisplay(resolution, SettingsManager.DisplayMode, resolutionChangeMessage, ResolutionDropdown));
        FullScreenDropdown.Changed.Add(mode =>
            ChangeDisplay(SettingsManager.ResolutionIndex, mode, fullScreenModeMessage, FullScreenDropdown));
        Bind(vsyncDropdown, SettingsManager.VerticalSync);
        Bind(fpsDropdown, SettingsManager.FpsLimit);
        BindNames(aaDropdown, SettingsManager.AntiAliasingNames, SettingsManager.AntiAliasing);
        BindNames(performanceModeDropdown, SettingsManager.PerformanceModeNames, SettingsManager.PerformanceMode);
        BindNames(skillEffectsLimitDropdown, SettingsManager.SkillEffectsLimitNames, SettingsManager.SkillEffectsLimit);
        // Needed once more for the rows below, whose visibility depends on the values.
        RefreshDropdownValues();
    }

    void BindNames(ComboBox? box, IReadOnlyList<string> names, Setting<int> setting)
    {
        if (box == null) return;
        // Lines already in the box are kept if there are enough of them. An empty box with three
        // names gets those three, and the blank line makes four.
        if (box.Options.Count < names.Count) box.SetOptions(names);
        // The check keeps a second blank line from being added.
        if (box.Options[^1].Text != "") box.Options.Add(new(""));
        box.SetSilently(setting);
        Bind(box, setting);
    }

    void Bind(ComboBox box, Setting<int> setting) => box.Changed.Add(choice =>
    {
        // For the blank line this call ends here; IsRealChoice has already moved the box to the
        // line above.
        if (!IsRealChoice(box, choice)) return;
        SettingsManager.Choose(setting, choice);
        RefreshDropdownValues();
    });

    /// <summary>Each list ends with a blank line; choosing it selects the line above.</summary>
    static bool IsRealChoice(ComboBox box, int choice)
    {
        // Below 1 there is no line above to move to: 0 counts as real and -1, no selection, does
        // not.
        if (choice < 1 || box.Options[choice].Text != "") return choice >= 0;
        // Set through Value and not silently, because the line above still has to be handled as a
        // choice. With the blank line at index 4, the box goes to 3 and this call returns false.
        box.Value = choice - 1;
        return false;
    }

    void RefreshDropdownValues(int _) => RefreshDropdownValues();

    void RefreshDropdownValues()
    {
        Log.Info("Dropdowns refreshed");
        // Everything is read anew, since one setting may change others or a choice may not have
        // been accepted.
        ShowDisplay();
        vsyncDropdown.SetSilently(SettingsManager.VerticalSync);
        fpsDropdown.SetSilently(SettingsManager.FpsLimit);
        aaDropdown?.SetSilently(SettingsManager.AntiAliasing);
        performanceModeDropdown?.SetSilently(SettingsManager.PerformanceMode);
        skillEffectsLimitDropdown?.SetSilently(SettingsManager.SkillEffectsLimit);

        // On phones a performance mode decides about the quality unless the player has chosen Custom.
        bool isMobile = IsMobile, isManaged = !isMobile || SettingsManager.PerformanceMode == SettingsManager.PerformanceMode_Custom;
        Show(skillEffectsLimitRow, SettingsManager.ShowOtherSkills);
        // On a computer the frame limit is shown only while vertical sync is 0; on a phone it
        // depends on the Custom mode alone.
        Show(fpsLimitListElement, isMobile ? isManaged : SettingsManager.VerticalSync == 0);
        Show(aaListElement, isManaged);
        Show(hdrOptionRow, isManaged);
        Show(postProcessingOptionRow, isManaged);
        // Shown only on phones, and there only with the Custom mode.
        Show(screenSleepOptionRow, isManaged && isMobile);
    }

    /// <summary>Shows the present size of the window, which may not be in the list.</summary>
    void ShowDisplay()
    {
        ResolutionDropdown.Placeholder = SettingsManager.ResolutionName(new(Screen.Width, Screen.Height, 0));
        // FindIndex gives -1 when the window's size is not in the list; no line is then selected,
        // and the placeholder set above names the size.
        ResolutionDropdown.SetSilently(SettingsManager.AvailableResolutions.FindIndex(static mode =>
            mode.Width == Screen.Width && mode.Height == Screen.Height));
        FullScreenDropdown.SetSilently(SettingsManager.DisplayMode);
    }
}
