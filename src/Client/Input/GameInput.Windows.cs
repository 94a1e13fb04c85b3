using Everglow.Engine.Ui;
using Everglow.Hud;
using Everglow.Options;
using Everglow.World;

namespace Everglow.Input;

/// <summary>Opens and closes windows with keys and controllers.</summary>
[RunOrder(-100)]
public sealed partial class GameInput
{
    /// <summary>Whether a window lies over the game.</summary>
    public bool AnyWindowOpen()
    {
        if (Game.Instance is { windowIsOpen: true }) return true;
        if (Landmarks.WindowArea is not { } area) return false;
        for (int i = 0; i < area.Transform.Children.Count; i++)
            if (area.Transform.Children[i].Object is { IsActive: true, Tag: not "WindowSpawnMarker" }) return true;
        return false;
    }

    public bool IsAnyWindowOrPanelOpen() => AnyWindowOpen() || CharacterPanel != null;

    static SceneObject? CharacterPanel => UIWindowManager.instance?.newCharacterScreenInstance;

    protected override void OnUpdate()
    {
        TickRepeats();
        if (KeyBindings.IsListening || CloseOpenList() || IsDialogOpen) return;
        if (InputManager.KeyPressedThisFrame(KeyBindings.OpenOptionsKey) && !InputManager.IsTextInputFocused && UIMiniMenu.Instance != null) ToggleOptions();
        else if (IsPlayerMapActive) RunPlaying();
        else if (IsUIMapActive && !UIGamepadNav.AnyNavOpen) RunWindows();
    }

    /// <summary>Whoever wants to leave an open list means the list, not the window.</summary>
    bool CloseOpenList()
    {
        if (ComboBox.Opened is not { } list || !UI("Cancel").AnyControlWentDown()) return false;
        list.Close();
        cancelTakenIn = Clock.Frame;
        return true;
    }

    void ToggleOptions()
    {
        if (UIWindowManager.instance?.OptionsInstance == null) OpenOptions();
        else
        {
            HUDCanvas.CloseAllWindows(false);
            EnablePlayerMap();
        }
    }

    void OpenOptions()
    {
        UIMiniMenu.Instance?.OpenOptions();
        if (UIWindowManager.instance?.OptionsInstance != null) EnableUIMap();
    }

    void RunPlaying()
    {
        if (UICancelControlPressedThisFrame() && IsAnyWindowOrPanelOpen())
        {
            CloseTopWindow();
            return;
        }
        if (OpenCharacterPressedThisFrame) ToggleCharacter();
        if (PausePressedThisFrame) OpenOptions();
    }

    void ToggleCharacter()
    {
        if (CharacterPanel is { } open) open.Destroy();
        else if (InputManager.InputEnabled && UIMiniMenu.Instance is { } menu)
        {
            menu.OpenYourHero();
            EnableUIMap();
        }
    }

    void RunWindows()
    {
        bool isOpen = IsAnyWindowOrPanelOpen(), isEscape = isOpen && UICancelKeyboardPressedThisFrame();
        // Whoever takes mouse or keyboard wants to play; only Escape means the window.
        if (!isEscape && MouseOrKeyboardActiveThisFrame())
        {
            Switch(true, false);
            inputActions.Player.CatchUp();         // one press is enough, also when it first takes the input back
            RunPlaying();
        }
        else if (isEscape || isOpen && UICancelPressedThisFrame)
        {
            if (UIOptionsGamepadNav.Active?.TryStepBackToCategories() == true) return;
            CloseTopWindow();
            EnablePlayerMap();
        }
        else if (!isOpen && Clock.Unscaled > uiModeGraceUntil) EnablePlayerMap();
    }

    static void CloseTopWindow()
    {
        CharacterPanel?.Destroy();
        HUDCanvas.CloseAllWindows(false);
    }
}
