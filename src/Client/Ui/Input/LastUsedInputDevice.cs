/*
 * Turns device events into one current kind of input and raises Changed only when that kind
 * differs from the last. Init must run before the events are heard.
 */
using Everglow.Engine.Input;

namespace Everglow.Ui.Input;

/// <summary>Knows what the player's hands were on last.</summary>
public static class LastUsedInputDevice
{
    public enum Kind { KeyboardMouse, Gamepad, Touch }

    public static event Action? Changed;

    public static Kind Current { get; private set; } = DefaultKind();
    public static bool IsGamepad => Current == Kind.Gamepad;
    public static bool IsKeyboardMouse => Current == Kind.KeyboardMouse;
    public static bool IsTouch => Current == Kind.Touch;

    /// <summary>Begins to listen to the devices.</summary>
    public static void Init()
    {
        Current = DefaultKind();
        Devices.Used -= OnUsed;
        // Removing the handler first keeps a single subscription however often Init runs; removing
        // an absent one does nothing.
        Devices.Used += OnUsed;
        Devices.Changed -= OnDeviceChange;
        Devices.Changed += OnDeviceChange;
    }

    static Kind DefaultKind() => Platform.IsMobile ? Kind.Touch : Kind.KeyboardMouse;

    public static void Set(Kind kind)
    {
        if (kind == Current) return;
        Current = kind;
        Changed?.Invoke();
    }

    static void OnUsed(Device device) => Set(device switch { Gamepad => Kind.Gamepad, TouchScreen => Kind.Touch, _ => Kind.KeyboardMouse });

    static void OnDeviceChange(Device device, bool isThere)
    {
        // Falls back only when a controller was in use and none is left, so unplugging one of two
        // changes nothing.
        if (!isThere && device is Gamepad && IsGamepad && Devices.Gamepad == null) Set(DefaultKind());
    }
}
