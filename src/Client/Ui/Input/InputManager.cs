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
    public static bool InputEnabled => allowInput && !IsTextInputFocused && !KeyBindings.IsListening;

    public static void EnableInput() => allowInput = true;
    public static void DisableInput() => allowInput = false;

    public static System.Numerics.Vector2 MousePosition => Devices.Mouse.Position;
    public static bool ShiftHeld => (Devices.Keyboard.Modifiers & Modifiers.Shift) != 0;

    public static bool KeyPressedThisFrame(string key) => !KeyBindings.IsListening && Devices.Keyboard[key].WentDown;
}
