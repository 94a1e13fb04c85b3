/*
 * Applies a new resolution or screen mode on trial and asks whether to keep it. ChangeDisplay
 * remembers the present display, locks the options and opens the question. KeepDisplay saves the
 * trial and RevertDisplay restores the remembered state; both then unlock the options through
 * EndDisplayChange.
 */
using Everglow.Engine.Ui;
using Everglow.Settings;
using Everglow.Ui;

namespace Everglow.Options;

/// <summary>Changes the display, and undoes it by itself if the player does not confirm, since the question may not be visible.</summary>
public sealed partial class UIOptionsManager
{
    const float KeepChangeTimeoutSeconds = 15, PopupInteractionDelaySeconds = 0.5f;
    const string fullScreenModeMessage = "Keep screen mode?", resolutionChangeMessage = "Keep this resolution?";

    SettingsManager.Display before;

    void ChangeDisplay(int resolution, int mode, string question, ComboBox? box)
    {
        // A blank line in the list is no choice, so no trial starts for it.
        if (box != null && !IsRealChoice(box, box.Value)) return;
        // Must be read before TryDisplay, or RevertDisplay would restore the trial itself.
        before = SettingsManager.CurrentDisplay;
        SetInteractable(false);
        SettingsManager.TryDisplay(resolution, mode);
        RefreshDropdownValues();

        // The calls below adjust the dialog that Ask opens, so they follow it.
        UIConfirmation.Ask("Display Settings", question, "yes", KeepDisplay, "no", RevertDisplay);
        UIConfirmation.instance?.SetInteractionDelay(PopupInteractionDelaySeconds);
        UIConfirmation.instance?.SetFullscreenClickBlocker(true);
        UIConfirmation.instance?.Hold(Held.Keys);
        UIConfirmation.instance?.DeclineAfter(KeepChangeTimeoutSeconds);
    }

    void KeepDisplay()
    {
        SettingsManager.SaveDisplay();
        EndDisplayChange();
    }

    void RevertDisplay()
    {
        SettingsManager.RestoreDisplay(before);
        EndDisplayChange();
    }

    void EndDisplayChange()
    {
        SetInteractable(true);
        // The options may have been destroyed before the answer came.
        if (Object.IsAlive()) ShowDisplay();
    }

    [Bindable]
    public void ToggleFullscreen()
    {
        Log.Info("Fullscreen toggled");
        // Mode 1 becomes 0 and each other mode becomes 1. Without a box there is no blank line to
        // check.
        ChangeDisplay(SettingsManager.ResolutionIndex, SettingsManager.DisplayMode != 1 ? 1 : 0, fullScreenModeMessage, null);
    }
}
