using Everglow.Figures;
using Everglow.Input;
using Everglow.Social;
using Everglow.Story;
using Everglow.Ui;
using Everglow.World;

namespace Everglow.Hud;

/// <summary>Opens windows with keys and controllers, and closes them with the same.</summary>
static class WindowKeys
{
    /// <param name="IsAsked">Whether its key or button was pressed.</param>
    /// <param name="Toggle">Opens the window, or closes it again.</param>
    /// <param name="TakesController">Whether the controller goes on inside the window.</param>
    sealed record Opener(Func<GameInput, bool> IsAsked, Action<UIMiniMenu> Toggle, bool TakesController = false);

    /// <summary>What each key opens or closes. The menu's buttons call the same methods.</summary>
    static readonly Opener[] openers =
    [
        new(Key(InputAction.UI_Toggle_Inventory), static menu => menu.OpenInventory()),
        new(Key(InputAction.UI_Toggle_Map), static menu => menu.OpenMap()),
        new(Key(InputAction.Rest), static menu => menu.OpenRest()),
        new(static input => (InputManager.InputEnabled || QuestPageTakesKeys) && input.PlayerActionPressedThisFrame("QuestLog"),
            ToggleQuestLog),
        new(static input => InputManager.InputEnabled && !CrossLeads && input.PlayerActionPressedThisFrame("QuestTracker"),
            static _ => UIQuestTracker.OpenTrackedQuest()),
        new(Action("FriendList"), static _ => ToggleFriendList(FriendListUI.Mode.Friends)),
        new(Action("Guild"), static _ => ToggleFriendList(FriendListUI.Mode.Guild)),
        new(Action("UsersInArea"), static _ => ToggleFriendList(FriendListUI.Mode.Area)),
        new(static input => input.OpenCharacterPressedThisFrame(), ToggleCharacter, true),
        new(static input => input.PausePressedThisFrame(), static menu => menu.OpenOptions(), true),
    ];

    /// <summary>A key from the key bindings.</summary>
    static Func<GameInput, bool> Key(InputAction action) => _ => InputManager.GetActionKeyDown(action);
    /// <summary>An input action of keyboard and controller.</summary>
    static Func<GameInput, bool> Action(string name) => input => InputManager.InputEnabled && input.PlayerActionPressedThisFrame(name);

    static void Open(GameInput input, bool withController)
    {
        if (UIMiniMenu.Instance is not { } menu) return;
        foreach (var opener in openers)
        {
            if (opener.TakesController != withController || !opener.IsAsked(input)) continue;
            opener.Toggle(menu);
            if (withController) LeadIn(input);
        }
    }

    static void LeadIn(GameInput input)
    {
        if (UIWindowManager.instance is { OptionsInstance: not null } or { newCharacterScreenInstance: not null }) input.EnableUIMap();
    }

    /// <summary>The sheet of a player or of a monster.</summary>
    public static SceneObject? CharacterPanel =>
        UIWindowManager.instance?.newCharacterScreenInstance ?? GameWindows.Find<UIEnemyPanel>()?.Object;

    /// <summary>Runs in frames in which nothing else takes the keys first.</summary>
    public static void Steer(GameInput input)
    {
        if (GameHold.Has(Held.Windows)) return;
        if (!InputManager.IsTextInputFocused && UIMiniMenu.Instance != null && InputManager.KeyPressedThisFrame(KeyBindings.OpenOptionsKey))
            ToggleOptions(input);
        else if (input.IsPlayerMapActive) RunPlaying(input);
        else if (input.IsUIMapActive && !UIGamepadNav.AnyNavOpen) RunWindows(input);
    }

    static void ToggleOptions(GameInput input)
    {
        if (UIWindowManager.instance?.OptionsInstance == null)
        {
            UIMiniMenu.Instance?.OpenOptions();
            LeadIn(input);
            return;
        }
        GameWindows.CloseAll();
        input.EnablePlayerMap();
    }

    static void RunPlaying(GameInput input)
    {
        if (!LeadByKeys(input) && !LeadByCross(input)) Open(input, true);
    }

    static bool CanLead => PagedWindow.Active != null || GameWindows.HasButtons;

    /// <summary>Whether a controller's cross was pressed to go into an open window.</summary>
    static bool CrossLeads => GameInput.CrossWentDown && CanLead;

    /// <summary>The arrow keys belong to an open window, and walk only without one.</summary>
    static bool LeadByKeys(GameInput input)
    {
        if (!input.LeadingKeyWentDown || !CanLead) return false;
        input.LeadByKeys();
        return true;
    }

    /// <summary>A controller's cross, too, opens the menu bar only without a window.</summary>
    static bool LeadByCross(GameInput input)
    {
        if (!CrossLeads) return false;
        input.KeepUIMap();
        return true;
    }

    static void ToggleCharacter(UIMiniMenu menu)
    {
        if (CharacterPanel is { } open) GameWindows.Close(open);
        else if (InputManager.InputEnabled) menu.OpenYourHero();
    }

    static void RunWindows(GameInput input)
    {
        // A player who uses the mouse or another key wants to play.
        if (GameInput.MouseOrKeyboardActiveThisFrame() && !LeadByKeys(input))
        {
            input.EnablePlayerMap();
            input.inputActions.Player.CatchUp();         // the press that takes the input back also counts as a press in the game
            RunPlaying(input);
            OpenWindows();
        }
        else if (!input.IsAnyWindowOrPanelOpen() && !input.AwaitsWindows) input.EnablePlayerMap();
    }

    /// <summary>Opens the windows whose key was pressed.</summary>
    public static void OpenWindows()
    {
        if (GameInput.Instance is not { } input) return;
        Open(input, false);
        if (!InputManager.InputEnabled) return;
        for (int i = 0; i < Game.CustomEmoteActionNames.Length; i++)
            if (input.PlayerActionPressedThisFrame(Game.CustomEmoteActionNames[i])) EmoteManager.PlayCustomEmoteSlot(i + 1);
    }

    /// <summary>The page of a quest stops all keys but the one that opened it.</summary>
    static bool QuestPageTakesKeys =>
        UIQuestDetail.Instance != null && !Apop.IsActive && !GameHold.Has(Held.Windows) && !InputManager.IsTextInputFocused;

    static void ToggleQuestLog(UIMiniMenu menu)
    {
        if (UIQuestDetail.Instance is { } page) page.closeClick();
        else menu.OpenQuests();
    }

    static void ToggleFriendList(FriendListUI.Mode mode)
    {
        if (GameWindows.Find<FriendListUI>()?.CurrentMode == mode) GameWindows.Close<FriendListUI>();
        else UIWindowManager.instance?.ShowFriendList(mode);
    }
}
