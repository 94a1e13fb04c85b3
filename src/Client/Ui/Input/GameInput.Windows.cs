/*
 * Each update sends input down one of three paths: the options key, then the player map, then the
 * UI map unless a controller navigation is open. Nothing runs while a key is being bound or a
 * dialog is alive. Opening your hero or the options switches to the UI map, and closing the
 * windows switches back to the player map.
 */
using Everglow.Engine.Input;
using Everglow.Ui.Navigation;
using Everglow.Ui.Windows;

namespace Everglow.Ui.Input;

/// <summary>Opens and closes windows with keys and controllers.</summary>
[RunOrder(-100)]
public sealed partial class GameInput
{
    /// <summary>
    /// Compared with a squared length, so the mouse must move more than 2 units: a delta of (2, 0)
    /// gives 4 and does not count, (2, 1) gives 5 and does.
    /// </summary>
    const float MouseMoveThresholdSqr = 4;

    static bool IsDialogOpen => UIConfirmation.instance.IsAlive() || UIMessageBox.instance.IsAlive();

    /// <summary>Whether a window lies over the game.</summary>
    public bool AnyWindowOpen()
    {
        if (Game.Instance is { windowIsOpen: true }) return true;
        if (Scenes.Find("WindowList/SafeArea") is not { } area) return false;
        for (int i = 0; i < area.Transform.Children.Count; i++)
            if (area.Transform.Children[i].Object is { IsActive: true, Tag: not "WindowSpawnMarker" }) return true;
        return false;
    }

    protected override void OnUpdate()
    {
        if (KeyBindings.IsListening || IsDialogOpen) return;
        if (!InputManager.IsTextInputFocused && Devices.Keyboard[KeyBindings.OpenOptionsKey].WentDown) ToggleOptions();
        else if (IsPlayerMapActive) RunPlaying();
        else if (IsUIMapActive && !UIGamepadNav.AnyNavOpen) RunWindows();
    }

    void ToggleOptions()
    {
        if (UIWindowManager.instance?.OptionsInstance != null) CloseTopWindow();
        else OpenOptions();
    }

    void OpenOptions()
    {
        UIMiniMenu.Instance?.OpenOptions();
        if (UIWindowManager.instance?.OptionsInstance != null) EnableUIMap();
    }

    void RunPlaying()
    {
        // A window can still be open under the player map, because RunWindows hands over to it on
        // mouse or key use without closing anything. Cancel must therefore close that window
        // before the other presses are considered.
        if (AnyWindowOpen() && !InputManager.IsTextInputFocused && inputActions.UI.Get("Cancel")!.AnyControlWentDown()) CloseTopWindow();
        else if (OpenCharacterPressedThisFrame && InputManager.InputEnabled && UIMiniMenu.Instance is { } menu)
        {
            menu.OpenYourHero();
            EnableUIMap();
        }
        else if (PausePressedThisFrame) OpenOptions();
    }

    void RunWindows()
    {
        if (!AnyWindowOpen())
        {
            // Until the grace time has passed, the UI map stays on although no window is found
            // yet.
            if (Clock.Unscaled > uiModeGraceUntil) EnablePlayerMap();
            return;
        }
        // Escape is a key too, and means the window.
        if (UICancelPressedThisFrame && !InputManager.IsTextInputFocused) CloseTopWindow();
        else if (IsMouseOrKeyboardActive()) EnablePlayerMap();
    }

    void CloseTopWindow()
    {
        HUDCanvas.CloseAllWindows(false);
        EnablePlayerMap();
    }

    static bool IsMouseOrKeyboardActive()
    {
        var mouse = Devices.Mouse;
        return Devices.Keyboard.AnyWentDown || mouse.Left.WentDown || mouse.Right.WentDown || mouse.Middle.WentDown
            || mouse.Wheel.LengthSquared() > 0.01f || mouse.Delta.LengthSquared() > MouseMoveThresholdSqr;
    }
}
