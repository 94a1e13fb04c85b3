using Everglow.Engine.Input;
using Everglow.Engine.Ui;

namespace Everglow.Input;

/// <summary>Who hears Cancel, which is Escape and the controller's right button: whatever was opened last.</summary>
/// <remarks>Nobody else asks for it. While nothing is open, Escape reaches the world.</remarks>
public static class Cancel
{
    sealed record Listener(Component It, Action? Act, bool InFront, int Since);

    static readonly List<Listener> open = [];
    /// <summary>Who has heard the last press, and what was pressed.</summary>
    static (Component? By, ButtonControl? Button) press;

    extension(Component it)
    {
        /// <summary>Says what Cancel does to this, from now on until it is disabled or destroyed.</summary>
        /// <param name="act">Null takes it back.</param>
        /// <param name="inFront">Whether it also lies over what opens later, as questions do.</param>
        public void OnCancel(Action? act, bool inFront = false)
        {
            if (!it.IsRunning) return;
            if (open.RemoveAll(one => one.It == it) == 0) it.AtEnd(() => open.RemoveAll(one => one.It == it));
            int at = inFront ? open.Count : open.FindLastIndex(static one => !one.InFront) + 1;
            open.Insert(at, new(it, act, inFront, Host.Current.Clock.Frame));
        }

        /// <summary>Whether the press that this has heard is still held.</summary>
        public bool HoldsCancel => press.By == it && press.Button is { IsDown: true };
    }

    /// <summary>Who would hear a press now. What opens in the same frame comes too late for it.</summary>
    public static Component? Hearer => Next?.It;

    static Listener? Next
    {
        get
        {
            for (int i = open.Count - 1; i >= 0; i--)
                if (open[i] is { Act: not null, It.IsRunning: true } one && one.Since < Host.Current.Clock.Frame) return one;
            return null;
        }
    }

    /// <summary>Lets one hear a press, if there is one. An open dropdown list lies over everything but questions.</summary>
    /// <returns>Whether somebody has heard it.</returns>
    internal static bool Hear(GameInput input)
    {
        if (press.Button is { IsDown: false } or { CameUp: true }) press = default;
        // The controller ends typing first, as Escape does, which the field itself has taken.
        if (TextInput.Active is { } field && !KeyBindings.IsListening && input.UICancelGamepadPressedThisFrame())
        {
            field.Deactivate();
            return true;
        }
        var next = Next;
        var list = next is { InFront: true } ? null : ComboBox.Opened;
        if (list == null && next == null || Pressed(input) is not { } button) return false;
        press = (list ?? next!.It, button);
        if (list != null) list.Close();
        else next!.Act!();
        return true;
    }

    /// <summary>What was pressed. While a button is being chosen for an action, the controller's may be meant for that.</summary>
    static ButtonControl? Pressed(GameInput input) =>
        input.UICancelKeyboardPressedThisFrame() ? Devices.Keyboard[Key.Escape]
        : !KeyBindings.IsListening && input.UICancelControlPressedThisFrame() ? Devices.Gamepad?["buttonEast"]
        : null;
}
