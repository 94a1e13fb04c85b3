using System.Numerics;

namespace Everglow.Engine.Input;

/// <summary>Simulates input for tests and scripts. It is read at the start of the next frame.</summary>
public static class FakeDevices
{
    static Gamepad? pad;

    /// <summary>Presses a control: "&lt;Keyboard&gt;/e", or just the name of a key.</summary>
    public static void Press(string path, Modifiers modifiers = Modifiers.None) => Devices.Enqueue(() =>
    {
        var (device, control) = Find(path);
        Devices.Set(device, control, 1);
        if (device is Keyboard keyboard) Devices.Type(new(KeyEventKind.Down, control, modifiers | keyboard.Modifiers));
    });

    public static void Release(string path) => Devices.Enqueue(() =>
    {
        var (device, control) = Find(path);
        Devices.Set(device, control, 0);
    });

    public static void Move(Vector2 screen) => Devices.Enqueue(() => Devices.MoveMouse(screen));
    public static void Scroll(float notches) => Devices.Enqueue(() => Devices.Scroll(new(0, notches)));
    public static void Type(string text) => Devices.Enqueue(() => Devices.Type(new(KeyEventKind.Text, text)));
    public static void Compose(string text) => Devices.Enqueue(() => Devices.Type(new(KeyEventKind.Composition, text)));
    public static void Touch(int finger, Vector2 screen, bool isDown) => Devices.Enqueue(() => Devices.SetFinger(finger, screen, isDown));
    public static void Stick(bool left, Vector2 to) => Devices.Enqueue(() => Devices.SetStick(Pad(), left, to));

    /// <summary>Pulls one of the controller's triggers, from 0 to 1.</summary>
    public static void Pull(string trigger, float to) => Devices.Enqueue(() => Devices.Set(Pad(), trigger, to));

    /// <summary>Connects a controller of that family.</summary>
    public static void Plug(GamepadFamily family = GamepadFamily.Xbox) =>
        Devices.Enqueue(() => Devices.Plug(pad = new("Test pad", family)));

    /// <summary>Disconnects the controller.</summary>
    public static void Unplug() => Devices.Enqueue(() =>
    {
        if (pad != null) Devices.Unplug(pad);
        pad = null;
    });

    static Gamepad Pad()
    {
        if (pad != null && pad == Devices.Gamepad) return pad;
        Devices.Plug(pad = new("Test pad", GamepadFamily.Xbox));
        return pad;
    }

    static (Device, string) Find(string path)
    {
        var (device, control) = Controls.Split(path);
        return (device.Equals("Gamepad", StringComparison.OrdinalIgnoreCase) ? Pad() : Controls.Find(device), control);
    }
}
