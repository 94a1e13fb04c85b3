/*
 * Keeps the current keys of each action in one table and the initial ones in a second. Overriding
 * and restoring both go through SetKeys, which rewrites the current list.
 */
using Everglow.Engine.Input;

namespace Everglow.Ui.Input;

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
    /// <summary>
    /// Must stay below map, since static fields are initialised in textual order. ToArray copies
    /// the keys, so later changes to the lists leave the defaults alone.
    /// </summary>
    static readonly Dictionary<InputAction, Key[]> defaultMap = map.ToDictionary(entry => entry.Key, entry => entry.Value.ToArray());

    /// <summary>
    /// Hands out the live list, which shows later overrides; null means that the action has no
    /// entry.
    /// </summary>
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
        // The list is refilled in place, so one handed out earlier stays current. Overriding Up
        // leaves one key instead of UpArrow and W; restoring brings both back.
        list.Clear();
        list.AddRange(keys);
    }
}
