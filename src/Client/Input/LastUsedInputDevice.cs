/*
 * Remembers which kind of device was used last and tells listeners when that changes. Events from
 * Devices reach OnUsed and OnDeviceChange, and both end in Set, which raises Changed only if the
 * kind differs. Init resets Current without raising it.
 */
using Everglow.Engine.Input;

namespace Everglow.Input;

public static class LastUsedInputDevice
{
    public enum Kind { KeyboardMouse, Gamepad, Touch }

    public static Signal Changed { get; } = new();

    public static Kind Current { get; private set; } = DefaultKind();
    public static bool IsGamepad => Current == Kind.Gamepad;
    public static bool IsKeyboardMouse => Current == Kind.KeyboardMouse;
    public static bool IsTouch => Current == Kind.Touch;

    /// <summary>Starts to listen to the devices.</summary>
    public static void Init()
    {
        Current = DefaultKind();
        Devices.Used.Add(OnUsed);
        Devices.Changed.Add(OnDeviceChange);
    }

    static Kind DefaultKind() => Platform.IsMobile ? Kind.Touch : Kind.KeyboardMouse;

    public static void Set(Kind kind)
    {
        if (kind == Current) return;
        Current = kind;
        Changed.Raise();
    }

    static void OnUsed(Device device) => Set(device switch { Gamepad => Kind.Gamepad, TouchScreen => Kind.Touch, _ => Kind.KeyboardMouse });

    static void OnDeviceChange((Device Device, bool Came) it)
    {
        // Unplugging matters only if a gamepad was in use and Devices.Gamepad offers no other one.
        if (it is { Came: false, Device: Gamepad } && IsGamepad && Devices.Gamepad == null) Set(DefaultKind());
    }
}
