using Everglow.Figures;
using Everglow.Input;
using Everglow.Social;
using Everglow.World;

namespace Everglow.Hud;

/// <summary>Opens and closes windows with keys and controllers.</summary>
static class WindowKeys
{
    static SceneObject? CharacterPanel => UIWindowManager.instance?.newCharacterScreenInstance;

    /// <summary>Runs while nothing else takes the keys first.</summary>
    public static void Steer(GameInput input)
    {
        if (InputManager.KeyPressedThisFrame(KeyBindings.OpenOptionsKey) && !InputManager.IsTextInputFocused && UIMiniMenu.Instance != null) ToggleOptions(input);
        else if (input.IsPlayerMapActive) RunPlaying(input);
        else if (input.IsUIMapActive && !UIGamepadNav.AnyNavOpen) RunWindows(input);
    }

    static void ToggleOptions(GameInput input)
    {
        if (UIWindowManager.instance?.OptionsInstance == null) OpenOptions(input);
        else
        {
            HUDCanvas.CloseAllWindows(false);
            input.EnablePlayerMap();
        }
    }

    static void OpenOptions(GameInput input)
    {
        UIMiniMenu.Instance?.OpenOptions();
        if (UIWindowManager.instance?.OptionsInstance != null) input.EnableUIMap();
    }

    static void RunPlaying(GameInput input)
    {
        if (input.UICancelControlPressedThisFrame() && input.IsAnyWindowOrPanelOpen())
        {
            CloseTopWindow();
            return;
        }
        if (input.OpenCharacterPressedThisFrame) ToggleCharacter(input);
        if (input.PausePressedThisFrame) OpenOptions(input);
    }

    static void ToggleCharacter(GameInput input)
    {
        if (CharacterPanel is { } open) open.Destroy();
        else if (InputManager.InputEnabled && UIMiniMenu.Instance is { } menu)
        {
            menu.OpenYourHero();
            input.EnableUIMap();
        }
    }

    static void RunWindows(GameInput input)
    {
        bool isOpen = input.IsAnyWindowOrPanelOpen(), isEscape = isOpen && input.UICancelKeyboardPressedThisFrame();
        // Whoever takes mouse or keyboard wants to play; only Escape means the window.
        if (!isEscape && GameInput.MouseOrKeyboardActiveThisFrame())
        {
            input.EnablePlayerMap();
            input.inputActions.Player.CatchUp();         // one press is enough, also when it first takes the input back
            RunPlaying(input);
        }
        else if (isEscape || isOpen && input.UICancelPressedThisFrame)
        {
            if (PagedWindow.Active?.TryStepBackToCategories() == true) return;
            CloseTopWindow();
            input.EnablePlayerMap();
        }
        else if (!isOpen && !input.AwaitsWindows) input.EnablePlayerMap();
    }

    static void CloseTopWindow()
    {
        CharacterPanel?.Destroy();
        HUDCanvas.CloseAllWindows(false);
    }

    /// <summary>Opens what has a key of its own.</summary>
    public static void OpenWindows()
    {
        if (UIMiniMenu.Instance is { } menu)
        {
            if (InputManager.GetActionKeyDown(InputAction.UI_Toggle_Inventory)) menu.OpenInventory();
            if (InputManager.GetActionKeyDown(InputAction.UI_Toggle_Map)) menu.OpenMap();
            if (InputManager.GetActionKeyDown(InputAction.Rest)) menu.OpenRest();
        }
        if (!InputManager.InputEnabled || GameInput.Instance is not { } input || UIWindowManager.instance is not { } windows) return;
        for (int i = 0; i < Game.CustomEmoteActionNames.Length; i++)
            if (input.PlayerActionPressedThisFrame(Game.CustomEmoteActionNames[i])) EmoteManager.PlayCustomEmoteSlot(i + 1);
        if (input.PlayerActionPressedThisFrame("QuestLog")) ToggleQuestLog(windows);
        if (input.PlayerActionPressedThisFrame("FriendList")) ToggleFriendList(windows, FriendListUI.Mode.Friends);
        if (input.PlayerActionPressedThisFrame("Guild")) ToggleFriendList(windows, FriendListUI.Mode.Guild);
        if (input.PlayerActionPressedThisFrame("UsersInArea")) ToggleFriendList(windows, FriendListUI.Mode.Area);
    }

    static void ToggleQuestLog(UIWindowManager windows)
    {
        bool isOpen = windows.QuestsInstance != null;
        HUDCanvas.CloseAllWindows(false);
        if (!isOpen) windows.ShowQuest();
    }

    static void ToggleFriendList(UIWindowManager windows, FriendListUI.Mode mode)
    {
        if (windows.FriendListInstance?.CurrentMode == mode) windows.CloseFriendList();
        else windows.ShowFriendList(mode);
    }
}
