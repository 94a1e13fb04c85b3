using Everglow.Engine.Input;
using Everglow.Engine.Ui;
using Everglow.Ui.Settings;

namespace Everglow.Ui.Input;

/// <summary>Decides whether the game takes input, and reads its keys.</summary>
public static partial class InputManager
{
    static bool allowInput = true;

    /// <summary>Whether somebody types into a field.</summary>
    public static bool IsTextInputFocused => TextInput.Active != null;
    public static bool InputEnabled => allowInput && !IsTextInputFocused && !KeyBindings.IsListening && GameInput.Instance is not { IsUIMapActive: true, IsPlayerMapActive: false };

    public static void EnableInput() => allowInput = true;
    public static void DisableInput() => allowInput = false;

    public static System.Numerics.Vector2 MousePosition => Devices.Mouse.Position;
    public static bool ShiftHeld => (Devices.Keyboard.Modifiers & Modifiers.Shift) != 0;

    /// <summary>Whether one of the action's keys went down, where the player may act.</summary>
    public static bool GetActionKeyDown(InputAction action)
    {
        if (!InputEnabled || !map.TryGetValue(action, out var keys)) return false;
        foreach (var key in keys)
            if (Devices.Keyboard[key].WentDown) return true;
        return false;
    }

    public static bool KeyPressedThisFrame(string key) => !KeyBindings.IsListening && Devices.Keyboard[key].WentDown;
}
