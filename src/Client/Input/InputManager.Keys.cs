using Everglow.Engine.Input;

namespace Everglow.Input;

/// <summary>The keys of each action.</summary>
public static partial class InputManager
{
    static readonly Dictionary<InputAction, List<Key>> map = new()
    {
        [InputAction.Up] = [Key.UpArrow, Key.W],
        [InputAction.Down] = [Key.DownArrow, Key.S],
        [InputAction.Left] = [Key.LeftArrow, Key.A],
        [InputAction.Right] = [Key.RightArrow, Key.D],
        [InputAction.Jump] = [Key.Space],
        [InputAction.Spell_1] = [Key.Digit1, Key.Numpad1],
        [InputAction.Spell_2] = [Key.Digit2, Key.Numpad2],
        [InputAction.Spell_3] = [Key.Digit3, Key.Numpad3],
        [InputAction.Spell_4] = [Key.Digit4, Key.Numpad4],
        [InputAction.Spell_5] = [Key.Digit5, Key.Numpad5],
        [InputAction.Spell_6] = [Key.Digit6, Key.Numpad6],
        [InputAction.Cancel] = [Key.Escape],
        [InputAction.TabTarget] = [Key.Tab],
        [InputAction.UI_Toggle_HideAll] = [Key.Minus],
        [InputAction.UI_Toggle_Inventory] = [Key.I],
        [InputAction.Rest] = [Key.X],
        [InputAction.UI_Toggle_Map] = [Key.M],
    };
    static readonly Dictionary<InputAction, Key[]> defaultMap = map.ToDictionary(entry => entry.Key, entry => entry.Value.ToArray());

    static readonly InputAction[] spells =
    [
        InputAction.Spell_1, InputAction.Spell_2, InputAction.Spell_3, InputAction.Spell_4, InputAction.Spell_5, InputAction.Spell_6
    ];
    static readonly bool[] keyDownMap = new bool[spells.Length];

    public static IReadOnlyList<Key>? GetActionKeys(InputAction action) => map.GetValueOrDefault(action);

    /// <summary>Makes a key the only one of an action.</summary>
    public static void SetKeyOverride(InputAction action, Key key) => SetKeys(action, [key]);

    public static void RestoreDefaultKeys(InputAction action)
    {
        if (defaultMap.TryGetValue(action, out var keys)) SetKeys(action, keys);
    }

    static void SetKeys(InputAction action, ReadOnlySpan<Key> keys)
    {
        if (!map.TryGetValue(action, out var list)) map[action] = list = [];
        list.Clear();
        list.AddRange(keys);
    }

    /// <summary>Whether a key of the action is down, where the player may act.</summary>
    public static bool GetActionKey(InputAction action)
    {
        if (!CanDo(action)) return false;
        if (action == InputAction.Jump && GameInput.Instance is { JumpHeld: true }) return true;
        return AnyKey(action, static key => key.IsFree);
    }

    /// <summary>Whether a key of the action went down in this frame, where the player may act.</summary>
    /// <remarks>Whoever asks and gets true has the press.</remarks>
    public static bool GetActionKeyDown(InputAction action)
    {
        if (!WentDown(action)) return false;
        AnyKey(action, static key => key.Take());
        if (action == InputAction.Jump) GameInput.Instance?.JumpPressedThisFrame();
        return true;
    }

    static bool WentDown(InputAction action)
    {
        if (!CanDo(action)) return false;
        if (action == InputAction.Jump && GameInput.Instance?.inputActions.Player.Get("Jump") is { WentDown: true }) return true;
        if (!AnyKey(action, static key => key.WentDown)) return false;
        // A key pressed and released within a frame is not held.
        HandleKeyDownMap(action, AnyKey(action, static key => key.IsDown));
        return true;
    }

    /// <summary>Whether a key of the action came up in this frame, where the player may act.</summary>
    public static bool GetActionKeyUp(InputAction action)
    {
        if (!InputEnabled || !AnyKey(action, static key => key.CameUp)) return false;
        HandleKeyDownMap(action, false);
        return true;
    }

    static bool CanDo(InputAction action) =>
        InputEnabled && (action != InputAction.Jump || !JumpBlockedByConfirm && !ControllerHasSkills)
            && !(IsQuiet(action) && GameInput.DialogIsOpen());

    /// <summary>Whether it can wait until a question is answered; combat cannot.</summary>
    static bool IsQuiet(InputAction action) =>
        action is InputAction.Rest or InputAction.UI_Toggle_Inventory or InputAction.UI_Toggle_Map or InputAction.UI_Toggle_HideAll;

    static bool AnyKey(InputAction action, Func<ButtonControl, bool> test)
    {
        bool isAny = false;
        if (map.TryGetValue(action, out var keys))
            foreach (var key in keys) isAny |= test(Devices.Keyboard[key]);
        return isAny;
    }

    /// <summary>Whether a jump key or button is physically held, whatever has the input now.</summary>
    public static bool JumpPhysicallyHeld() =>
        GameInput.Instance is { JumpHeld: true } || AnyKey(InputAction.Jump, static key => key.IsDown);

    /// <summary>Remembers whether the key of a skill is held down; other actions are ignored.</summary>
    public static void HandleKeyDownMap(InputAction action, bool state)
    {
        int slot = Array.IndexOf(spells, action);
        if (slot >= 0) keyDownMap[slot] = state;
    }

    public static int SkillSlots => spells.Length;
    /// <summary>The skill that an action uses; -1 for none.</summary>
    public static int SlotOf(InputAction action) => Array.IndexOf(spells, action);
    internal static void ReleaseSkill(int slot) => ActionEvent.Raise((spells[slot], true));
    public static void SetKeyDownMap(int slot, bool state) => HandleKeyDownMap(spells[slot], state);
    public static bool GetKeyDownMap(int slot) => keyDownMap[slot];
    public static bool IsSlotKeyHeld(int slot) => slot >= 0 && slot < spells.Length && GetActionKey(spells[slot]);

    /// <summary>Whether a key went down, also where the player may not act; not while a key binding is being chosen.</summary>
    /// <remarks>Whoever asks and gets true has the press.</remarks>
    public static bool KeyPressedThisFrame(Key key) => !KeyBindings.IsListening && Devices.Keyboard[key].Take();
    public static bool KeyHeld(Key key) => !KeyBindings.IsListening && Devices.Keyboard[key].IsDown;

    public static bool ShiftHeld => (Devices.Keyboard.Modifiers & Modifiers.Shift) != 0;
    public static bool CtrlHeld => (Devices.Keyboard.Modifiers & Modifiers.Ctrl) != 0;
    public static bool AltHeld => (Devices.Keyboard.Modifiers & Modifiers.Alt) != 0;
}
